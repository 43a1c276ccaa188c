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

/** Metres. A job that a newcomer drives to its end shall not be long. */
const WALK = 150
const SHORTEST = 500
const LONGEST = 1000

/** A way that begins near the car; each time another one. */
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

/** What a customer does not say is as usual. */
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

/** Writes to the driver's inbox what concerns one of his jobs. */
export const tell = (world: World, job: Job, event: string, body: object = {}) =>
  sendToInbox(
    world,
    String(job.driver.user.id),
    event,
    { ...job.service.naming(job), ...body },
    String(job.id),
  )

/** Seconds that an answer may be on its way. */
const GRACE = 10

/** Lets a request run out, unless it waits in a list: the driver has let his time pass, and nobody else was found. */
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

/** Asks the driver to take a job that is booked for him, or tells him of one that is open to all. */
export async function offer(world: World, job: Job, event = job.service.events.request): Promise<void> {
  await announce(world, job, event)
  if (job.booking.isAccepted) steer(world, job.driver)
  awaitAnswer(job)
}
