import { phoneTime } from '#/platform/phoneClock'
import { type JobName, keyOf } from './jobNames'
import { pStore, setTripField, store } from './store'
import type { JobNotes } from './TripSlice'

const allNotes = () => store.getState().trip.jobNotes

const NO_NOTES: JobNotes = {}

/** The phone's notes on this job. While a screen is drawn, read them by `useSelector`, or it does not follow them. */
export const notesOf = (job: JobName): JobNotes => allNotes()[keyOf(job)] ?? NO_NOTES

/** Whether the phone has told the server to end this job. If no reply came, the server may have ended it all the same. */
export const isEndAskedFor = (job: JobName): boolean => !!notesOf(job).isEndAskedFor

/** Milliseconds after which the driver may have gone on with his customer, though he has pressed that the job is done. */
export const LONGEST_TIME_OUT = 300_000

/** Whether the driver has pressed in the last minutes that the job is done, and the server has not confirmed it yet. */
export function isHandedOver(job: JobName): boolean {
  const now = phoneTime()
  const { end } = notesOf(job)
  return !!end && now - end.time <= LONGEST_TIME_OUT
}

/**
 * Whether the driver stands before his customer with the goods: in the last minutes he has worked on the proof of a
 * handover, or pressed that the job is done.
 */
export function isAtHandover(job: JobName): boolean {
  const now = phoneTime()
  const { provingAt = Number.NEGATIVE_INFINITY } = notesOf(job)
  return now - provingAt < LONGEST_TIME_OUT || isHandedOver(job)
}

/** How many jobs have notes at most. The phone never learns of the end of some jobs, so the oldest notes are dropped. */
const MOST = 20

/** Adds to the notes on a job. */
export function note(job: JobName, change: JobNotes): void {
  const key = keyOf(job)
  const others = Object.entries(allNotes()).filter(([other]) => other !== key)
  const latest = Object.fromEntries(others.slice(1 - MOST))
  store.dispatch(setTripField('jobNotes', { ...latest, [key]: { ...notesOf(job), ...change } }))
}

/**
 * Like `note`, but saves at once. Use it before a request, if the phone must still have the note should the page end
 * before the reply.
 */
export function noteAtOnce(job: JobName, change: JobNotes): void {
  note(job, change)
  pStore.flush()
}

/** Deletes the notes on a job that is over. */
export function dropNotes(job: JobName): void {
  const { [keyOf(job)]: dropped, ...others } = allNotes()
  if (dropped) store.dispatch(setTripField('jobNotes', others))
}
