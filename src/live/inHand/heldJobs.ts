import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { dropNotes } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { isOnTrip } from '#/rules/isOnTrip'
import { dropPath, dropTrip } from './dropTrip'

/** Each service counts its own ids, so the type belongs to a job's name. */
export const isSameJob = (one: CurrentTrip | undefined, other: CurrentTrip): boolean =>
  one?.id !== undefined && isSameId(one.id, other.id) && one.type === other.type

/** The job that the driver has accepted while the server's reply is on its way or lost. */
export const unsettled: { job?: CurrentTrip } = {}

/** The job whose end screen the driver has not left yet. */
export function endedJob(): CurrentTrip | undefined {
  const { jobEnd } = store.getState().trip
  return jobEnd && { id: jobEnd.trip.id, type: jobEnd.type }
}

/** Whether the job runs, waits as the next one, or has just ended. */
export function isHeld(job: CurrentTrip): boolean {
  const { currentTrip, nextTrip } = store.getState().trip
  return [isOnTrip() ? currentTrip : undefined, nextTrip, endedJob()].some(held => isSameJob(held, job))
}

/** Whether a request for the job is an echo. To refuse it would give away a job that is the driver's. */
export const isTaken = (job: CurrentTrip): boolean => isHeld(job) || isSameJob(unsettled.job, job)

/** Whether another job runs, so that this one has to wait. */
export const isBehindAnother = (job: CurrentTrip): boolean =>
  isOnTrip() && !isSameJob(store.getState().trip.currentTrip, job)

/** One job runs and another waits: there is no room for a third. */
export const areHandsFull = (): boolean => isOnTrip() && store.getState().trip.nextTrip.id !== undefined

/** From now on the phone knows that the job is the driver's. It never takes another job's place. */
export function holdJob(job: CurrentTrip): void {
  if (isHeld(job) || areHandsFull()) return
  if (isOnTrip()) {
    store.dispatch(setTripField('nextTrip', job))
    return
  }
  store.dispatch(setTripField('trip', { id: job.id }))
  store.dispatch(setTripField('currentTrip', job))
}

/** For a job that is cancelled before its screen has opened. */
export function releaseJob(job: CurrentTrip): void {
  const { currentTrip, nextTrip } = store.getState().trip
  if (isSameJob(nextTrip, job)) store.dispatch(setTripField('nextTrip', {}))
  if (isSameJob(currentTrip, job)) dropTrip({ keepsRoad: true })
  dropNotes(job)
}

/** Forgets a food order that is over, and the road driven for it. Whatever else the driver carries stays in hand. */
export function dropOrder(id: Id): void {
  const order = { id, type: TRIP_TYPE_FOOD_DELIVERY }
  if (isSameJob(store.getState().trip.currentTrip, order))
    store.dispatch(setTripField('isArrivingAtDelivery', false))
  releaseJob(order)
  // Roads are kept by id alone, and a running job of another service may bear the order's.
  if (!isSameId(store.getState().trip.currentTrip.id, id)) dropPath(id)
}
