/*
 * Maps taxi screen names to their routes. Each screen's module is imported inside a function
 * handed to onDemand, so the import starts when that function is called, not when this table is
 * read. Ratings alone also passes the normal trip type in urgentFor.
 */
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TaxiRecordsParams } from '#/core/navigation/params/taxiRecords'
import { onDemand } from '#/shell/onDemand'
import { inMenu, noGesture, notification, type Routes, slide } from './Route'

/**
 * inMenu goes to onDemand as an argument, while slide, noGesture and notification are spread into
 * the route itself. For UpcomingNormalOnTrip, notification comes last, so it wins over noGesture
 * on a shared key.
 */
export const taxiRecordsRoutes: Routes<TaxiRecordsParams> = {
  Ratings: {
    screen: onDemand(async () => (await import('#/features/taxi/Ratings/Ratings')).Ratings, {
      urgentFor: [TRIP_TYPE_NORMAL],
    }),
    ...slide,
  },
  TripDetail: {
    screen: onDemand(async () => (await import('#/features/taxi/TripDetail/TripDetail')).TripDetail),
  },
  ScheduleMain: {
    screen: onDemand(async () => (await import('#/features/taxi/ScheduleMain/ScheduleMain')).ScheduleMain),
  },
  DriverRatings: {
    screen: onDemand(
      async () => (await import('#/features/taxi/DriverRatings/DriverRatings')).DriverRatings,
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
