import { newCompany } from './company.ts'
import { newPushes } from './push.ts'
import { WorldLog } from './WorldLog.ts'

/**
 * All that the platform knows of one driver and his company. Each browser whose cookie "world" names another one
 * has a platform to itself, so that tests run side by side.
 */
export type World = ReturnType<typeof createWorld>

const createWorld = (name: string) => ({
  name,
  log: new WorldLog(),
  company: newCompany(),
  pushes: newPushes(),
})

const worlds = new Map<string, World>()

export function worldNamed(name: string): World {
  const world = worlds.get(name) ?? createWorld(name)
  worlds.set(name, world)
  return world
}
