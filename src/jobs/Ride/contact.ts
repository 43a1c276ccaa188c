import { phoneNumberOf } from '#/actions/calls'
import { readJson } from '#/base/readJson'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PassengerInfo } from '#/core/records/job'
import type { TripRecord } from '#/core/records/taxi'
import { Slack } from '#/net/reports/Slack'

/** The passenger for whom the rider has booked the ride. An empty record if he travels himself. */
export function passengerOf({ additional_passenger_info: passenger }: TripRecord): PassengerInfo {
  return passenger && typeof passenger === 'object' ? passenger : {}
}

/** The phone number of the person whom the driver picks up. */
export function contactNumber(trip: TripRecord): string {
  return phoneNumberOf(passengerOf(trip)) || phoneNumberOf(trip.user)
}

export function onChatClicked({ id, user_id }: TripRecord): void {
  NavigationService.push('Chat', { tripId: id, userId: user_id })
}

/** Turns the passenger's details, which the server sends as JSON text, into a record. */
export function readPassenger<Trip extends TripRecord>(trip: Trip): Trip {
  const { additional_passenger_info: text } = trip
  if (!text || typeof text !== 'string') return trip
  try {
    return { ...trip, additional_passenger_info: readJson<PassengerInfo>(text) }
  } catch {
    Slack.post({
      event: 'Data Parse Error',
      message: 'Error while parsing additional_passenger_info',
      data: text,
    })
    return trip
  }
}
