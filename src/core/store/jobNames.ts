import { type Id, isSameId } from '#/base/ids'
import type { CurrentTrip, JobNotes, TripPathRecord, TripSlice } from './TripSlice'

/** Identifies a job. The id alone is not enough, because jobs of different services may have the same one. */
export type JobName = Pick<CurrentTrip, 'type' | 'id'>

export const isSameJob = (one: JobName | undefined, other: JobName): boolean =>
  one?.id !== undefined && isSameId(one.id, other.id) && one.type === other.type

/** Whether a path belongs to this job. A path without a type fits any job with its id. */
export const isRoadOf = ({ type, id }: JobName, road: TripPathRecord): boolean =>
  isSameJob({ type: road.type ?? type, id: road.trip_id }, { type, id })

/** The key under which a job's notes are kept. */
export const keyOf = ({ type, id }: JobName): string => `${type} ${id}`

/** The slice as older versions stored it. They kept the notes of one job only, and did not say of which. */
type OlderSlice = Partial<TripSlice> & Omit<JobNotes, 'isEndAskedFor'> & { endAskedFor?: Id }

/**
 * Converts the notes of an older version: they belong to the job that the driver was working on. He may still be at it,
 * because an update can come in the middle of a job.
 */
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
    // Older versions wrote 0 for a missing time.
    arrivedTimeStamp: arrivedTimeStamp || undefined,
    startTimeStamp: startTimeStamp || undefined,
  }
  return { ...slice, jobNotes: { [keyOf(job)]: notes } }
}
