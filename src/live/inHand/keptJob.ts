import { type Id, isSameId } from '#/base/ids'
import type { JobRecord } from '#/core/records/job'
import type { JobName } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import { companyUnit } from '#/rules/distances'

// What the phone keeps of the job in hand. Each service numbers its own jobs, so an id alone does not tell them apart.

/** Whether a job is still the one that the phone counts the driver busy with. */
export function isInHand(type: number, id: Id | undefined): boolean {
  const { trip, currentTrip } = store.getState().trip
  return isSameId(trip?.id ?? currentTrip.id, id) && (currentTrip.type ?? type) === type
}

/** The kept record of a job; nothing when the phone keeps another. */
export function storedJob<Job extends JobRecord>(type: number, id: Id | undefined): Job | undefined {
  const { trip } = store.getState().trip
  return trip?.id !== undefined && isInHand(type, id) ? (trip as Job) : undefined
}

export function keepJob(type: number, job: JobRecord, status: number): void {
  store.dispatch(setTripField('trip', job))
  store.dispatch(setTripField('currentTrip', { id: job.id, status, type }))
}

/** The metres and the whole minutes that the phone has measured of a job. */
export function meterOf(job: JobName): { distance: number; time: number } {
  const { startTimeStamp } = notesOf(job)
  return {
    distance: (pathOf(job.id)?.distance ?? 0) * companyUnit().metres,
    time: startTimeStamp ? Math.trunc((Date.now() - startTimeStamp) / 60_000) : 0,
  }
}

/** The road that the phone has recorded for a job. */
export const pathOf = (id: Id | undefined) =>
  store.getState().trip.tripPath.find(({ trip_id }) => isSameId(trip_id, id))
