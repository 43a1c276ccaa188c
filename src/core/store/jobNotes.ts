import { type JobName, keyOf } from './jobNames'
import { pStore, setTripField, store } from './store'
import type { JobNotes } from './TripSlice'

const allNotes = () => store.getState().trip.jobNotes

/** What the phone has noted of this job, and of no other. */
export const notesOf = (job: JobName): JobNotes => allNotes()[keyOf(job)] ?? {}

/** The phone never hears of the end of some jobs, so only the latest ones' notes stay. */
const MOST = 20

/** Notes these things of a job beside what is noted of it already. */
export function note(job: JobName, change: JobNotes): void {
  const key = keyOf(job)
  const others = Object.entries(allNotes()).filter(([other]) => other !== key)
  const latest = Object.fromEntries(others.slice(1 - MOST))
  store.dispatch(setTripField('jobNotes', { ...latest, [key]: { ...notesOf(job), ...change } }))
}

/** For what the page must still know if it dies while the request that follows is on its way. */
export function noteAtOnce(job: JobName, change: JobNotes): void {
  note(job, change)
  pStore.flush()
}

/** For a job that is over. */
export function dropNotes(job: JobName): void {
  const { [keyOf(job)]: dropped, ...others } = allNotes()
  if (dropped) store.dispatch(setTripField('jobNotes', others))
}
