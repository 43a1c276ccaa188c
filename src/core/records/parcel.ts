import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type {
  DeliveryCharge,
  DeliveryFare,
  DeliveryRecord,
  DeliveryRequest,
  OfferedDelivery,
  PackageDetails,
  PastDelivery,
  PastDeliveryFare,
} from './delivery'

/** A parcel job as the server sends it. */
export type ParcelRecord = DeliveryRecord & {
  parcel_number?: Id
  notes?: string
  /** 1 if the job is booked for later. */
  is_scheduled?: Numeric
  /** The time of the pickup: a date-time text, or milliseconds. */
  request_time?: string | number
  parcel_fare_json?: { box_price?: Numeric }
  /** The server does not know these two. The phone sets both once the parcel has been returned or replaced. */
  parcel_returned?: boolean
  parcel_replaced?: boolean
}

export type ParcelRequestBody = DeliveryRequest & {
  parcel?: OfferedDelivery & {
    parcel_id?: Id
    parcel_number?: Id
    notes?: string
    box_price?: Numeric
    payment_mode?: Numeric
    wallet_id?: Id
  }
}

/** `confirmation` is "Y" if the driver must confirm again that he will come. */
export type ParcelReminderBody = ParcelRequestBody & { confirmation?: unknown }

export type ParcelFare = DeliveryFare<'parcel'> & { other_charges?: readonly DeliveryCharge[] }

export type ParcelHistoryRecord = PastDelivery & {
  parcel_request_id?: Id
  parcel_number?: Id
  parcel_status?: Numeric
  time_info?: { parcel_time?: Numeric }
  distance_info?: { parcel_distance?: Numeric }
  parcel_vehicle_type?: { vehicle_type_name?: string }
  package_info?: PackageDetails
  parcel_basic_info?: {
    [Field in `${'pickup' | 'dropoff'}_${'image' | 'signature' | 'notes'}`]?: string
  }
  fare_info?: PastDeliveryFare & {
    final_parcel_fare?: Numeric
    waiting_time_fare?: Numeric
    parcel_extracharge_amount?: Numeric
    other_charges?: readonly DeliveryCharge[]
  }
}
