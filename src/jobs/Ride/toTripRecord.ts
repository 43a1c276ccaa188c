/*
 * Flattens the nested trip of a request into one record, with the ids, the service and the
 * vehicle's name beside it.
 */
import { STATUS_PROCESSING } from '#/config/codes/Constants'
import type { TaxiRequest, TripRecord } from '#/core/records/taxi'

/** Turns the trip of a request into the record that the screens pass on. */
export function toTripRecord(
  { trip, driver_id, user_id }: TaxiRequest,
  trip_type: number,
  vehicle_type: string,
) {
  // Without a trip or its locations the places stay undefined, the id becomes '' and the status
  // STATUS_PROCESSING. A null coordinate becomes undefined as well.
  const { pickup_location: pickup, dropoff_location: dropoff } = trip?.locations ?? {}
  return {
    trip_status: Number(trip?.status ?? STATUS_PROCESSING),
    pickup_latitude: pickup?.latitude ?? undefined,
    pickup_longitude: pickup?.longitude ?? undefined,
    dropoff_latitude: dropoff?.latitude ?? undefined,
    dropoff_longitude: dropoff?.longitude ?? undefined,
    pickup_location: pickup?.address ?? undefined,
    dropoff_location: dropoff?.address,
    id: trip?.trip_id ?? '',
    driver_id,
    user_id,
    trip_type,
    vehicle_type,
  } satisfies TripRecord
}
