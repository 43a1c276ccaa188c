import { rowOf, serviceFacts } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip, ListedJob } from '#/core/store/TripSlice'
import { serverTime } from '#/platform/phoneClock'

// A driver may have several orders, cargo and bookings. He goes to each by its list, and the phone knows what stands there.

export const listedJobs = (): ListedJob[] => store.getState().trip.listedJobs ?? []

function keep(jobs: ListedJob[]): void {
  store.dispatch(setTripField('listedJobs', jobs))
}

/** Those that he carries, and the bookings whose time has come. */
export const dueJobs = (): ListedJob[] => listedJobs().filter(({ startsAt = 0 }) => startsAt <= serverTime())

/** Later than any day. */
const NEVER = Number.MAX_SAFE_INTEGER

/** A job that the driver has not begun. Where nobody tells its time, he has it in hand from his START on. */
export const asBooking = (job: CurrentTrip, startsAt: number): ListedJob => ({
  ...job,
  startsAt: startsAt > 0 ? startsAt : NEVER,
})

/** Accepted, or moved on. */
export const listJob = (job: ListedJob): void =>
  keep([...listedJobs().filter(listed => !isSameJob(listed, job)), job])

/** Over, or given to somebody else. */
export function unlistJob(job: CurrentTrip): void {
  if (listedJobs().some(listed => isSameJob(listed, job)))
    keep(listedJobs().filter(listed => !isSameJob(listed, job)))
}

const isAmong = (jobs: ListedJob[], job: ListedJob) => jobs.some(each => isSameJob(each, job))

const isOver = ({ type, status = 0 }: ListedJob) => !!rowOf(serviceFacts, type)?.idle.includes(status)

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
    ...found.filter(job => !isOver(job) && !hasLeft(job)),
  ])
}
