import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import { setTripField, store } from '#/core/store/store'
import type { Opinion } from '#/core/store/TripSlice'
import { goBackOrToWork, openKeptEnd, openWorkOrHome } from './workScreens'

/** Keeps a finished job. Until the driver has left its end screen, he is always led back to that. */
export function keepJobEnd<Job extends JobRecord>(type: Service, trip: Job): void {
  store.dispatch(setTripField('jobEnd', { type, trip }))
}

/** Opens the end screen of a job that the server has closed. The job is kept, because the screen says what to collect. */
export function showJobEnd<Job extends JobRecord>(type: Service, trip: Job): void {
  keepJobEnd(type, trip)
  openKeptEnd()
}

/** Keeps the driver's rating, because the end screen may open anew: after an accepted request, or after a reload. */
export function noteOpinion(opinion: Opinion): void {
  const { jobEnd } = store.getState().trip
  if (jobEnd) store.dispatch(setTripField('jobEnd', { ...jobEnd, opinion }))
}

export const forgetJobEnd = () => store.dispatch(setTripField('jobEnd', undefined))

/** The driver is done with the end screen. Opens his next job if he has one, else his home. */
export function leaveJobEnd(): void {
  forgetJobEnd()
  openWorkOrHome()
}

/** The driver leaves the end screen without a rating. Opens the screen beneath, else his next job or his home. */
export function closeTripEnd(): void {
  forgetJobEnd()
  goBackOrToWork()
}
