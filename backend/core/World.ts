import type { readBuildSettings } from '../../scripts/buildSettings.ts'
import { WorldLog } from './WorldLog.ts'

/** The settings of the running build, with its name. */
export type Build = ReturnType<typeof readBuildSettings>

/**
 * The platform of one company. A browser can name another world in its cookie "world", and then has a platform of its
 * own. So tests can run side by side.
 */
export type World = { name: string; build: Build; log: WorldLog }

const worlds = new Map<string, World>()

export function worldNamed(name: string, build: Build): World {
  const world = worlds.get(name) ?? { name, build, log: new WorldLog() }
  worlds.set(name, world)
  return world
}

/** Gives each owner a separate state. It is created when it is first asked for. */
export function stateFor<Owner extends object, State>(create: (owner: Owner) => State) {
  const states = new WeakMap<Owner, State>()
  return (owner: Owner): State => {
    const state = states.get(owner) ?? create(owner)
    states.set(owner, state)
    return state
  }
}

/** The state of a module, separate for each world. */
export const perWorld = <State>(create: (world: World) => State) => stateFor(create)
