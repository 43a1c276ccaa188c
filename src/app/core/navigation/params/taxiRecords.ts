/*
 * Joins `Ratings`, which cannot open without a trip, to routes with optional, loosely typed
 * params.
 */
import type { TripRecord } from '#/app/core/records/taxi'
import type { Coming } from './Coming'

export type TaxiRecordsParams = {
  /** A finished taxi trip. */
  Ratings: { trip: TripRecord }
} & Coming<'TripDetail' | 'ScheduleMain' | 'DriverRatings' | 'UpcomingNormalOnTrip'>
