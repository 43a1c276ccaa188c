import type { readBuildSettings } from '../../scripts/buildSettings.ts'
import { WorldLog } from './WorldLog.ts'

/** What the running build calls itself. */
export type Build = ReturnType<typeof readBuildSettings>

/**
 * One company's platform. Each browser whose cookie "world" names another one has a platform to itself, so that tests
 * run side by side.
 */
export type World = { name: string; build: Build; log: WorldLog }

const worlds = new Map<string, World>()

export function worldNamed(name: string, build: Build): World {
  const world = worlds.get(name) ?? { name, build, log: new WorldLog() }
  worlds.set(name, world)
  return world
}

/** Gives each owner a state of his own, made when it is first asked for. */
export function stateFor<Owner extends object, State>(create: (owner: Owner) => State) {
  const states = new WeakMap<Owner, State>()
  return (owner: Owner): State => {
    const state = states.get(owner) ?? create(owner)
    states.set(owner, state)
    return state
  }
}

/** A module's own state, one for each world. */
export const perWorld = <State>(create: (world: World) => State) => stateFor(create)
