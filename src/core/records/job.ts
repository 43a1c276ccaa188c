import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric, TripPricing } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'

/** The job in hand as the server sends it, with the statuses that the device moves on. */
export type JobRecord = {
  id?: Id
  trip_status?: Numeric
  parcel_status?: Numeric
  cargo_status?: Numeric
  delivery_status?: Numeric
  vendor_status?: Numeric
  trip_number?: Id
  parcel_number?: Id
  cargo_number?: Id
  order_number?: Id

  /** For when it is booked, in the first of a taxi trip, in the second of all others. */
  trip_request_time?: Numeric
  request_time?: Numeric

  driver_id?: Id
  /** The courier of an order. */
  partner_id?: Id
  /** The rider or customer; which of the three is set depends on the service. */
  user_id?: Id
  requested_by?: Id
  customer_id?: Id
  user?: UserRecord

  /** Of a taxi trip whose fare is worked out while it runs. */
  pricing?: TripPricing
  payment_mode?: Numeric
  no_of_passenger?: Numeric
  trip_luggage?: Numeric

  /** Of taxi and rental trips. */
  pickup_latitude?: Degrees
  pickup_longitude?: Degrees
  dropoff_latitude?: Degrees
  dropoff_longitude?: Degrees
  /** Of parcels and cargo. */
  location_info?: { pickup_location_latitude?: Degrees; pickup_location_longitude?: Degrees }
  /** Of food orders, as the next. */
  vendor?: { latitude?: Degrees; longitude?: Degrees }
  delivery_location_details?: { delivery_latitude?: Degrees; delivery_longitude?: Degrees }
}

/** Who travels, when the rider booked for somebody else. */
export type PassengerInfo = Pick<UserRecord, 'first_name' | 'last_name' | 'dial_code' | 'phone_number'>

export type RequestedPlace = { latitude?: Numeric; longitude?: Numeric; address?: string }
