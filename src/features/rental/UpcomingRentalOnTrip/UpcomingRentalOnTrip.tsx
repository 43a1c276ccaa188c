/*
 * Shows a scheduled rental before its start by giving the shared `UpcomingRide` what is particular
 * to rentals: the service, the route, the names of the two cancel events, the booked time and the
 * wording.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { RentalRecord } from '#/core/records/rental'
import { rentalService } from '#/features/rental/rentalService'
import { UpcomingRide } from '#/jobs/Ride/UpcomingRide'
import type { UpcomingService } from '#/jobs/Upcoming/createUpcoming'
import { timeOf } from '#/rules/dates'

const scheduled: UpcomingService<RentalRecord> = {
  service: rentalService,
  route: 'UpcomingRentalOnTrip',
  cancelledBy: { user: 'RTonUserCancel', admin: 'RTonAdminCancel' },
  // The booked time of a rental is taken from `request_time`.
  bookedFor: ({ request_time }) => timeOf(request_time),
}

const words = { pick: 'Lets Pick up', in: 'in', mins: 'mins' }

/** A scheduled rental before its start. */
export const UpcomingRentalOnTrip = ({ route }: StackScreenProps<RouteParams, 'UpcomingRentalOnTrip'>) => (
  <UpcomingRide scheduled={scheduled} params={route.params} words={words} />
)
