import { type Id, isSameId } from '#/base/ids'
import { setSessionField, setTripField, store } from '#/core/store/store'

/** The trip that the driver has accepted beside the running one becomes the one in hand. */
function takeNextTrip(): void {
  const { nextTrip } = store.getState().trip
  if (!nextTrip?.id) return
  store.dispatch(setTripField('currentTrip', nextTrip))
  store.dispatch(setTripField('nextTrip', {}))
}

/** Forgets the road that was driven for one job. */
export function dropPath(id: Id | undefined): void {
  const others = store.getState().trip.tripPath.filter(({ trip_id }) => !isSameId(trip_id, id))
  store.dispatch(setTripField('tripPath', others))
}

/** Forgets what the phone has noted of the job in hand without naming it, so that the next job inherits none of it. */
export function resetJobNotes({ keepsRoad = false } = {}): void {
  const { dispatch } = store
  dispatch(setTripField('waitingTimers', undefined))
  dispatch(setTripField('startTimeStamp', 0))
  dispatch(setTripField('endAskedFor', undefined))
  dispatch(setSessionField('tripArrivedTime', 0))
  if (keepsRoad) return
  dispatch(setTripField('arrivedTimeStamp', 0))
  dispatch(setTripField('sentTolls', undefined))
  dispatch(setSessionField('waitingTime', 0))
}

/**
 * The trip in hand has ended. The next one takes its place, and inherits nothing that was measured of it.
 * `keepsRoad` leaves the path and the waiting time to a job of another kind that still runs and reports them.
 */
export function dropTrip({ keepsRoad = false } = {}): void {
  const { trip, currentTrip } = store.getState().trip
  if (!keepsRoad) dropPath(trip?.id ?? currentTrip.id)
  store.dispatch(setTripField('trip', {}))
  resetJobNotes({ keepsRoad })
  // An empty trip has emptied `currentTrip` too.
  takeNextTrip()
}
