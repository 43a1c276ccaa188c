import type { Id } from '#/base/ids'
import type { JobRecord } from '#/core/records/job'

/**
 * Whether the sender of a message is somebody other than the job's customer. Anybody who knows the driver's inbox can
 * write to it and claim to be the customer. Returns false if the customer is not known.
 */
export function isStranger(sender: Id | undefined, job: JobRecord = {}): boolean {
  const riders = [job.user_id, job.user?.id, job.requested_by, job.customer_id].filter(Boolean).map(String)
  return !!sender && riders.length > 0 && !riders.includes(String(sender))
}
