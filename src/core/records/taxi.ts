import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'
import type { JobRecord, PassengerInfo, RequestedPlace } from './job'

/** A taxi trip as the server sends it and the taxi's screens pass it on. It holds more than is named here. */
export type TripRecord = JobRecord & {
  /** The id under another name, in some replies. */
  trip_id?: Id
  /** What people call the trip. */
  trip_number?: Id
  trip_type?: Numeric
  /** None of a passenger without an account. */
  user?: UserRecord & { is_verified?: Numeric | boolean }
  /** JSON text from the server until a screen has read it; a text that cannot be read stays. */
  additional_passenger_info?: PassengerInfo | string
  is_schedule?: Numeric
  is_scheduled?: Numeric
  /** A date-time text, or milliseconds. */
  trip_request_time?: string | number
  pickup_location?: string
  /** Empty where no destination was given. */
  dropoff_location?: string
  pickup_zone_id?: Id
  dropoff_zone_id?: Id
  way_points?: readonly { address?: string; latitude: Degrees; longitude: Degrees }[]
  vehicle_type_id?: Id
  /** The type's name. */
  vehicle_type?: string
  /** How the fare comes about. */
  price_type?: Numeric
  /** 1 of a street pickup: the phone itself measures time and distance. */
  is_manual?: Numeric | boolean
  trip_notes?: string
  wallet_id?: Id
  est_trip_amount?: Numeric
}

/** A taxi trip as the live channel offers it. Whoever sends it may have left out anything. */
export type TaxiRequest = {
  driver_id?: Id
  user_id?: Id
  /** Seconds that the driver has to answer. */
  request_time_out?: Numeric
  /** Of a reminder: "Y" when the driver has to say once more that he comes. */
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

/** A past taxi trip, as the history and the trip view give it. */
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
