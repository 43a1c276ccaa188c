import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'
import type { JobRecord, PassengerInfo, RequestedPlace } from './job'

/**
 * A taxi trip as the server sends it and as the taxi's screens use it. The server sends more fields than are named here.
 */
export type TripRecord = JobRecord & {
  /** Some replies have the id under this name. */
  trip_id?: Id
  /** The number by which drivers and riders know the trip. */
  trip_number?: Id
  trip_type?: Numeric
  /** Missing if the passenger has no account. */
  user?: UserRecord & { is_verified?: Numeric | boolean }
  /**
   * The server sends it as JSON text. The screen that reads it replaces the text by the record, unless it cannot be read.
   */
  additional_passenger_info?: PassengerInfo | string
  is_schedule?: Numeric
  is_scheduled?: Numeric
  /** A date-time text, or milliseconds. */
  trip_request_time?: string | number
  pickup_location?: string
  /** Empty if the rider has given no destination. */
  dropoff_location?: string
  pickup_zone_id?: Id
  dropoff_zone_id?: Id
  way_points?: readonly { address?: string; latitude: Degrees; longitude: Degrees }[]
  vehicle_type_id?: Id
  /** The name of the vehicle type. */
  vehicle_type?: string
  /** One of the codes `PRICE_CALCULATION_TYPE_…`. */
  price_type?: Numeric
  /** 1 for a street pickup, whose time and distance the phone itself measures. */
  is_manual?: Numeric | boolean
  trip_notes?: string
  wallet_id?: Id
  est_trip_amount?: Numeric
}

/** A taxi trip as the live link offers it. Any field may be missing. */
export type TaxiRequest = {
  driver_id?: Id
  user_id?: Id
  /** Seconds that the driver has to answer. */
  request_time_out?: Numeric
  /** Only in reminders: "Y" if the driver must confirm again that he will come. */
  confirmation?: unknown
  trip?: {
    trip_id?: Id
    trip_number?: Id
    status?: Numeric
    is_schedule?: Numeric | boolean
    vehicle_type_id?: Id
    no_of_passenger?: Numeric
    trip_luggage?: Numeric
    notes?: string
    payment_mode?: Numeric
    wallet_id?: Id
    estimated_fare?: Numeric
    locations?: {
      pickup_location?: RequestedPlace
      dropoff_location?: RequestedPlace
      way_points?: readonly RequestedPlace[]
    }
  }
}

/** A past taxi trip, as in the history and in its details. */
export type TripHistoryRecord = {
  trip_request_id: Id
  passenger_id?: Id
  /** A date-time text, or milliseconds. */
  request_time?: string | number
  trip_basic_info?: { trip_status?: Numeric; trip_number?: Id; trip_image?: string }
  /** Minutes. */
  time_info?: { trip_time?: Numeric }
  /** In the company's unit. */
  distance_info?: { trip_distance?: Numeric }
  location_info?: Pick<TripRecord, 'pickup_location' | 'way_points' | 'dropoff_location'>
  trip_vehicle_type?: { vehicle_type_name?: string }
  payment_info?: { payment_mode?: Numeric; wallet_id?: Id }
  fare_info?: {
    [Amount in
      | 'final_trip_fare'
      | 'gross_trip_fare'
      | 'price_type'
      | 'minimum_fare'
      | 'base_fare'
      | 'distance_fare'
      | 'time_fare'
      | 'waiting_time_fare'
      | 'trip_extracharge_amount'
      | 'surge_multiplier'
      | 'surge_fare'
      | 'company_commission'
      | 'tax'
      | 'tolls_fare'
      | 'discount'
      | 'promocode_discount'
      | 'additional_discount']?: Numeric
  } & { other_charges?: readonly Charge[] }
}
