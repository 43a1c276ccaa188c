import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type {
  DeliveryFare,
  DeliveryRecord,
  DeliveryRequest,
  OfferedDelivery,
  PastDelivery,
  PastDeliveryFare,
} from './delivery'

/** A cargo job as the server sends it. */
export type CargoRecord = DeliveryRecord & {
  cargo_number?: Id
  /** The time for which it is booked: a date-time text, or milliseconds. */
  request_time?: string | number
  /** "Y" or 1 if the job is booked for later. */
  is_schedule?: Numeric
}

export type CargoRequestBody = DeliveryRequest & {
  cargo?: OfferedDelivery & { cargo_id?: Id; cargo_number?: Id }
}

export type CargoFare = DeliveryFare<'cargo'> & { cargo_amount?: Numeric; helper_charge?: Numeric }

export type CargoHistoryRecord = PastDelivery & {
  cargo_request_id?: Id
  cargo_number?: Id
  cargo_status?: Numeric
  time_info?: { cargo_time?: Numeric }
  distance_info?: { cargo_distance?: Numeric }
  cargo_vehicle_type?: { vehicle_type_name?: string }
  cargo_basic_info?: { pickup_image?: string; dropoff_image?: string }
  fare_info?: PastDeliveryFare & { final_cargo_fare?: Numeric; cargo_extracharge_amount?: Numeric }
}
