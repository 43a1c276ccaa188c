import type { TripRecord } from '#/app/core/records/taxi'
import { Slack } from '#/net/reports/Slack'

/** The record with the passenger whom the rider named, which the server sends as text. */
export function readPassenger(trip: TripRecord): TripRecord {
  const { additional_passenger_info: text } = trip
  if (!text || typeof text !== 'string') return trip
  try {
    return { ...trip, additional_passenger_info: JSON.parse(text) }
  } catch {
    Slack.post({
      event: 'Data Parse Error',
      message: 'Error while parsing additional_passenger_info',
      data: text,
    })
    return trip
  }
}
