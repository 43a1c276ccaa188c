import type { Degrees } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import type { JobRecord, RequestedPlace } from './job'

// The fields that the records of parcels and cargo share. The server sends more than are named here.

/** The sender or the recipient. */
export type DeliveryParty = {
  full_name?: string
  dial_code?: string
  phone_number?: string
  /** 1 if this person pays the driver, when the job is paid in cash. */
  collect_payment?: Numeric
}

export type PackageDetails = {
  /** The kind of package. A parcel's request calls it `title`. */
  package_type?: string
  title?: string
  image?: string
  is_box_measurement?: Numeric | boolean
  /** Centimetres, like the next two. */
  length?: Numeric
  height?: Numeric
  width?: Numeric
  weight?: Numeric
  /** 1 means kilograms, any other value pounds. */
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

/** A job as the live link offers it. Any field may be missing. */
export type OfferedDelivery = {
  status?: Numeric
  is_schedule?: Numeric | boolean
  vehicle_type_id?: Id
  estimated_fare?: Numeric
  locations?: { pickup_location?: RequestedPlace; dropoff_location?: RequestedPlace }
}

/** The fields of a request besides the offered job. */
export type DeliveryRequest = {
  driver_id?: Id
  user_id?: Id
  /** Seconds that the driver has to answer. */
  request_time_out?: Numeric
  package_details?: PackageDetails
}

type Amounts<Name extends string> = { [Field in Name]?: Numeric }

/** The fare of a finished job. Some names begin with the service's own word, "parcel" or "cargo". */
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

/** `schedule_charges` is "Y" if this is the charge for booking ahead. */
export type DeliveryCharge = Charge & { schedule_charges?: string }

/** A job in the history. The server names its fields differently than those of a running job. */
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

/** The driver's proof that he has picked up or delivered something, as far as he has given it. */
export type ProofDraft = {
  photo?: ProofFile
  /** A picture in Base64, which may contain white space. */
  signature?: string
  note?: string
}
