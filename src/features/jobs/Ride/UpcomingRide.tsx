/*
 * Connects a scheduled ride to the shared view for upcoming jobs. The hook receives the caller's
 * service with the rider lookup added, and returns the job, its figures and its actions. From
 * these the component builds one trip object that feeds the summary, the rider row and the
 * details, with rider and addresses masked for manual trips.
 */
import type { TripRecord } from '#/app/core/records/taxi'
import type { Id } from '#/base/ids'
import { tripApi } from '#/net/clients/tripApi'
import type { UpcomingService } from '../Upcoming/createUpcoming'
import { type StartWords, UpcomingView } from '../Upcoming/UpcomingView'
import { useUpcoming } from '../Upcoming/useUpcoming'
import { RiderRow } from './RiderRow'
import { TripDetails } from './TripDetails'
import { TripSummary } from './TripSummary'

type Props = {
  /**
   * `complete` is left out because UpcomingRide supplies `findRider` for it.
   */
  scheduled: Omit<UpcomingService<TripRecord>, 'complete'>
  params: { trip?: { id?: Id } } | undefined
  canBeSwiped?: boolean
  words?: StartWords
}

/** A rider who cannot be read keeps nobody from starting. */
function findRider({ user_id }: TripRecord, onDone: (found: TripRecord) => void): void {
  // Success, failure and a missing user_id each end in `onDone`; the last two pass an empty
  // object, so the trip goes on without a rider.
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
  const isManual = Number(upcoming.job?.is_manual) === 1
  // The later spread wins, so a manual trip loses its rider even if one was found. Before the job
  // is there, this is an empty object.
  const trip: TripRecord = { ...upcoming.job, ...(isManual && { user: undefined }) }
  // Without a user the defaults keep the word "undefined" out of the joined message number.
  const { dial_code = '', phone_number = '' } = trip.user ?? {}
  const addressOf = (address: string | null | undefined) => (isManual ? 'Not set' : address)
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
      summary={<TripSummary trip={trip} distance={upcoming.distance} time={upcoming.time} />}
      customer={<RiderRow trip={trip} loading={upcoming.loading} />}
      details={
        upcoming.job && (
          <TripDetails
            trip={trip}
            messageNumber={dial_code + phone_number}
            onCancelTrip={upcoming.onCancelTrip}
          />
        )
      }
    />
  )
}
