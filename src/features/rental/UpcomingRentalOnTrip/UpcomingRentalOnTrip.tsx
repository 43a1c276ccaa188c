import type { StackScreenProps } from '@react-navigation/stack'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import type { RentalRecord } from '#/app/core/records/rental'
import { UpcomingRide } from '#/features/jobs/Ride/UpcomingRide'
import type { UpcomingService } from '#/features/jobs/Upcoming/createUpcoming'
import { rentalService } from '../rentalService'

const scheduled: UpcomingService<RentalRecord> = {
  service: rentalService,
  route: 'UpcomingRentalOnTrip',
  cancelEvents: { user: 'RTonUserCancel', admin: 'RTonAdminCancel' },
  bookedFor: ({ request_time }) => Number(request_time) * 1000,
  schedule: 'rental_schedule_config',
}

const words = { pick: 'Lets Pick up', in: 'in', mins: 'mins' }

/** A scheduled rental before its start. */
export const UpcomingRentalOnTrip = ({ route }: StackScreenProps<RouteParams, 'UpcomingRentalOnTrip'>) => (
  <UpcomingRide scheduled={scheduled} params={route.params} words={words} />
)
