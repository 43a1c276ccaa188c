import type { PassengerInfo } from '#/app/core/records/job'
import type { TripRecord } from '#/app/core/records/taxi'

/** Who travels in the rider's place; an empty record when he travels himself. */
export function passengerOf({ additional_passenger_info: passenger }: TripRecord): PassengerInfo {
  return passenger && typeof passenger === 'object' ? passenger : {}
}

/** The number on which the driver reaches whom he is to pick up. */
export function contactNumber(trip: TripRecord): string {
  const passenger = passengerOf(trip)
  const { dial_code = '', phone_number = '' } = passenger.phone_number ? passenger : (trip.user ?? {})
  return `${dial_code}${phone_number}`
}
