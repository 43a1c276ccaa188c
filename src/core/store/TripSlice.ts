import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import type { ChatEntry } from './ChatEntry'

/** The job that the driver is working on, in short. An empty record if there is none. */
export type CurrentTrip = {
  id?: Id
  /** One of the codes `STATUS_…`, or for food `ORDER_STATUS_…`. */
  status?: number
  type?: number
}

/** A job that the driver has accepted and opens from its list. */
export type ListedJob = CurrentTrip & {
  /**
   * The earliest time at which the driver may start a booking, in milliseconds since 1970 by the server's clock. From
   * then on the booking counts as work in hand. A job without this time counts at once.
   */
  startsAt?: number
  /** The number by which the driver knows the job. */
  number?: Id
  /**
   * The time at which a booking was added to the list, by the same clock. If the booking starts later than that, the
   * driver must be reminded of it. Once he has been, this is later than any real time, so that it happens only once.
   */
  toldAt?: number
  /** The food order is ready at the vendor's. */
  isReady?: boolean
  /** The job was given to the driver while he was offline, and he has not been told yet. */
  isUntold?: boolean
}

/** A request or reminder, until the driver has answered it or it has expired. */
export type NewTripRequest = CurrentTrip & { type?: Service; body?: unknown; isReminder?: boolean }

export type KeptRequest = {
  request: NewTripRequest
  /** The time at which it came, in milliseconds since 1970. */
  arrival: number
  /** The driver has accepted it, but the server has not confirmed that yet. */
  isAccepted?: boolean
  /** If accepted, the job is only added to a list: the driver need not start at once. */
  isForLater?: boolean
}

/** The driver's answer to the reminder of a booking. */
export type BookingAnswer = CurrentTrip & {
  isComing: boolean
  /** The time after which the answer is no longer needed, in milliseconds since 1970 by the server's clock. */
  endsAt: number
}

/**
 * A part of a path for which there are no positions. It ends at the point whose time is `end`, and counts as a straight
 * line.
 */
export type PathGap = { end: number; leg: 'distance' | 'pickUpDistance' }

/** The path that the driver has driven for one job. Distances are in the company's unit. */
export type TripPathRecord = {
  trip_id: Id
  /** Missing if an older version has recorded the path. */
  type?: number
  path: (Coordinates & { time: number; accuracy?: number; distanceFromLastLocation?: number })[]
  distance: number
  pickUpDistance: number
  /** Milliseconds. */
  duration: number
  /** The gaps for which the real road must still be looked up. */
  gaps?: PathGap[]
  /**
   * From where the job has waited while the driver worked on another one: the time of its last point then, or 0 if it had
   * none.
   */
  waits?: number[]
  /**
   * Positions too far from the last point to be real, though each could be reached from the one before. They may turn out
   * to be right.
   */
  strays?: TripPathRecord['path']
  /** Positions so near to the last point that the driver may not have moved at all. */
  near?: TripPathRecord['path']
}

/** A waiting period in Unix seconds. It has no `end` as long as it runs. */
export type WaitingTimerEntry = { trip_status: number; start: number; end?: number }

export type EnteredToll = Coordinates & { driver_id: Id; amount: string }

/** The tolls of one amount: how many the server has booked, and whether another one was sent but got no answer. */
export type SentTolls = {
  booked: number
  isInDoubt?: boolean
  /** The toll in doubt, and when it was last on its way, in milliseconds since 1970. */
  toll?: EnteredToll
  time?: number
  /** What the driver has entered since. It is sent when the toll in doubt is settled. */
  waiting?: readonly EnteredToll[]
  /** The last one was booked when the driver did not wait for it any more, so he may enter it again. */
  isUnseen?: boolean
}

/** The phone's measurements at the moment in which the driver ended the job. */
export type MeasuredEnd = {
  /** Milliseconds since the epoch. */
  time: number
  place: Coordinates
  /** Absent as long as the address of the place is not known. */
  address?: string
  /** The stops to which the customer wanted to go, the destination last. */
  stops: Coordinates[]
  /** In the company's unit, like the next one. */
  distance: number
  pickUpDistance: number
  /** The seconds of waiting for which the customer pays. */
  waited: number
}

/** The phone's notes on a running job, besides its path. */
export type JobNotes = {
  /** The number by which the driver knows the job. It may differ from the id. */
  number?: Id
  waitingTimers?: WaitingTimerEntry[]
  /** The time at which the driver arrived at the pickup, in Unix seconds. */
  arrivedTimeStamp?: number
  /** The time at which the phone began to measure the job, in milliseconds since 1970. */
  startTimeStamp?: number
  /** The phone has told the server to end the job. If no reply has come, the server may have ended it all the same. */
  isEndAskedFor?: boolean
  /** The measurements with which the driver has ended the job, until the server has confirmed the end. */
  end?: MeasuredEnd
  /**
   * The last time at which the driver worked on the proof of a handover, in milliseconds since 1970. Missing once he has
   * confirmed it or gone back.
   */
  provingAt?: number
  /** The stops and the destination of a trip once the rider is aboard, as the server last sent them. */
  way?: readonly Coordinates[]
  /** The fare on the taximeter, as the driver has typed it. */
  meterFare?: string
  /** The cash that the customer has paid, including the tip. Null if he has paid it and the phone did not know it. */
  collectedCash?: number | null
  /** The part of that cash which was the tip. */
  collectedTip?: number
  /** What the driver and the customer have written to each other. After a restart the dates are texts. */
  chat?: readonly ChatEntry[]
  /** The tolls sent to the server, by their amounts. */
  sentTolls?: { readonly [amount: string]: SentTolls | undefined }
  /** The sum of the tolls that were in doubt when the end was sent. The amount to collect may lack them. */
  missingTolls?: number
}

/** The driver's rating of a customer: the stars and a text. */
export type Opinion = { rating: number; review: string }

/** The part of the store with the driver's jobs and the requests that he must answer. */
export type TripSlice = {
  trip?: JobRecord
  currentTrip: CurrentTrip
  /**
   * Whether the driver has come near the pickup or begun a booking, or is further. Before that, the screens of rides
   * and parcels do not let him take the next step. Set whenever `currentTrip` changes.
   */
  isArriving?: boolean
  /** The ride, rental or parcel that follows the running job. The driver has accepted it already. */
  nextTrip: CurrentTrip
  /** Those that come after it. Only the company gives a driver so many. */
  furtherTrips?: CurrentTrip[]
  /** Food orders, cargo, and bookings of all services. */
  listedJobs?: ListedJob[]
  /** The services whose lists the phone has read. The driver is told of jobs that are added to those lists later. */
  readLists?: readonly number[]
  newTripRequest?: NewTripRequest
  /** The time at which the last request arrived, in milliseconds since 1970. */
  newTripTimestamp: number
  /**
   * The requests beneath `newTripRequest`, the lowest first, and those that the driver has accepted without an answer
   * from the server.
   */
  coveredRequests?: KeptRequest[]
  /** The driver's answers to reminders that have not reached the server yet. */
  bookingAnswers?: BookingAnswer[]
  /** A finished job, until the driver has left its last screen. */
  jobEnd?: { type: Service; trip: JobRecord; opinion?: Opinion }
  tripPath: TripPathRecord[]
  /** The paths of finished jobs that the server has not received yet. */
  unsentRoads?: TripPathRecord[]
  /** Use the functions in `jobNotes.ts` to read and change these. They also make the keys. */
  jobNotes: { readonly [job: string]: JobNotes | undefined }
  /**
   * Milliseconds by which the phone's clock was ahead of the server's when these times were recorded. If the difference
   * has changed, the clock was set, and `jobClock.ts` moves the times along.
   */
  clockAhead?: number
  vehicleTypeChangedTripId?: Id
  luggageChangedTripId?: Id
  isArrivingAtDelivery?: boolean
}
