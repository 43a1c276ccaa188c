import * as v from 'valibot'
import type { Id } from '#/base/ids'
import { readJson, withoutAbsent } from '#/base/readJson'
import { isLiveEvent, liveEvents } from '#/core/liveEvents'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { screenName } from './screenName'

const Envelope = v.looseObject({
  eventName: v.string(),
  body: v.optional(v.string()),
  trip_id: v.fallback(v.optional(v.union([v.string(), v.number()])), undefined),
})

/** A message from the driver's inbox whose body fits the shape of its event. */
export type LiveEvent = {
  eventName: string
  trip_id?: Id | null
  body: unknown
  /** Milliseconds for which it may have waited for the phone; nothing when it comes as it is sent. */
  age?: number
}

/** Where a message does not fit, without what it holds there: that may be a rider's own words. */
const faultOf = (error: unknown): string =>
  v.isValiError(error)
    ? `Unfit: ${error.issues.map(issue => v.getDotPath(issue) ?? 'the whole').join(', ')}`
    : 'Not JSON'

/**
 * Reads a message from the driver's inbox against the row of its event. Anybody who knows the inbox can write to it, so
 * one that does not fit is logged and gives nothing.
 */
export function readLiveEvent(text: string): LiveEvent | undefined {
  let eventName: string | undefined
  try {
    const { body, ...envelope } = v.parse(Envelope, readJson(text))
    eventName = envelope.eventName
    const shape = isLiveEvent(eventName) ? liveEvents[eventName] : v.unknown()
    // A cancellation may come without a body. It names no job then, and the job's screen asks the server.
    // A request that comes again is known by being equal to the one that the phone has kept.
    return { ...envelope, body: withoutAbsent(v.parse(shape, readJson(body ?? 'null'))) }
  } catch (error) {
    const record = { event_name: eventName, errorMsg: faultOf(error), screen_name: screenName() }
    console.warn('A live event was dropped', record)
    RemoteLogger.e('MQTT Event Dropped', record)
    return undefined
  }
}
