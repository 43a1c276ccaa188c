/*
 * Supplies the rows for past and scheduled taxi trips and for ratings, each loaded through
 * `onDemand`. They share no state; each row stands alone.
 */
import type { TaxiRecordsParams } from '#/app/core/navigation/params/taxiRecords'
import { onDemand } from '#/app/shell/onDemand'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { inMenu, noGesture, notification, type Routes, slide } from './Route'

/**
 * UpcomingNormalOnTrip carries `notification`, the mark for a route that starts with the params
 * `firstRoute` returns as `notificationParams`. It also turns off the swipe, which the other rows
 * leave unset.
 */
export const taxiRecordsRoutes: Routes<TaxiRecordsParams> = {
  Ratings: {
    screen: onDemand(async () => (await import('#/features/taxi-records/Ratings/Ratings')).Ratings, {
      urgentFor: [TRIP_TYPE_NORMAL],
    }),
    ...slide,
  },
  TripDetail: {
    screen: onDemand(async () => (await import('#/features/taxi-records/TripDetail/TripDetail')).TripDetail),
  },
  ScheduleMain: {
    screen: onDemand(
      async () => (await import('#/features/taxi-records/ScheduleMain/ScheduleMain')).ScheduleMain,
    ),
  },
  DriverRatings: {
    screen: onDemand(
      async () => (await import('#/features/taxi-records/DriverRatings/DriverRatings')).DriverRatings,
      inMenu,
    ),
    ...slide,
  },
  UpcomingNormalOnTrip: {
    screen: onDemand(
      async () =>
        (await import('#/features/taxi/UpcomingNormalOnTrip/UpcomingNormalOnTrip')).UpcomingNormalOnTrip,
    ),
    ...noGesture,
    ...notification,
  },
}
