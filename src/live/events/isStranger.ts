import type { Id } from '#/base/ids'
import type { JobRecord } from '#/core/records/job'

/**
 * Whether a message names a sender who has no part in the job. Anybody who knows the driver's inbox can write to it as
 * if he were the rider. Of a job whose rider is not known nobody can tell.
 */
export function isStranger(sender: Id | undefined, job: JobRecord = {}): boolean {
  const riders = [job.user_id, job.user?.id, job.requested_by, job.customer_id].filter(Boolean).map(String)
  return !!sender && riders.length > 0 && !riders.includes(String(sender))
}
