import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { RequestedPlace } from './job'
import type { TripRecord } from './taxi'

type Amounts<Name extends string> = { [Amount in Name]?: Numeric }

/** `transaction_charges` is "Y" if this is the charge for an online payment. */
type RentalCharge = { title?: string; value?: Numeric; transaction_charges?: string }

type Locations = { pickup_location?: RequestedPlace; dropoff_location?: RequestedPlace }

/** A rental as its screens use it. Without a drop-off address it may end anywhere. */
export type RentalRecord = TripRecord & {
  package_id?: Id
  package_type?: Numeric
  /** The number of package units that are booked. */
  package_interval?: Numeric
  rental_notes?: string
  /** Unix seconds. */
  request_time?: Numeric
}

/** A rental as the server sends it. */
export type RentalDetails = RentalRecord & {
  status?: Numeric
  locations?: Locations
  est_fare?: Numeric
  notes?: string
}

/**
 * A rental package. The distance and the hours are those that one unit of it includes. A unit is an hour, a day, or the
 * company's own.
 */
export type RentalPackage = {
  _id: Id
  rental_package_title?: string
  rental_package_type?: Numeric
  rental_package_km?: Numeric
  rental_package_hour?: Numeric
}

/** A rental that the driver has accepted for later. `trip_request_time` is in Unix seconds. */
export type RentalScheduledJob = Pick<
  RentalRecord,
  'trip_number' | 'pickup_location' | 'dropoff_location' | 'package_type'
> &
  Amounts<'status' | 'trip_fare' | 'trip_request_time'> & { id: Id }

/** A rental that every driver with the right type of vehicle can accept. */
export type RentalBroadcastJob = RentalScheduledJob &
  Pick<RentalRecord, 'user_id' | 'is_schedule' | 'payment_mode' | 'wallet_id' | 'vehicle_type_id'> & {
    passenger_details?: { id?: Id }
  }

/** A row of the driver's history. */
export type RentalHistoryRecord = RentalScheduledJob & Pick<RentalRecord, 'payment_mode' | 'wallet_id'>

/** The parts of the fare that have the same names in the fare of a finished rental and in its receipt. */
type FareParts = Amounts<
  | 'total_fare'
  | 'price_type'
  | 'package_fare'
  | 'trip_extra_km_amount'
  | 'trip_extra_min_amount'
  | 'trip_extracharge_amount'
  | 'surge_flat'
  | 'tolls_amount'
  | 'discount'
> & { other_charges?: readonly RentalCharge[] }

/** The fare of a finished rental, as the server has calculated it. */
export type RentalFare = FareParts &
  Amounts<
    | 'base_fare'
    | 'trip_fare'
    | 'tax'
    | 'trip_wait_time_amount'
    | 'promocode_discount'
    | 'surge_multiplier'
    | 'trip_commision_amount'
  >

/** A past rental. `trip_duration` is in minutes, `trip_distance` in the company's unit. */
export type RentalHistoryDetail = {
  trip: RentalDetails & { image?: string }
  fare_details?: FareParts &
    Amounts<'trip_duration' | 'trip_distance' | 'gross_trip_fare' | 'company_commission' | 'tax_amount'>
  vehicle_type?: { vehicle_type_title?: string }
}
