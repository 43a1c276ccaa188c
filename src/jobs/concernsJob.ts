import { type Id, isSameId } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import type { LiveEventBody } from '#/core/liveEvents'
import { idIn } from '#/live/events/jobsNamedBy'

/** What a live event says about a job: its id, and who sent it, if a person did. */
export type JobEvent = NonNullable<LiveEventBody<'onUserCancel'>>

/** The id of the job that an event names, if it names one. */
export const jobNamedBy = (event: JobEvent | undefined, type: Service): Id | undefined =>
  (event && idIn[type](event)) || undefined

/** Whether a live event may be about a job: it names this one, or none. */
export function concernsJob(event: JobEvent | undefined, id: Id | undefined, type: Service): boolean {
  const named = jobNamedBy(event, type)
  return named === undefined || isSameId(named, id)
}
