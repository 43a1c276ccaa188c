import { setSessionField, setTripField, store } from '#/app/core/store/store'
import { returnToWork } from './returnToWork'

/** The trip that the driver has accepted beside the running one becomes the one in hand. */
function takeNextTrip(): void {
  const { nextTrip } = store.getState().trip
  if (!nextTrip?.id) return
  store.dispatch(setTripField('currentTrip', nextTrip))
  store.dispatch(setTripField('nextTrip', {}))
}

/**
 * The trip in hand has ended. The next one takes its place, and inherits nothing that was measured of it.
 * `keepsRoad` leaves the path and the waiting time to a job of another kind that still runs and reports them.
 */
export function dropTrip({ keepsRoad = false } = {}): void {
  const { dispatch } = store
  dispatch(setTripField('trip', {}))
  dispatch(setTripField('waitingTimers', undefined))
  if (!keepsRoad) {
    dispatch(setTripField('tripPath', []))
    dispatch(setSessionField('waitingTime', 0))
  }
  // An empty trip has emptied `currentTrip` too.
  takeNextTrip()
  dispatch(setTripField('startTimeStamp', 0))
  dispatch(setSessionField('tripArrivedTime', 0))
}

/** Leads the driver on from a trip that has ended: to the rider who waits already, else home. */
export const leaveDroppedTrip = returnToWork
