import type { Id } from '#/base/ids'
import { isSameId } from '#/base/ids'

/** What a live event says of a job: its id, and who sent it where a person did. */
export type JobEvent = { trip_id?: Id | null; from_id?: Id | null }

/** Whether a live event is about a job. One that names none is about the job on the screen. */
export const concernsJob = (event: JobEvent | null | undefined, id: Id | undefined): boolean =>
  event?.trip_id == null || isSameId(event.trip_id, id)
