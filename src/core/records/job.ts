import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric, TripPricing } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'

/** What a customer gives the driver on top, and how he pays it. */
export type Tip = { amount: Numeric; payment_mode: Numeric }

/** The driver's job as the server sends it. The phone changes its status as the driver goes on with the job. */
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

  /** The time for which the job is booked. Taxi trips have the first field, all others the second. */
  trip_request_time?: Numeric
  request_time?: Numeric

  driver_id?: Id
  /** The driver of a food order. */
  partner_id?: Id
  /** The rider or customer. The service decides which of these three fields is set. */
  user_id?: Id
  requested_by?: Id
  customer_id?: Id
  user?: UserRecord

  /** Only for taxi trips whose fare is calculated while they run. */
  pricing?: TripPricing
  payment_mode?: Numeric
  no_of_passenger?: Numeric
  trip_luggage?: Numeric

  /** These four are for taxi trips and rentals. */
  pickup_latitude?: Degrees
  pickup_longitude?: Degrees
  dropoff_latitude?: Degrees
  dropoff_longitude?: Degrees
  /** For parcels and cargo. */
  location_info?: { pickup_location_latitude?: Degrees; pickup_location_longitude?: Degrees }
  /** This and the next one are for food orders. */
  vendor?: { latitude?: Degrees; longitude?: Degrees }
  delivery_location_details?: { delivery_latitude?: Degrees; delivery_longitude?: Degrees }
}

/** The passenger, if the rider has booked for somebody else. */
export type PassengerInfo = Pick<UserRecord, 'first_name' | 'last_name' | 'dial_code' | 'phone_number'>

export type RequestedPlace = { latitude?: Numeric; longitude?: Numeric; address?: string }
