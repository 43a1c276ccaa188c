/*
 * Shows a ride that was booked for later, up to its start. `useUpcoming` supplies the job, with
 * `findRider` plugged in to add the rider, and the result goes as a `trip` into the shared view
 * together with the ride's own summary, row and details. Manual rides differ throughout: no rider,
 * no addresses, no navigation.
 */
import { shallowEqual, useSelector } from 'react-redux'
import { phoneNumberOf } from '#/actions/calls'
import type { Id } from '#/base/ids'
import { STATUS_ARRIVED } from '#/config/codes/Constants'
import type { TripRecord } from '#/core/records/taxi'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
import { secondsUntil } from '#/jobs/Upcoming/countdown'
import type { UpcomingService } from '#/jobs/Upcoming/createUpcoming'
import { type StartWords, UpcomingView } from '#/jobs/Upcoming/UpcomingView'
import { useUpcoming } from '#/jobs/Upcoming/useUpcoming'
import { isRunningJob } from '#/live/inHand/heldJobs'
import { meterOf } from '#/live/inHand/roads'
import { tripApi } from '#/net/clients/tripApi'
import { RiderRow } from './RiderRow'
import { TripDetails } from './TripDetails'
import { TripSummary } from './TripSummary'

type Props = {
  /**
   * `complete` is left out because this component always sets its own.
   */
  scheduled: Omit<UpcomingService<TripRecord>, 'complete'>
  params: { trip?: { id?: Id } } | undefined
  canBeSwiped?: boolean
  words?: StartWords
}

/** Asks for the rider. If he cannot be read, the driver can start all the same. */
function findRider({ user_id }: TripRecord, onDone: (found: TripRecord) => void): void {
  // `onDone` has to be called on each path, also without a `user_id`, since it is the only sign
  // that the search is over.
  if (user_id)
    tripApi.getTripUser(
      user_id,
      ({ user }) => onDone({ user }),
      () => onDone({}),
    )
  else onDone({})
}

/** A ride booked for later, before its start. */
export function UpcomingRide({ scheduled, params, ...start }: Props) {
  const upcoming = useUpcoming({ ...scheduled, complete: findRider }, params)
  const { type } = scheduled.service
  const isManual = Number(upcoming.job?.is_manual) === 1
  // For a manual ride the explicit undefined overwrites a user that the job carries, so the
  // rider's row says `Strings.Guest` and chat is not offered. Before there is a job, the spread
  // gives an empty trip, and the reads below do not throw.
  const trip: TripRecord = { ...upcoming.job, ...(isManual && { user: undefined }) }
  const addressOf = (address: string | undefined) => (isManual ? 'Not set' : address)
  // A manual trip has no road to follow. The phone measures it only once it is the job in hand.
  const { distance, time } =
    useSelector(
      () => (isManual && isRunningJob(type, trip.id) ? meterOf({ type, id: trip.id }) : undefined),
      shallowEqual,
    ) ?? upcoming
  // `messageNumber` is set to the rider's own number; by default the details would prefer that of
  // a passenger for whom he has booked.
  return (
    <UpcomingView
      {...start}
      upcoming={upcoming}
      pickup={{
        latitude: trip.pickup_latitude,
        longitude: trip.pickup_longitude,
        address: addressOf(trip.pickup_location),
      }}
      dropoff={{
        latitude: trip.dropoff_latitude,
        longitude: trip.dropoff_longitude,
        address: addressOf(trip.dropoff_location),
      }}
      isNavigable={!isManual}
      summary={<TripSummary trip={trip} distance={distance} time={time} />}
      counter={
        upcoming.status === STATUS_ARRIVED && (
          <WaitCounter readSeconds={() => secondsUntil(upcoming.startsAt)} />
        )
      }
      customer={<RiderRow trip={trip} loading={upcoming.loading} />}
      details={
        upcoming.job && (
          <TripDetails
            trip={trip}
            messageNumber={phoneNumberOf(trip.user)}
            onCancelTrip={upcoming.onCancelTrip}
          />
        )
      }
    />
  )
}
