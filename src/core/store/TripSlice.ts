import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'

/** The job in hand in short; an empty record when there is none. */
export type CurrentTrip = {
  id?: Id
  /** A trip status, for food an order status. */
  status?: number
  type?: number
}

/** A job that the driver has accepted and goes to by its list. */
export type ListedJob = CurrentTrip & {
  /** Milliseconds since the epoch, by the server's clock, from which he has it in hand; at once when absent. */
  startsAt?: number
  /** By which the driver knows it. */
  number?: Id
  /** When a booking joined the list, by the same clock. It lies beyond any time once the driver was reminded. */
  toldAt?: number
  /** The order waits at the vendor's, packed. */
  isReady?: boolean
  /** It was given to the driver while he was offline, and he has yet to read of it. */
  isUntold?: boolean
}

/** An incoming request or reminder, until it is answered or has run out. */
export type NewTripRequest = CurrentTrip & { type?: Service; body?: unknown; isReminder?: boolean }

export type KeptRequest = {
  request: NewTripRequest
  /** Milliseconds since the epoch at which it came. */
  arrival: number
  /** The driver has accepted it, and the server has not said yet whether it has heard him. */
  isAccepted?: boolean
  /** Accepted, it joins a list and fills no hands. */
  isForLater?: boolean
}

/** What the driver has answered to the reminder of a booking. */
export type BookingAnswer = CurrentTrip & {
  isComing: boolean
  /** Milliseconds since the epoch, by the server's clock: from then on nobody waits for the answer. */
  endsAt: number
}

/** A piece of a path without positions, up to the point of the time `end`. It counts as a straight line. */
export type PathGap = { end: number; leg: 'distance' | 'pickUpDistance' }

/** The road driven for one job. Distances are in the company's unit. */
export type TripPathRecord = {
  trip_id: Id
  /** Absent in a road that an older version has recorded. */
  type?: number
  path: (Coordinates & { time: number; accuracy?: number; distanceFromLastLocation?: number })[]
  distance: number
  pickUpDistance: number
  /** Milliseconds. */
  duration: number
  /** Those whose road is still to be looked up. */
  gaps?: PathGap[]
  /** Positions that nobody could have driven to from the last point, but from one to the next. */
  strays?: TripPathRecord['path']
  /** Positions at which the driver may still have stood at the last point. */
  near?: TripPathRecord['path']
}

/** A waiting period in Unix seconds, without an end while it runs. */
export type WaitingTimerEntry = { trip_status: number; start: number; end?: number }

/** The tolls of one amount: how many the server has taken, and whether another was sent without an answer. */
export type SentTolls = { booked: number; isInDoubt?: boolean }

/** What the phone has measured of a job as the driver ended it. */
export type MeasuredEnd = {
  /** Milliseconds since the epoch. */
  time: number
  place: Coordinates
  /** Absent as long as nobody has named the place. */
  address?: string
  /** Where the customer was to be brought, the destination last. */
  stops: Coordinates[]
  /** In the company's unit, as the next. */
  distance: number
  pickUpDistance: number
  /** Seconds on the way for which the customer pays. */
  waited: number
}

/** What the phone notes of a job while it runs, beside its road. */
export type JobNotes = {
  /** By which the driver knows it; it need not be its id. */
  number?: Id
  waitingTimers?: WaitingTimerEntry[]
  /** Unix seconds at which the driver arrived at the pickup. */
  arrivedTimeStamp?: number
  /** Milliseconds since the epoch at which the phone began to measure the job. */
  startTimeStamp?: number
  /** The phone has asked for the job's end. The server may have ended it and the reply been lost. */
  isEndAskedFor?: boolean
  /** The end that the driver has confirmed and that the server has not answered yet. */
  end?: MeasuredEnd
  /** The stops of a trip with its rider aboard and its destination, as the server last had them. */
  way?: readonly Coordinates[]
  /** As the driver has typed it. */
  meterFare?: string
  /** What the customer has paid at the door, with his tip. */
  collectedCash?: number
  /** How much of that was the tip. */
  collectedTip?: number
  /** By their amount. */
  sentTolls?: { readonly [amount: string]: SentTolls | undefined }
}

/** The stars for a customer, and the words with them. */
export type Opinion = { rating: number; review: string }

/** The job in hand, the next one and the pending request. */
export type TripSlice = {
  trip?: JobRecord
  currentTrip: CurrentTrip
  /** Near the pickup or beyond; follows `currentTrip`. */
  isArriving?: boolean
  /** A taxi trip accepted while another runs. */
  nextTrip: CurrentTrip
  /** Orders, cargo, and bookings of all services. */
  listedJobs?: ListedJob[]
  /** The services whose lists the phone has read. What joins one of them from then on is news. */
  readLists?: readonly number[]
  newTripRequest?: NewTripRequest
  /** Milliseconds since the epoch at which the last request arrived. */
  newTripTimestamp: number
  /** The requests whose popups lie beneath that of `newTripRequest`, the lowest first, and those with an accept in doubt. */
  coveredRequests?: KeptRequest[]
  /** Those that the server has not heard yet. */
  bookingAnswers?: BookingAnswer[]
  /** A finished job whose end screen the driver has not left yet. */
  jobEnd?: { type: Service; trip: JobRecord; opinion?: Opinion }
  tripPath: TripPathRecord[]
  /** The roads of jobs that are done, as long as the server has not taken them. */
  unsentRoads?: TripPathRecord[]
  /** Read and written by `jobNotes.ts`, which names the jobs. */
  jobNotes: { readonly [job: string]: JobNotes | undefined }
  /** Milliseconds by which the phone's clock was ahead of the server's when these times were noted. */
  clockAhead?: number
  vehicleTypeChangedTripId?: Id
  luggageChangedTripId?: Id
  isArrivingAtDelivery?: boolean
}
