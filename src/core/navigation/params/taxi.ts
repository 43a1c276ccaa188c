import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { TaxiRequest, TripHistoryRecord, TripRecord } from '#/core/records/taxi'

export type TaxiParams = {
  /** A taxi trip until its end; without params the one that the phone keeps. */
  OnTrip:
    | {
        trip: TripRecord & { id: Id }
        /** Chosen by the driver at a street pickup. */
        destination?: { address: string; region: Coordinates }
      }
    | undefined
  /** A taxi trip that waits for the driver's answer. */
  NewRequestScreen: { body: TaxiRequest }
  /** A scheduled trip whose time has come. */
  ScheduleReminder: { body: TaxiRequest }
  /** A finished taxi trip. */
  Ratings: { trip: TripRecord }
  /** A past trip with its receipt. */
  TripDetail: { model: { tripHistoryModel: TripHistoryRecord } }
  /** The open trips (page 0) and those that the driver has taken for later (page 1). */
  ScheduleMain: { page?: number; trip?: { id?: Id } } | undefined
  /** A scheduled trip before its start; without params the one that the phone keeps. */
  UpcomingNormalOnTrip: { trip?: { id?: Id } } | undefined
  /** What the customers think of the driver. */
  DriverRatings: undefined
}
