import { type Id, isSameId } from '#/base/ids'
import type { CurrentTrip, JobNotes, TripSlice } from './TripSlice'

/** Each service numbers its own jobs, so the type belongs to a job's name. */
export type JobName = Pick<CurrentTrip, 'type' | 'id'>

export const isSameJob = (one: JobName | undefined, other: JobName): boolean =>
  one?.id !== undefined && isSameId(one.id, other.id) && one.type === other.type

/** Under which a job's notes are kept. */
export const keyOf = ({ type, id }: JobName): string => `${type} ${id}`

/** Older versions kept the notes beside the job in hand, and told nobody whose they were. */
type OlderSlice = Partial<TripSlice> & Omit<JobNotes, 'isEndAskedFor'> & { endAskedFor?: Id }

/** Gives the notes of an older version to the job in hand: it may run across an update of the application. */
export function nameNotes(stored: object): object {
  if ('jobNotes' in stored) return stored
  const { endAskedFor, waitingTimers, arrivedTimeStamp, startTimeStamp, sentTolls, ...slice } =
    stored as OlderSlice
  const job = slice.currentTrip
  if (job?.id === undefined) return slice
  const isEndAskedFor = isSameId(endAskedFor, job.id)
  const notes: JobNotes = {
    waitingTimers,
    sentTolls,
    isEndAskedFor,
    // They used 0 for none.
    arrivedTimeStamp: arrivedTimeStamp || undefined,
    startTimeStamp: startTimeStamp || undefined,
  }
  return { ...slice, jobNotes: { [keyOf(job)]: notes } }
}
