import { drive, stop } from '../core/car.ts'
import type { DeskAction } from '../core/DeskAction.ts'
import type { Driver } from '../core/drivers.ts'
import type { World } from '../core/World.ts'
import { offer } from '../features/taxi/tripEvents.ts'
import { isBusy, runningTrips, STATUS } from '../features/taxi/trips.ts'

/** While it is on, requests come and the car drives without the desk, so that a newcomer can try a whole trip alone. */
export const newAutopilot = () => ({
  isOn: true,
  /** The next request of each driver. */
  timers: new Map<Driver, NodeJS.Timeout>(),
})

/** Seconds until the next request. */
export const PAUSE = { online: 6, answered: 15, completed: 40, rated: 10 }
const UNTIL_NEXT_LOOK = 3

const TAXI = 1

/** Metres a second: quick enough that nobody gets bored, slow enough that the phone believes it. */
const SPEED = 30

function offerIfFree(world: World, driver: Driver): void {
  if (!world.autopilot.isOn || !driver.work.online.includes(TAXI)) return
  const isLinked = world.live.links.get(String(driver.user.id))?.topics.length
  const isFree = isLinked && !isBusy(world, driver)
  if (isFree) offer(world, driver).catch(console.error)
  expectRequest(world, driver, isFree ? PAUSE.answered : UNTIL_NEXT_LOOK)
}

/** Lets a rider ask for the driver after so many seconds, in place of an earlier plan. */
export function expectRequest(world: World, driver: Driver, seconds: number): void {
  const { isOn, timers } = world.autopilot
  clearTimeout(timers.get(driver))
  if (isOn) timers.set(driver, setTimeout(offerIfFree, seconds * 1000, world, driver).unref())
}

/** Sends the car where the driver's trip now leads. */
export function steer(world: World, driver: Driver): void {
  if (!world.autopilot.isOn) return
  const [trip] = runningTrips(world, driver)
  const { pickup, stops, dropoff } = trip?.booking ?? {}
  const status = trip?.record.trip_status
  if (!pickup || !stops || !dropoff) stop(world)
  else if (status === STATUS['in progress']) drive(world, [...stops, dropoff], SPEED)
  else if (status !== STATUS.arrived) drive(world, [pickup], SPEED)
}

export const autopilotActions: DeskAction[] = [
  {
    name: 'autopilot',
    label: 'Let requests come and the car drive by themselves',
    fields: ({ autopilot }) => ({ on: autopilot.isOn ? 'Y' : 'N' }),
    run(world, { on }) {
      world.autopilot.isOn = on === 'Y'
      for (const driver of world.drivers)
        if (driver.work.online.length > 0) expectRequest(world, driver, PAUSE.online)
    },
  },
]
