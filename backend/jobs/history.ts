import { type Driver, driverWithId } from '../core/drivers.ts'
import { ridersIn } from '../core/riders.ts'
import type { World } from '../core/World.ts'
import { perWorld } from '../core/World.ts'
import { WorldLog } from '../core/WorldLog.ts'
import { townPlaces } from '../town/townPlaces.ts'
import type { Booking, Job, Takings } from './Job.ts'
import { jobsIn, jobsOf, paymentOf, statusFor } from './Job.ts'
import { roadFrom } from './measures.ts'
import { bookingOf, FIRST_ID } from './offers.ts'

// Makes up the past year of the first sample driver, from before the back end started. Each day is made when it is
// first asked for. It depends only on its date, so it is the same after every start. Its jobs are not in the list of
// `jobsIn`.

const SAMPLE_DRIVER = 1
const DAYS = 366
const MOST_A_DAY = 12
const MINUTE = 60_000
const SUNDAY = 0

/** Chooses one of several, by a chance that depends only on the day. */
type Chance = <Choice>(choices: readonly Choice[]) => Choice

/** How a service makes up a job of the past. */
export type Recollection = {
  /** How many jobs of this service there are for each job of the rarest one. */
  share: number
  /** Books the job. `end` works out its price. It is not called for a cancelled job. */
  book(
    world: World,
    driver: Driver,
    booking: Booking,
    pick: Chance,
  ): { job: Job; end(): Omit<Takings, 'time' | 'payment_mode' | 'byWallet'> }
}

let recollections: Recollection[] = []

/** The services are on a higher floor than this file, so `features.ts` passes in how each makes up its jobs. */
export function recollectWith(services: Recollection[]): void {
  recollections = services.flatMap(service => Array<Recollection>(service.share).fill(service))
}

const historyIn = perWorld(({ name, build }) => ({
  /** The past has the prices of the company's first settings, whatever has been changed at the desk since. */
  archive: { name, build, log: new WorldLog() },
  begun: new Date(),
  days: new Map<number, Job[]>(),
}))

/** The first moment of a past day, counted back from the day on which the world began. */
export const dayBefore = (world: World, daysAgo: number): Date => {
  const { begun } = historyIn(world)
  return new Date(begun.getFullYear(), begun.getMonth(), begun.getDate() - daysAgo)
}

function chanceOf(day: Date): Chance {
  let state = day.getFullYear() * 372 + day.getMonth() * 31 + day.getDate()
  return choices => {
    state += 0x9e3779b9
    const stirred = Math.imul(state ^ (state >>> 16), 0x85ebca6b)
    const mixed = Math.imul(stirred ^ (stirred >>> 13), 0xc2b2ae35)
    const choice = choices[((mixed ^ (mixed >>> 16)) >>> 0) % choices.length]
    if (choice === undefined) throw new Error('There is nothing to choose from')
    return choice
  }
}

const upTo = (count: number) => Array.from({ length: count }, (_, index) => index)

function makeDay(world: World, driver: Driver, daysAgo: number): Job[] {
  const { archive } = historyIn(world)
  const day = dayBefore(world, daysAgo)
  if (day.getDay() === SUNDAY || recollections.length === 0) return []
  const pick = chanceOf(day)
  const firstHour = pick([7, 8, 9, 10])
  return upTo(MOST_A_DAY - pick(upTo(7))).map(turn => {
    const pickup = pick(townPlaces)
    const booking = bookingOf(archive, {
      rider: pick(ridersIn(world)),
      payment: pick(['cash', 'cash', 'card', 'card', 'wallet'] as const),
      pickup,
      dropoff: pick(townPlaces.filter(place => place !== pickup)),
    })
    const { job, end } = pick(recollections).book(archive, driver, booking, pick)
    job.id = FIRST_ID - daysAgo * MOST_A_DAY + turn
    job.offered = new Date(day).setHours(firstHour, turn * 55 + pick(upTo(10)))
    job.due = job.offered
    const isCancelled = pick(upTo(20)) === 0
    job.status = statusFor(job.service, isCancelled ? 'cancelled by the rider' : 'completed')
    if (isCancelled) return job

    const ended = end()
    const { payment_mode, wallet_id } = paymentOf(job)
    job.started = job.offered + 4 * MINUTE
    job.path = roadFrom(job.booking.pickup)(job.booking.dropoff).path
    const time = Math.round(job.started + ended.minutes * MINUTE)
    job.takings = { ...ended, time, payment_mode, byWallet: wallet_id ? ended.amount : 0 }
    return job
  })
}

export const hasHistory = ({ user }: Driver): boolean => user.id === SAMPLE_DRIVER

function jobsOn(world: World, driver: Driver, daysAgo: number): Job[] {
  if (!hasHistory(driver) || !(daysAgo >= 1 && daysAgo <= DAYS)) return []
  const { days } = historyIn(world)
  const jobs = days.get(daysAgo) ?? makeDay(world, driver, daysAgo)
  days.set(daysAgo, jobs)
  return jobs
}

/** In milliseconds since 1970. `until` itself no longer belongs to the span. */
export type Span = { since?: number; until?: number }

/** The jobs of each past day in the span, the oldest day first. */
export const earlierDays = (world: World, driver: Driver, { since = 0, until = Date.now() }: Span): Job[][] =>
  upTo(DAYS)
    .map(index => DAYS - index)
    .filter(
      daysAgo => Number(dayBefore(world, daysAgo - 1)) > since && Number(dayBefore(world, daysAgo)) < until,
    )
    .map(daysAgo => jobsOn(world, driver, daysAgo))

/** The time by which a job is listed and counted, in milliseconds since 1970. */
export const dateOf = (job: Job): number => job.takings?.time ?? job.offered

/** All jobs of a driver in a span, including those of his made-up history, the oldest first. */
export function jobsBetween(world: World, driver: Driver, span: Span): Job[] {
  const { since = 0, until = Number.POSITIVE_INFINITY } = span
  return [...earlierDays(world, driver, span).flat(), ...jobsOf(world, driver)].filter(
    job => dateOf(job) >= since && dateOf(job) < until,
  )
}

/** The span between the first and the last Unix second that a call names. */
export const spanOf = ({ start_date, end_date }: Record<string, unknown>): Required<Span> => ({
  since: Number(start_date ?? 0) * 1000,
  until: (Number(end_date ?? Number.POSITIVE_INFINITY) + 1) * 1000,
})

export function jobWithId(world: World, id: unknown): Job | undefined {
  const daysAgo = Math.ceil((FIRST_ID - Number(id)) / MOST_A_DAY)
  const jobs = daysAgo > 0 ? jobsOn(world, driverWithId(world, SAMPLE_DRIVER), daysAgo) : jobsIn(world)
  return jobs.find(job => String(job.id) === String(id))
}
