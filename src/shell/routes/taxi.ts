/*
 * Maps the taxi routes to screens that load on demand. The request, the reminder, the trip and the
 * rating are urgent for drivers of normal rides, the driver's own ratings load with the side menu,
 * and the rest wait for their first opening.
 */
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { TaxiParams } from '#/core/navigation/params/taxi'
import { onDemand } from '#/shell/onDemand'
import { inMenu, noGesture, notification, type Routes, request, slide } from './Route'

const urgent = { urgentFor: [TRIP_TYPE_NORMAL] }

/**
 * Spreads combine as long as they set different options: `Ratings` slides in and still refuses the
 * swipe. `UpcomingNormalOnTrip` takes its first params from the tapped notification, unless it is
 * opened with others.
 */
export const taxiRoutes: Routes<TaxiParams> = {
  NewRequestScreen: {
    screen: onDemand(
      async () => (await import('#/features/taxi/NewRequestScreen/NewRequestScreen')).NewRequestScreen,
      urgent,
    ),
    ...request,
  },
  OnTrip: {
    screen: onDemand(async () => (await import('#/features/taxi/OnTrip/OnTrip')).OnTrip, urgent),
  },
  ScheduleReminder: {
    screen: onDemand(
      async () => (await import('#/features/taxi/ScheduleReminder/ScheduleReminder')).ScheduleReminder,
      urgent,
    ),
    ...request,
  },
  Ratings: {
    screen: onDemand(async () => (await import('#/features/taxi/Ratings/Ratings')).Ratings, urgent),
    ...noGesture,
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
