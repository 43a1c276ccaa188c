import {
  ORDER_STATUS_COMPLETED,
  ORDER_STATUS_PROCESSING,
  STATUS_ADMIN_CENCELED,
  STATUS_COMPLETED,
  STATUS_DRIVER_CANCCELED,
  STATUS_PROCESSING,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { store } from '#/core/store/store'

const idle: readonly number[] = [
  STATUS_PROCESSING,
  STATUS_COMPLETED,
  STATUS_ADMIN_CENCELED,
  STATUS_REJECTED,
  STATUS_RIDE_CANCELED,
  STATUS_DRIVER_CANCCELED,
]

/** The statuses in which a job of each type keeps nobody busy. Jobs of other types never do. */
const IDLE_STATUSES: { readonly [type: number]: readonly number[] | undefined } = {
  [TRIP_TYPE_NORMAL]: idle,
  [TRIP_TYPE_RENTAL]: idle,
  [TRIP_TYPE_PARCEL_DELIVERY]: idle,
  [TRIP_TYPE_CARGO]: idle,
  [TRIP_TYPE_FOOD_DELIVERY]: [ORDER_STATUS_PROCESSING, ...ORDER_STATUS_COMPLETED],
}

/** Whether the driver is at work on a job. */
export function isOnTrip(): boolean {
  const { type = 0, status } = store.getState().trip.currentTrip
  const idleStatuses = IDLE_STATUSES[type]
  return !!status && !!idleStatuses && !idleStatuses.includes(status)
}
