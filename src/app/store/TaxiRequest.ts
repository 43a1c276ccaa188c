import type { Numeric } from '#/config/TripPricing'
import type { Id } from './SessionRecord'

export type RequestedPlace = { latitude?: Numeric; longitude?: Numeric; address?: string | null }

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
