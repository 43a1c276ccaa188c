import { STATUS_DRIVER_CANCCELED, STATUS_IN_PROGRESS, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import type { RentalDetails, RentalFare, RentalRecord } from '#/core/records/rental'
import { store } from '#/core/store/store'
import type { JobService } from '#/jobs/OnTrip/JobService'
import { readPassenger } from '#/jobs/Ride/contact'
import { rideService } from '#/jobs/Ride/rideService'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { isForLater } from '#/rules/isForLater'

/** The charges that a receipt lists, if the company has any. The cost of an online payment is never listed. */
export const listedCharges = ({ other_charges }: Pick<RentalFare, 'other_charges'>) =>
  store.getState().session.company_config?.trip_config.other_charges_enabled === 'Y'
    ? (other_charges ?? []).filter(charge => charge.transaction_charges !== 'Y')
    : []

/** A rental as its screens use it. The server's `vehicle_type` is left out: the name is looked up by the type's id. */
export function recordOf({
  status,
  locations,
  est_fare,
  notes,
  vehicle_type: _,
  ...details
}: RentalDetails): RentalRecord {
  const { pickup_location: pickup, dropoff_location: dropoff } = locations ?? {}
  return readPassenger({
    ...details,
    id: details.trip_id,
    trip_status: Number(status),
    pickup_latitude: pickup?.latitude || '0',
    pickup_longitude: pickup?.longitude || '0',
    pickup_location: pickup?.address || '',
    dropoff_latitude: dropoff?.latitude || '0',
    dropoff_longitude: dropoff?.longitude || '0',
    dropoff_location: dropoff?.address || '',
    est_trip_amount: est_fare,
    rental_notes: notes,
  })
}

export const rentalService: JobService<RentalRecord> = {
  ...rideService,
  type: TRIP_TYPE_RENTAL,
  route: 'RentalOnTrip',
  cancelEvents: { RTonUserCancel: 'user_cancelled_trip', RTonAdminCancel: 'admin_cancelled_trip' },

  isMeasured: trip => Number(trip.trip_status) === STATUS_IN_PROGRESS && !trip.dropoff_location,
  // Leaves room for the buttons that lie over the map.
  mapPadding: () => ({ top: 100, bottom: 60, left: 90, right: 90 }),

  load: (id, onTrip, onError) =>
    rentalTripApi.getTripDetails(
      id,
      reply => (reply?.trip ? onTrip(recordOf(reply.trip)) : onError()),
      onError,
    ),

  step: ({ job, status, fields }, ...answers) =>
    rentalTripApi.updateTripStatus(
      {
        ...fields,
        trip_status: status,
        ...(status === STATUS_DRIVER_CANCCELED && { is_schedule: Number(isForLater(job)) }),
      },
      ...answers,
    ),

  end: ({ id, fields, meterFare }, ...answers) =>
    rentalTripApi.completeTrip(
      { trip_id: id, ...fields, trip_path: '', ...(meterFare !== undefined && { trip_fare: meterFare }) },
      ...answers,
    ),
}
