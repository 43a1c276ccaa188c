import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { UserRecord } from './driver'
import type { JobRecord, PassengerInfo, RequestedPlace } from './job'

/** A taxi trip as the server sends it and the taxi's screens pass it on. It holds more than is named here. */
export type TripRecord = JobRecord & {
  /** The id under another name, in some replies. */
  trip_id?: Id
  /** What people call the trip. */
  trip_number?: Id
  trip_type?: number
  /** None of a passenger without an account. */
  user?: UserRecord & { is_verified?: Numeric | boolean }
  /** JSON text from the server until a screen has read it; a text that cannot be read stays. */
  additional_passenger_info?: PassengerInfo | string | null
  is_schedule?: number | string
  is_scheduled?: number
  /** A date-time text, or milliseconds. */
  trip_request_time?: string | number
  pickup_location?: string
  /** Empty where no destination was given. */
  dropoff_location?: string | null
  pickup_zone_id?: Id | null
  dropoff_zone_id?: Id | null
  way_points?: readonly { address?: string; latitude: Degrees; longitude: Degrees }[] | null
  vehicle_type_id?: Id
  /** The type's name. */
  vehicle_type?: string
  /** How the fare comes about. */
  price_type?: Numeric
  /** 1 of a street pickup: the phone itself measures time and distance. */
  is_manual?: Numeric | boolean
  trip_notes?: string | null
  wallet_id?: Id | null
  est_trip_amount?: Numeric
}

/** A taxi trip as the live channel offers it. Whoever sends it may have left out anything. */
export type TaxiRequest = {
  driver_id?: Id
  user_id?: Id | null
  /** Seconds that the driver has to answer. */
  request_time_out?: Numeric
  trip?: {
    trip_id?: Id
    trip_number?: Id
    status?: Numeric
    is_schedule?: number | string
    vehicle_type_id?: Id
    no_of_passenger?: Numeric
    trip_luggage?: Numeric
    notes?: string | null
    payment_mode?: Numeric
    wallet_id?: Id | null
    estimated_fare?: Numeric
    locations?: {
      pickup_location?: RequestedPlace
      dropoff_location?: RequestedPlace
      way_points?: readonly RequestedPlace[] | null
    }
  }
}
