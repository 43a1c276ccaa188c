import {
  ORDER_STATUS_PICKED_UP,
  STATUS_ARRIVED,
  STATUS_IN_PROGRESS,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import { standingIn } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { serverTime } from '#/platform/phoneClock'

// A driver may have several orders, cargo and bookings. He goes to each by its list, and the phone knows what stands there.

export const listedJobs = (): ListedJob[] => store.getState().trip.listedJobs ?? []

function keep(jobs: ListedJob[]): void {
  const before = listedJobs()
  const noted = jobs.map(job => {
    const known = before.find(each => isSameJob(each, job))
    const whole = {
      ...job,
      number: job.number ?? known?.number,
      isReady: job.isReady || known?.isReady,
      isUntold: job.isUntold ?? known?.isUntold,
    }
    if (job.startsAt === undefined || job.toldAt !== undefined) return whole
    return { ...whole, toldAt: known?.toldAt ?? serverTime() }
  })
  store.dispatch(setTripField('listedJobs', noted))
}

export const isListed = (job: CurrentTrip): boolean => listedJobs().some(listed => isSameJob(listed, job))

/** Those that he carries, and the bookings whose time has come. */
export const dueJobs = (): ListedJob[] => listedJobs().filter(({ startsAt = 0 }) => startsAt <= serverTime())

/** Whether the driver has arrived at the sender of this load, or has the load aboard. */
export const isBegunLoad = ({ type, status }: CurrentTrip): boolean =>
  type === TRIP_TYPE_CARGO && (status === STATUS_ARRIVED || status === STATUS_IN_PROGRESS)

/** Whether this is an order that the driver has picked up and not delivered yet. */
export const isOrderAboard = ({ type, status = 0 }: CurrentTrip): boolean =>
  type === TRIP_TYPE_FOOD_DELIVERY && status >= ORDER_STATUS_PICKED_UP

/** Later than any day: nobody tells the time of the booking. */
export const NEVER = Number.MAX_SAFE_INTEGER

/** A job that the driver has not begun. Where nobody tells its time, he has it in hand from his START on. */
export const asBooking = (job: CurrentTrip, startsAt: number): ListedJob => ({
  ...job,
  startsAt: startsAt > 0 ? startsAt : NEVER,
})

/** The bookings whose time has come since the driver was last told of them. */
export const missedBookings = (): ListedJob[] =>
  dueJobs().filter(({ startsAt = 0, toldAt = 0 }) => startsAt > toldAt)

/** Whether the driver has been reminded of a booking that stands in his list. */
export const isReminded = (job: CurrentTrip): boolean =>
  listedJobs().some(listed => isSameJob(listed, job) && listed.toldAt === NEVER)

/** He has been reminded of this booking: whatever says so again is no news. */
export function noteReminder(job: CurrentTrip): void {
  const listed = listedJobs().find(each => isSameJob(each, job))
  if (listed) listJob({ ...listed, toldAt: NEVER })
}

/** He has been told that this order is ready: whatever says so again is no news. */
export function noteReady(order: CurrentTrip): void {
  const listed = listedJobs().find(each => isSameJob(each, order))
  if (listed) listJob({ ...listed, isReady: true })
}

/** Accepted, or moved on. */
export const listJob = (job: ListedJob): void =>
  keep([...listedJobs().filter(listed => !isSameJob(listed, job)), job])

/** Over, or given to somebody else. */
export function unlistJob(job: CurrentTrip): void {
  if (isListed(job)) keep(listedJobs().filter(listed => !isSameJob(listed, job)))
}

const readTypes = () => store.getState().trip.readLists ?? []

/** Whether the phone has known a service's list before. */
export const isRead = (type: number): boolean => readTypes().includes(type)

const isAmong = (jobs: ListedJob[], job: ListedJob) => jobs.some(each => isSameJob(each, job))

/**
 * The server has told what it lists of one service. `before` is what the phone knew when it asked: what has joined or
 * left the list since, the answer cannot know.
 */
export function replaceListed(type: number, found: ListedJob[], before: ListedJob[]): void {
  const now = listedJobs()
  const hasLeft = (job: ListedJob) => isAmong(before, job) && !isAmong(now, job)
  const isNews = (job: ListedJob) => !isAmong(before, job) && !isAmong(found, job)
  keep([
    ...now.filter(job => job.type !== type || isNews(job)),
    ...found.filter(job => standingIn(type, job.status) === 'his' && !hasLeft(job)),
  ])
  if (!isRead(type)) store.dispatch(setTripField('readLists', [...readTypes(), type]))
}
