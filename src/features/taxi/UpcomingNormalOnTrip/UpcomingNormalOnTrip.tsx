import type { StackScreenProps } from '@react-navigation/stack'
import dayjs from 'dayjs'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { TripRecord } from '#/app/core/records/taxi'
import { UpcomingRide } from '#/features/jobs/Ride/UpcomingRide'
import type { UpcomingService } from '#/features/jobs/Upcoming/createUpcoming'
import { taxiService } from '../OnTrip/taxiService'

const scheduled: UpcomingService<TripRecord> = {
  service: taxiService,
  route: 'UpcomingNormalOnTrip',
  cancelEvents: { user: 'onUserCancel', admin: 'onAdminCancel' },
  bookedFor: ({ trip_request_time }) => dayjs(trip_request_time ?? null).valueOf(),
  schedule: 'schedule_config',
}

/** A scheduled taxi trip before its start. */
export const UpcomingNormalOnTrip = ({ route }: StackScreenProps<RouteParams, 'UpcomingNormalOnTrip'>) => (
  <UpcomingRide canBeSwiped scheduled={scheduled} params={route.params} />
)
