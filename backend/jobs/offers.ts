import { sendToInbox } from '../core/broker.ts'
import { phoneIn, positionOf } from '../core/car.ts'
import type { Driver } from '../core/drivers.ts'
import { ridersIn } from '../core/riders.ts'
import type { World } from '../core/World.ts'
import type { Place } from '../town/town.ts'
import { pointAt } from '../town/town.ts'
import { townPlaces } from '../town/townPlaces.ts'
import { steer } from './autopilot.ts'
import type { Booking, Job, Service } from './Job.ts'
import { jobsIn, stageOf, statusFor } from './Job.ts'

export function metresBetween(a: Place, b: Place): number {
  const [[x, y], [east, north]] = [pointAt(a), pointAt(b)]
  return Math.hypot(east - x, north - y)
}

/** In metres. The jobs are short, because a newcomer who tries the application drives each of them to its end. */
const WALK = 150
const SHORTEST = 500
const LONGEST = 1000

/** A pickup near the car and a destination. Each time it is another way. */
function someWay(world: World, turn: number, start?: Place): Pick<Booking, 'pickup' | 'dropoff'> {
  const car = positionOf(phoneIn(world).car)
  const nearest = townPlaces
    .map(place => ({ place, metres: metresBetween(place, car) }))
    .filter(({ metres }) => metres > WALK)
    .sort((a, b) => a.metres - b.metres)
    .map(({ place }) => place)
  const pickup = start ?? nearest[turn % 3] ?? car
  const goals = townPlaces.filter(place => {
    const metres = metresBetween(place, pickup)
    return metres > SHORTEST && metres < LONGEST
  })
  return { pickup, dropoff: goals[turn % goals.length] ?? car }
}

/** A booking with these wishes. Everything else has its usual value. */
export function bookingOf(world: World, wishes: Partial<Booking> = {}): Booking {
  const turn = jobsIn(world).length
  const riders = ridersIn(world)
  const rider = riders[turn % riders.length]
  if (!rider) throw new Error('Nobody rides')
  return {
    rider,
    payment: 'cash',
    ...someWay(world, turn, wishes.pickup),
    stops: [],
    notes: '',
    isScheduled: false,
    isBroadcast: false,
    isAccepted: false,
    timeOut: 30,
    tip: 0,
    ...wishes,
  }
}

export const FIRST_ID = 5001

/** Puts a job on the list without telling the driver. */
export function book<Details>(
  world: World,
  service: Service<Details>,
  driver: Driver,
  booking: Booking,
  details: Details,
): Job<Details> {
  const jobs = jobsIn(world)
  const offered = Date.now()
  const job = {
    id: FIRST_ID + jobs.length,
    service,
    driver,
    booking,
    details,
    status: statusFor(service, booking.isAccepted ? 'accepted' : 'offered'),
    offered,
    due: offered + (booking.isScheduled ? (booking.minutesAhead ?? 30) * 60_000 : 0),
    tolls: [],
  }
  jobs.push(job)
  return job
}

/** Sends the driver a message about one of his jobs. */
export const tell = (world: World, job: Job, event: string, body: object = {}) =>
  sendToInbox(
    world,
    String(job.driver.user.id),
    event,
    { ...job.service.naming(job), ...body },
    String(job.id),
  )

/** In seconds. An answer may take this long to arrive. */
const GRACE = 10

/** Ends a request if the driver has not answered in time. A request that waits in a list does not end. */
export function awaitAnswer(job: Job): void {
  const { isBroadcast, timeOut } = job.booking
  const runOut = () => {
    if (stageOf(job) === 'offered') job.status = statusFor(job.service, 'missed')
  }
  if (!isBroadcast) setTimeout(runOut, (timeOut + GRACE) * 1000).unref()
}

async function announce(world: World, job: Job, request: string): Promise<void> {
  const { booking, service } = job
  const { broadcast } = service.events
  if (booking.isUntold) return
  if (!booking.isBroadcast) await tell(world, job, request, service.requestOf(job))
  else if (broadcast) await tell(world, job, broadcast, { is_scheduled: booking.isScheduled })
}

/** Asks the driver to take a job that is meant for him, or tells him of one that is open to all. */
export async function offer(world: World, job: Job, event = job.service.events.request): Promise<void> {
  await announce(world, job, event)
  if (job.booking.isAccepted) steer(world, job.driver)
  awaitAnswer(job)
}
