import type { Id } from '#/base/ids'
import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { type LiveChannelMessage, UserInboxTopic } from './LiveChannelMessage'
import { liveState } from './liveState'
import { screenName } from './screenName'

/**
 * Sends a record over the live link. Resolves with whether it was sent. If the link is down, the record is not kept,
 * because the next one is more recent anyway.
 */
export async function publishIfConnected(topic: string, record: object): Promise<boolean> {
  const { bridge } = liveState
  if (!bridge) return false
  RemoteLogger.i('MQTT_PUBLISH', { event_name: topic, body: record, screen_name: screenName() })
  try {
    if (!(await bridge.isConnected())) return false
    await bridge.publish(topic, JSON.stringify(record))
    return true
  } catch (error) {
    console.log('Not published', topic, error)
    return false
  }
}

/**
 * Sends an event to the application of a rider or another customer. Resolves with whether it was sent. It is not sent
 * again. If the customer's phone is out of reach, the broker keeps the event for him, unless `qos` is 0.
 */
export async function publishToPeer(
  eventName: string,
  trip_id: Id,
  to_id: Id,
  record: object,
  qos: 0 | 1 = 1,
): Promise<boolean> {
  const { user, company } = store.getState().session
  const message: LiveChannelMessage = {
    to_id,
    trip_id,
    body: JSON.stringify({ ...record, from_id: user?.id }),
    company_id: String(company?.company_id || 1),
    eventName,
  }
  const { bridge } = liveState
  if (!bridge) return false
  try {
    await bridge.publish(UserInboxTopic(company?.company_id, to_id), JSON.stringify(message), qos)
    return true
  } catch (error) {
    console.log('Not published', eventName, error)
    return false
  }
}

type Line = { to_id: Id; tripId: Id; message: string }

/** Sends a chat message to the customer. Resolves with whether it was sent. */
export function sendMessage({ to_id, tripId, message }: Line): Promise<boolean> {
  return publishToPeer('ReceiveMessage', tripId, to_id, { message, to_id })
}

/** Sends an event with a record or a text to the customer's application. */
export function sendMessageOverMqtt(eventName: string, tripId: Id, to_id: Id, body: object | string): void {
  publishToPeer(eventName, tripId, to_id, { body, to_id })
}
