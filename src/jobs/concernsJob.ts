import { type Id, isSameId } from '#/base/ids'
import type { LiveEventBody } from '#/core/liveEvents'

/** The field in which the live events of a service name their job. */
export type JobIdField = 'trip_id' | 'parcel_id' | 'cargo_id'

/** What a live event says of a job: its id, and who sent it where a person did. */
export type JobEvent = NonNullable<LiveEventBody<'onUserCancel'>>

/** Nothing for an event that names no job. */
export const jobNamedBy = (event: JobEvent | undefined, idField: JobIdField): Id | undefined =>
  event?.[idField] || undefined

/** Whether a live event may be about a job: it names this one, or none. */
export function concernsJob(
  event: JobEvent | undefined,
  id: Id | undefined,
  idField: JobIdField = 'trip_id',
): boolean {
  const named = jobNamedBy(event, idField)
  return named === undefined || isSameId(named, id)
}
