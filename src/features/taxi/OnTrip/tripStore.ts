import type { TripRecord } from '#/app/core/records/taxi'
import { setTripField, store } from '#/app/core/store/store'
import type { Id } from '#/base/ids'
import { isSameId } from '#/base/ids'
import {
  STATUS_ADMIN_CENCELED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_NO_DRIVERS,
  STATUS_PROCESSING,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  TRIP_TYPE_NORMAL,
} from '#/config/codes/Constants'

/** The statuses in which a driver has nothing more to do for a trip. */
const FINISHED: readonly number[] = [
  STATUS_COMPLETED,
  STATUS_PROCESSING,
  STATUS_ADMIN_CENCELED,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  STATUS_DRIVER_CANCCELED,
  STATUS_NO_DRIVERS,
]

export const isFinished = ({ trip_status }: TripRecord): boolean => FINISHED.includes(Number(trip_status))

/** What the phone keeps of a trip; nothing when it keeps another. */
export function storedTrip(id: Id | undefined): TripRecord | undefined {
  const { trip } = store.getState().trip
  return isSameId(trip?.id, id) ? trip : undefined
}

/** Whether a trip is still the one that the phone counts the driver busy with. */
export function isInHand(id: Id | undefined): boolean {
  const { trip, currentTrip } = store.getState().trip
  return isSameId(trip?.id ?? currentTrip.id, id)
}

export function keepTrip(record: TripRecord): void {
  store.dispatch(setTripField('trip', record))
  const { id, trip_status } = record
  store.dispatch(setTripField('currentTrip', { id, status: Number(trip_status), type: TRIP_TYPE_NORMAL }))
}
