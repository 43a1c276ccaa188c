/*
 * Describes the scheduled taxi trip to the shared `UpcomingRide`: its service, its route, the
 * events that cancel it and how to find its start. The component only adds the route's params and
 * allows swiping.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { TripRecord } from '#/core/records/taxi'
import { taxiService } from '#/features/taxi/OnTrip/taxiService'
import { UpcomingRide } from '#/jobs/Ride/UpcomingRide'
import type { UpcomingService } from '#/jobs/Upcoming/createUpcoming'
import { timeOf } from '#/rules/dates'

/**
 * Built once outside the component, so each render passes the same object.
 */
const scheduled: UpcomingService<TripRecord> = {
  service: taxiService,
  route: 'UpcomingNormalOnTrip',
  cancelledBy: { user: 'onUserCancel', admin: 'onAdminCancel' },
  // Turns the record's request time into the time until which the start has to wait.
  bookedFor: ({ trip_request_time }) => timeOf(trip_request_time),
}

/** A scheduled taxi trip before its start. */
export const UpcomingNormalOnTrip = ({ route }: StackScreenProps<RouteParams, 'UpcomingNormalOnTrip'>) => (
  <UpcomingRide canBeSwiped scheduled={scheduled} params={route.params} />
)
