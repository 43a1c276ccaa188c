import type { Id } from '#/app/store/SessionRecord'
import { publishToPeer } from './publishToPeer'

/** Sends an event with a record, or with a text that the other application reads by itself. */
export function sendMessageOverMqtt(eventName: string, tripId: Id, to_id: Id, body: object | string): void {
  publishToPeer(eventName, tripId, to_id, { body, to_id })
}
