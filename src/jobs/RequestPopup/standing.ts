import { type Id, isSameId } from '#/base/ids'
import { STATUS_PROCESSING } from '#/config/codes/Constants'
import { CALLED_OFF } from '#/jobs/concernsJob'
import type { JobService, RunningJob } from '#/jobs/OnTrip/JobService'

/**
 * What the server says of a request that the driver has accepted: it is his, still open to him, or lost to him. It may also
 * speak of another job alone.
 */
export type Standing = 'his' | 'open' | 'gone' | 'untold'

export type ReadStanding = (onAnswer: (standing: Standing) => void, onFailure: OnUnread) => void

/** The code comes only with a refusal by the server itself. */
type OnUnread = (message?: string, errorCode?: number) => void

/** Reads how a job stands between the server and this driver. */
export const readStanding =
  <Job extends RunningJob>(
    { load, statusField }: Pick<JobService<Job>, 'load' | 'statusField'>,
    id: Id,
    driverId: Id | undefined,
  ): ReadStanding =>
  (onAnswer, onFailure) =>
    load(
      id,
      job => {
        const status = Number(job[statusField])
        const isHis = isSameId(job.driver_id, driverId) && !CALLED_OFF.includes(status)
        if (status === STATUS_PROCESSING) onAnswer('open')
        else onAnswer(isHis ? 'his' : 'gone')
      },
      onFailure,
    )
