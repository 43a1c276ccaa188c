import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import type { JobRecord, RequestedPlace } from './job'

// What the records of parcels and cargo have in common. They hold more than is named here.

/** The sender or the recipient. */
export type DeliveryParty = {
  full_name?: string
  dial_code?: string
  phone_number?: string
  /** 1 when he is the one who pays the driver in a cash job. */
  collect_payment?: Numeric
}

export type PackageDetails = {
  /** The kind of package. A parcel's request calls it `title`. */
  package_type?: string
  title?: string
  image?: string
  is_box_measurement?: Numeric | boolean
  /** Centimetres, as the next two. */
  length?: Numeric
  height?: Numeric
  width?: Numeric
  weight?: Numeric
  /** 1 kilograms, any other pounds. */
  weight_unit?: Numeric
}

export type DeliveryRecord = JobRecord & {
  location_info?: {
    pickup_location_name?: string
    dropoff_location_name?: string
    dropoff_location_latitude?: Degrees
    dropoff_location_longitude?: Degrees
  }
  sender_info?: DeliveryParty
  recipient_info?: DeliveryParty
  package_details?: PackageDetails
  est_fare?: Numeric
  /** Minutes. */
  est_time?: Numeric
  price_type?: Numeric
  vehicle_type_id?: Id
}

/** A job as the live channel offers it. Whoever sends it may have left out anything. */
export type OfferedDelivery = {
  status?: Numeric
  is_schedule?: Numeric | boolean
  vehicle_type_id?: Id
  estimated_fare?: Numeric
  locations?: { pickup_location?: RequestedPlace; dropoff_location?: RequestedPlace }
}

/** What stands beside the offered job. */
export type DeliveryRequest = {
  driver_id?: Id
  user_id?: Id
  /** Seconds that the driver has to answer. */
  request_time_out?: Numeric
  package_details?: PackageDetails
}

type Amounts<Name extends string> = { [Field in Name]?: Numeric }

/** The fare of a finished job. Each service begins the names of its own parts with its `Word`. */
export type DeliveryFare<Word extends string> = Amounts<
  | 'base_fare'
  | 'minimum_fare'
  | 'distance_fare'
  | 'time_fare'
  | 'surge_fare'
  | 'discount'
  | 'promocode_discount'
  | 'price_type'
> &
  Amounts<`${Word}_${'final' | 'tax' | 'tolls' | 'wait_time' | 'extracharge' | 'commision'}_amount`>

/** `schedule_charges` is "Y" of the charge for booking ahead. */
export type DeliveryCharge = Charge & { schedule_charges?: string }

/** A row of the history, which is shaped otherwise than the running job. */
export type PastDelivery = {
  payment_mode?: Numeric
  payment_info?: { wallet_id?: Id }
  /** A date-time text, or milliseconds. */
  request_time?: string | number
  location_info?: { pickup_location?: string; dropoff_location?: string }
}

export type PastDeliveryFare = Amounts<
  | 'price_type'
  | 'minimum_fare'
  | 'base_fare'
  | 'distance_fare'
  | 'time_fare'
  | 'surge_flat'
  | 'tax'
  | 'tolls_fare'
  | 'discount'
  | 'company_commission'
>

/** A picture that can be uploaded. */
export type ProofFile = { base64: string; fileName: string }

/** What the driver has gathered to prove a handover. */
export type ProofDraft = {
  photo?: ProofFile
  /** A picture in Base64, which may hold white space. */
  signature?: string
  note?: string
}
