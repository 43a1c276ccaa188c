import { type Id, isSameId } from '#/base/ids'
import { dropNotes } from '#/core/store/jobNotes'
import { setTripField, store } from '#/core/store/store'

/** Once no job is in hand, the one that the driver has accepted beside it is. */
export function takeNextTrip(): void {
  const { currentTrip, nextTrip } = store.getState().trip
  if (currentTrip.id !== undefined || !nextTrip?.id) return
  store.dispatch(setTripField('currentTrip', nextTrip))
  store.dispatch(setTripField('nextTrip', {}))
}

/** Forgets the road that was driven for one job. */
export function dropPath(id: Id | undefined): void {
  const others = store.getState().trip.tripPath.filter(({ trip_id }) => !isSameId(trip_id, id))
  store.dispatch(setTripField('tripPath', others))
}

/** The trip in hand has ended, and the next one takes its place. `keepsRoad` is for one that still runs elsewhere. */
export function dropTrip({ keepsRoad = false } = {}): void {
  const { trip, currentTrip } = store.getState().trip
  const id = trip?.id ?? currentTrip.id
  if (!keepsRoad) {
    dropPath(id)
    dropNotes({ type: currentTrip.type, id })
  }
  store.dispatch(setTripField('trip', {}))
  // An empty trip has emptied `currentTrip` too.
  takeNextTrip()
}
