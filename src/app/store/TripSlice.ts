import type { Numeric, TripPricing } from '#/config/TripPricing'
import type { Coordinates, Id, UserRecord } from './SessionRecord'

/** The job in hand in short; an empty record when there is none. */
export type CurrentTrip = {
  id?: Id
  /** A trip status, for food an order status. */
  status?: number
  type?: number
}

type Degrees = number | string

/** The job in hand as the server sends it, with the statuses that the device moves on. */
export type JobRecord = {
  id?: Id
  trip_status?: number
  parcel_status?: number
  cargo_status?: number
  delivery_status?: number
  vendor_status?: number

  driver_id?: Id
  /** The rider or customer; which of the three is set depends on the service. */
  user_id?: Id | null
  requested_by?: Id
  customer_id?: Id
  user?: UserRecord

  /** Of a taxi trip whose fare is worked out while it runs. */
  pricing?: TripPricing
  payment_mode?: Numeric
  no_of_passenger?: Numeric
  trip_luggage?: Numeric

  /** Of taxi and rental trips. */
  pickup_latitude?: Degrees
  pickup_longitude?: Degrees
  dropoff_latitude?: Degrees
  dropoff_longitude?: Degrees
  /** Of parcels and cargo. */
  location_info?: { pickup_location_latitude?: Degrees; pickup_location_longitude?: Degrees }
  /** Of food orders, as the next. */
  vendor?: { latitude?: Degrees; longitude?: Degrees }
  delivery_location_details?: { delivery_latitude?: Degrees; delivery_longitude?: Degrees }
}

/** Who travels, when the rider booked for somebody else. */
export type PassengerInfo = Pick<UserRecord, 'first_name' | 'last_name' | 'dial_code' | 'phone_number'>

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

/** An incoming request that no screen has taken yet. */
export type NewTripRequest = CurrentTrip & { body?: unknown }

/** The road driven for one job. Distances are in the company's unit. */
export type TripPathRecord = {
  trip_id: Id
  path: (Coordinates & { time: number; accuracy?: number; distanceFromLastLocation?: number })[]
  distance: number
  pickUpDistance: number
  /** Milliseconds. */
  duration: number
}

/** A waiting period in Unix seconds, without an end while it runs. */
export type WaitingTimerEntry = { trip_status: number; start: number; end?: number }

/** The job in hand, the next one and the pending request. */
export type TripSlice = {
  trip?: JobRecord
  currentTrip: CurrentTrip
  /** Near the pickup or beyond; follows `currentTrip`. */
  isArriving?: boolean
  /** A taxi trip accepted while another runs. */
  nextTrip: CurrentTrip
  newTripRequest?: NewTripRequest
  /** Milliseconds since the epoch at which the last request arrived. */
  newTripTimestamp: number
  tripPath: TripPathRecord[]
  waitingTimers?: WaitingTimerEntry[]
  /** Unix seconds at which the driver arrived at the pickup of a parcel or rental job. */
  arrivedTimeStamp?: number
  /** Milliseconds since the epoch at which the phone began to measure the running trip. */
  startTimeStamp?: number
  vehicleTypeChangedTripId?: Id
  luggageChangedTripId?: Id
  isArrivingAtDelivery?: boolean
}
