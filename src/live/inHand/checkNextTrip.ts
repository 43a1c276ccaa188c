import { within } from '#/base/within'
import { STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { isBusy } from '#/rules/isOnTrip'
import { followUp } from './followUp'
import { beginNow } from './heldJobs'
import { openWork } from './workScreens'

/** Milliseconds. It is short because a rider may be waiting for a driver meanwhile. */
export const LONGEST_CHECK = 4000

async function check(): Promise<void> {
  const job = await followUp(store.getState().trip.nextTrip)
  // A trip that the driver has begun without a request, and whose start got no reply: its passenger is in the car already.
  const isUnderWay = job?.status === STATUS_IN_PROGRESS && isSameJob(store.getState().trip.nextTrip, job)
  if (!isUnderWay || isBusy()) return
  beginNow(job)
  openWork()
}

/**
 * Finds out whether the driver still has his next job. If it was called off and the message was lost, it would keep him
 * from all other jobs. Resolves when this is known, or after `LONGEST_CHECK`.
 */
export async function checkNextTrip(): Promise<void> {
  if (store.getState().trip.nextTrip.id !== undefined) await within(LONGEST_CHECK, check())
}
