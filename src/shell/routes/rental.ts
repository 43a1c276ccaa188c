/*
 * Maps the rental routes to screens that load on demand. The request, the trip and the rating
 * follow one another during a job, so they are urgent for drivers of this service and cannot be
 * swiped away.
 */
import { TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { RentalParams } from '#/core/navigation/params/rental'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes, request } from './Route'

/**
 * `onDemand` compares this list with the driver's services. With rental among them three scripts
 * load ahead; home, trip details and the upcoming trip wait for their first opening.
 */
const urgent = { urgentFor: [TRIP_TYPE_RENTAL] }

export const rentalRoutes: Routes<RentalParams> = {
  RentalHomeUI: {
    screen: onDemand(async () => (await import('#/features/rental/RentalHome/RentalHomeUI')).RentalHomeUI),
  },
  RentalTripDetail: {
    screen: onDemand(
      async () => (await import('#/features/rental/RentalTripDetail/RentalTripDetail')).RentalTripDetail,
    ),
  },
  RentalNewRequest: {
    screen: onDemand(
      async () => (await import('#/features/rental/RentalNewRequest/RentalNewRequest')).RentalNewRequest,
      urgent,
    ),
    ...request,
  },
  RentalOnTrip: {
    screen: onDemand(
      async () => (await import('#/features/rental/RentalOnTrip/RentalOnTrip')).RentalOnTrip,
      urgent,
    ),
    ...noGesture,
  },
  RentalRatings: {
    screen: onDemand(
      async () => (await import('#/features/rental/RentalRatings/RentalRatings')).RentalRatings,
      urgent,
    ),
    ...noGesture,
  },
  UpcomingRentalOnTrip: {
    screen: onDemand(
      async () =>
        (await import('#/features/rental/UpcomingRentalOnTrip/UpcomingRentalOnTrip')).UpcomingRentalOnTrip,
    ),
    ...noGesture,
  },
}
