import type { JobRecord } from '#/core/records/job'
import { setTripField, store } from '#/core/store/store'
import { backToWork } from '#/jobs/backToWork'
import { openKeptEnd, returnToWork } from '#/live/events/returnToWork'

/**
 * Opens the end screen of a job that the server has closed. It tells what to collect, so it is kept until the driver
 * leaves it.
 */
export function showJobEnd<Job extends JobRecord>(type: number, trip: Job): void {
  store.dispatch(setTripField('jobEnd', { type, trip }))
  openKeptEnd()
}

const forgetJobEnd = () => store.dispatch(setTripField('jobEnd', undefined))

/** The driver has seen what he gets: on to the customer who waits already, else home. */
export function leaveJobEnd(): void {
  forgetJobEnd()
  returnToWork()
}

/** Leaves without a rating: to what lies beneath, else on. */
export function closeTripEnd(): void {
  forgetJobEnd()
  backToWork()
}
