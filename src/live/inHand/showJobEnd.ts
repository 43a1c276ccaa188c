import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { setTripField, store } from '#/core/store/store'
import type { Opinion } from '#/core/store/TripSlice'
import { goBackOrToWork, openKeptEnd, openWorkOrHome } from './workScreens'

/** From now on the driver is led to the end screen of this job, whatever comes, until he has left it. */
export function keepJobEnd<Job extends JobRecord>(type: Service, trip: Job): void {
  store.dispatch(setTripField('jobEnd', { type, trip }))
}

/** Opens the end screen of a job that the server has closed. It tells what to collect, so it is kept. */
export function showJobEnd<Job extends JobRecord>(type: Service, trip: Job): void {
  keepJobEnd(type, trip)
  openKeptEnd()
}

/** The end screen opens anew after an accepted request, and after a reload. */
export function noteOpinion(opinion: Opinion): void {
  const { jobEnd } = store.getState().trip
  if (jobEnd) store.dispatch(setTripField('jobEnd', { ...jobEnd, opinion }))
}

export const forgetJobEnd = () => store.dispatch(setTripField('jobEnd', undefined))

/** The driver has seen what he gets: on to the customer who waits already, else home. */
export function leaveJobEnd(): void {
  forgetJobEnd()
  openWorkOrHome()
}

/** Leaves without a rating: to what lies beneath, else on. */
export function closeTripEnd(): void {
  forgetJobEnd()
  goBackOrToWork()
}
