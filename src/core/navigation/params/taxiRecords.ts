import type { Id } from '#/base/ids'
import type { TripHistoryRecord, TripRecord } from '#/core/records/taxi'

export type TaxiRecordsParams = {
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
