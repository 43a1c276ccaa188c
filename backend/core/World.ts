import type { readBuildSettings } from '../../scripts/buildSettings.ts'
import { newSignIns } from '../features/auth/signIn.ts'
import { newQueues } from '../features/home/queues.ts'
import { newSavedPlaces } from '../features/home/savedPlaces.ts'
import { newTrips } from '../features/taxi/trips.ts'
import { newAutopilot } from '../jobs/autopilot.ts'
import { newRiders } from '../jobs/riders.ts'
import { newSurge } from './areas.ts'
import { newLive } from './broker.ts'
import { newPhone } from './car.ts'
import { newCompany } from './company.ts'
import { newDisturbances } from './disturbances.ts'
import { newDrivers } from './drivers.ts'
import { newPushes } from './push.ts'
import { WorldLog } from './WorldLog.ts'

/**
 * All that the platform knows of one company and its drivers. Each browser whose cookie "world" names another one
 * has a platform to itself, so that tests run side by side.
 */
export type World = ReturnType<typeof createWorld>

/** What the running build calls itself. */
export type Build = ReturnType<typeof readBuildSettings>

const createWorld = (name: string, build: Build) => ({
  name,
  log: new WorldLog(),
  company: newCompany(build),
  drivers: newDrivers(),
  signIns: newSignIns(),
  pushes: newPushes(),
  live: newLive(),
  phone: newPhone(),
  queues: newQueues(),
  surge: newSurge(),
  savedPlaces: newSavedPlaces(),
  disturbances: newDisturbances(),
  riders: newRiders(),
  trips: newTrips(),
  autopilot: newAutopilot(),
})

const worlds = new Map<string, World>()

export function worldNamed(name: string, build: Build): World {
  const world = worlds.get(name) ?? createWorld(name, build)
  worlds.set(name, world)
  return world
}
