import * as v from 'valibot'
import { readJson } from '#/base/readJson'
import { eventShapes } from '#/live/events/eventShapes'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import type { LiveChannelMessage } from './LiveChannelMessage'
import { screenName } from './screenName'

const Envelope = v.looseObject({
  eventName: v.string(),
  body: v.nullish(v.string()),
  trip_id: v.nullish(v.union([v.string(), v.number()])),
})

/** Where a message does not fit, without what it holds there: that may be a rider's own words. */
const faultOf = (error: unknown): string =>
  v.isValiError(error)
    ? `Unfit: ${error.issues.map(issue => v.getDotPath(issue) ?? 'the whole').join(', ')}`
    : 'Not JSON'

/**
 * A message from the driver's inbox with its body read, once both have been found to fit their shapes. Anybody who knows
 * the inbox can write to it, so one that does not fit is logged and gives nothing.
 */
export function readLiveEvent(text: string): { message: LiveChannelMessage; body: unknown } | undefined {
  let eventName: string | undefined
  try {
    const envelope = v.parse(Envelope, readJson(text))
    eventName = envelope.eventName
    // A cancellation may come without a body. It names no job then, and the job's screen asks the server.
    const body = v.parse(eventShapes.get(eventName) ?? v.unknown(), readJson(envelope.body || 'null'))
    return { message: { ...envelope, body: JSON.stringify(body ?? null) } as LiveChannelMessage, body }
  } catch (error) {
    const record = { event_name: eventName, errorMsg: faultOf(error), screen_name: screenName() }
    console.warn('A live event was dropped', record)
    RemoteLogger.e('MQTT Event Dropped', record)
    return undefined
  }
}
