import { listenersIn } from '../core/broker.ts'
import { drive, stop } from '../core/car.ts'
import type { DeskAction } from '../core/DeskAction.ts'
import type { Driver } from '../core/drivers.ts'
import { driversIn } from '../core/drivers.ts'
import type { Feature, Offer } from '../core/Feature.ts'
import { SERVICE } from '../core/services.ts'
import type { World } from '../core/World.ts'
import { perWorld } from '../core/World.ts'
import { isBusy, type Job, jobsOf, runningJobs, stageOf, stopsAhead } from './Job.ts'

const HOME = 'MainHome'

/**
 * While the autopilot is on, requests arrive and the car drives without the desk. So a newcomer can try a whole trip
 * alone.
 */
const autopilotIn = perWorld(() => ({
  isOn: true,
  /** The screen that the driver sees, as the application's analytics report it. */
  screen: HOME,
  /** The timers for the next request of each driver. */
  timers: new Map<Driver, NodeJS.Timeout>(),
}))

/** Whether the outside world acts by itself, so that nobody is needed at the desk. */
export const isAutomatic = (world: World) => autopilotIn(world).isOn

/** Seconds until the next request. */
export const PAUSE = { online: 6, answered: 15, completed: 40, rated: 10 }
const UNTIL_NEXT_LOOK = 3

/**
 * The requests that the autopilot can send. The services are on a higher floor than this file, so `features.ts` passes
 * their requests in.
 */
let offers: Offer[] = []

/** In metres a second: fast enough that nobody gets bored, slow enough that the phone believes it. */
const SPEED = 30

function offerIfFree(world: World, driver: Driver): void {
  const wanted = offers.filter(({ service }) => driver.work.online.includes(service))
  // The driver's services take turns.
  const next = wanted[jobsOf(world, driver).length % wanted.length]
  if (!autopilotIn(world).isOn || !next) return
  const isLinked = listenersIn(world).has(String(driver.user.id))
  // A request only comes at home: anywhere else it would cover what a newcomer is looking at.
  const isFree = isLinked && !isBusy(world, driver) && autopilotIn(world).screen === HOME
  if (isFree) next.send(world, driver).catch(console.error)
  expectRequest(world, driver, isFree ? PAUSE.answered : UNTIL_NEXT_LOOK)
}

/** Sends the driver a request after so many seconds. This replaces an earlier plan. */
export function expectRequest(world: World, driver: Driver, seconds: number): void {
  const { isOn, timers } = autopilotIn(world)
  clearTimeout(timers.get(driver))
  if (isOn) timers.set(driver, setTimeout(offerIfFree, seconds * 1000, world, driver).unref())
}

export function noteScreen(world: World, name: string): void {
  autopilotIn(world).screen = name
}

/** The services whose jobs a driver can have beside another one. */
const CARRIED: number[] = [SERVICE.cargo, SERVICE.food]

const isBegun = (job: Job) => ['arrived', 'in progress'].includes(stageOf(job))

/**
 * The job that fills the driver's screen. A ride, rental or parcel goes first, unless he has begun with an order before
 * he set out for it.
 */
function jobAhead(jobs: Job[]): Job | undefined {
  const others = jobs.filter(({ service }) => !CARRIED.includes(service.type))
  const order = jobs.find(job => job.service.type === SERVICE.food && isBegun(job))
  return others.find(isBegun) ?? order ?? others[0] ?? jobs[0]
}

/** Sends the car to the next place of the driver's job. */
export function steer(world: World, driver: Driver, job = jobAhead(runningJobs(world, driver))): void {
  if (!autopilotIn(world).isOn) return
  if (job) drive(world, stopsAhead(job), SPEED)
  else stop(world)
}

const switching: DeskAction = {
  name: 'autopilot',
  label: 'Let requests come and the car drive by themselves',
  fields: world => ({ on: autopilotIn(world).isOn ? 'Y' : 'N' }),
  run(world, { on }) {
    autopilotIn(world).isOn = on === 'Y'
    for (const driver of driversIn(world)) {
      if (driver.work.online.length > 0) expectRequest(world, driver, PAUSE.online)
      // All drivers share one car, so a driver without a job must not stop it.
      const jobs = runningJobs(world, driver)
      if (jobs.length > 0) steer(world, driver)
      for (const job of jobs) job.service.assist?.(world, job)
    }
  },
}

export function autopilotWith(all: Offer[]): Feature {
  offers = all
  return { title: 'Autopilot', actions: [switching] }
}
