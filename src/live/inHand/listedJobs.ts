import {
  ORDER_STATUS_ARRIVED,
  STATUS_ARRIVED,
  STATUS_IN_PROGRESS,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import { type Service, standingIn } from '#/config/codes/services'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { isSameJob } from '#/core/store/jobNames'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { serverTime } from '#/platform/phoneClock'

// A driver may have several food orders, loads and bookings. He opens each of them from a list, and the phone keeps
// what is in these lists.

export const listedJobs = (): ListedJob[] => store.getState().trip.listedJobs ?? []

const findIn = (jobs: ListedJob[], job: CurrentTrip) => jobs.find(each => isSameJob(each, job))
const isAmong = (jobs: ListedJob[], job: CurrentTrip) => !!findIn(jobs, job)

/** Each job keeps its place, whichever list was read last: the first one opens by itself. */
function keep(jobs: ListedJob[]): void {
  const before = listedJobs()
  const kept = before.flatMap(job => findIn(jobs, job) ?? [])
  const noted = [...kept, ...jobs.filter(job => !isAmong(before, job))].map(job => {
    const known = findIn(before, job)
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

export const isListed = (job: CurrentTrip): boolean => isAmong(listedJobs(), job)

/** The orders and loads that the driver has now, and the bookings whose time has come. */
export const dueJobs = (): ListedJob[] => listedJobs().filter(({ startsAt = 0 }) => startsAt <= serverTime())

/** Whether jobs of this type are loads. Of those that a driver can have beside others, only food orders are none. */
export const isLoad = (type: number | undefined): type is Service =>
  type !== TRIP_TYPE_FOOD_DELIVERY && !!routesOfJob(type)?.isFromList

/** Whether the driver has this order or load aboard, or has arrived where he fetches it. */
export const isBegun = ({ type, status = 0 }: CurrentTrip): boolean =>
  type === TRIP_TYPE_FOOD_DELIVERY
    ? status >= ORDER_STATUS_ARRIVED
    : isLoad(type) && (status === STATUS_ARRIVED || status === STATUS_IN_PROGRESS)

/** Stands for the time of a booking if that is not known. It is later than any real time. */
export const NEVER = Number.MAX_SAFE_INTEGER

/** A job that the driver has not begun. If its time is not known, it counts as in hand only once he presses START. */
export const asBooking = (job: CurrentTrip, startsAt: number): ListedJob => ({
  ...job,
  startsAt: startsAt > 0 ? startsAt : NEVER,
})

/** The bookings whose time has come, but of which the driver was not told since then. */
export const missedBookings = (): ListedJob[] =>
  dueJobs().filter(({ startsAt = 0, toldAt = 0 }) => startsAt > toldAt)

/** Whether the driver has been reminded of a booking that stands in his list. */
export const isReminded = (job: CurrentTrip): boolean =>
  listedJobs().some(listed => isSameJob(listed, job) && listed.toldAt === NEVER)

/** Notes that the driver was reminded of this booking, so that he is not reminded again. */
export function noteReminder(job: CurrentTrip): void {
  const listed = findIn(listedJobs(), job)
  if (listed) listJob({ ...listed, toldAt: NEVER })
}

/** Notes that the driver was told that this order is ready, so that he is not told again. */
export function noteReady(order: CurrentTrip): void {
  const listed = findIn(listedJobs(), order)
  if (listed) listJob({ ...listed, isReady: true })
}

/** Adds a job to the list, or updates it there. */
export const listJob = (job: ListedJob): void =>
  keep([...listedJobs().filter(listed => !isSameJob(listed, job)), job])

export function unlistJob(job: CurrentTrip): void {
  if (isListed(job)) keep(listedJobs().filter(listed => !isSameJob(listed, job)))
}

const readTypes = () => store.getState().trip.readLists ?? []

/** Whether the phone has read the list of this service before. */
export const isListKnown = (type: number): boolean => readTypes().includes(type)

/**
 * Replaces the list of one service by the server's answer. `before` is the list as it was when the phone asked. Jobs that
 * were added, removed or moved on since then stay so, because the answer may be older.
 */
export function replaceListed(type: number, found: ListedJob[], before: ListedJob[]): void {
  const now = listedJobs()
  const hasLeft = (job: ListedJob) => isAmong(before, job) && !isAmong(now, job)
  const isNews = (job: ListedJob) => !isAmong(before, job) && !isAmong(found, job)
  function withNewest(job: ListedJob): ListedJob {
    const latest = findIn(now, job)
    // Some servers send no status.
    const isNewer = !job.status || latest?.status !== findIn(before, job)?.status
    return latest && isNewer ? { ...job, status: latest.status } : job
  }
  const others = found.filter(job => standingIn(type, job.status) === 'his' && !hasLeft(job))
  keep([...now.filter(job => job.type !== type || isNews(job)), ...others.map(withNewest)])
  if (!isListKnown(type)) store.dispatch(setTripField('readLists', [...readTypes(), type]))
}
