import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { TaxiRequest, TripHistoryRecord, TripRecord } from '#/core/records/taxi'

export type TaxiParams = {
  /** A running taxi trip. Without params it shows the one that the driver is working on. */
  OnTrip:
    | {
        trip: TripRecord & { id: Id }
        /** The destination that the driver chose at a street pickup. */
        destination?: { address: string; region: Coordinates }
      }
    | undefined
  /** A request for a taxi trip, which the driver can accept or reject. */
  NewRequestScreen: { body: TaxiRequest }
  /** The reminder of a scheduled trip whose time has come. */
  ScheduleReminder: { body: TaxiRequest }
  /** A finished taxi trip. */
  Ratings: { trip: TripRecord }
  /** A past trip with its receipt. */
  TripDetail: { model: { tripHistoryModel: TripHistoryRecord } }
  /** The trips open to all drivers (page 0), and those that the driver has accepted for later (page 1). */
  ScheduleMain: { page?: number; trip?: { id?: Id } } | undefined
  /** A scheduled trip that has not started yet. Without params it shows the one that the driver is working on. */
  UpcomingNormalOnTrip: { trip?: { id?: Id } } | undefined
  /** The customers' ratings of the driver. */
  DriverRatings: undefined
}
