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
  /** Set if the event may have waited for the phone: for how many milliseconds at the most. */
  age?: number
}

/** Says which fields of a message are wrong, but not what they hold. That could be a rider's own words. */
const faultOf = (error: unknown): string =>
  v.isValiError(error)
    ? `Unfit: ${error.issues.map(issue => v.getDotPath(issue) ?? 'the whole').join(', ')}`
    : 'Not JSON'

/**
 * Reads a message from the driver's inbox and checks it against the shape of its event in `liveEvents`. Anybody who
 * knows the inbox can write to it. If a message does not fit, it is logged, and this returns nothing.
 */
export function readLiveEvent(text: string): LiveEvent | undefined {
  let eventName: string | undefined
  try {
    const { body, ...envelope } = v.parse(Envelope, readJson(text))
    eventName = envelope.eventName
    const shape = isLiveEvent(eventName) ? liveEvents[eventName] : v.unknown()
    // A cancellation may come without a body. Then it names no job, and the phone asks the server. Absent fields are
    // removed, because a repeated request is recognised by being equal to the one that the phone has kept.
    return { ...envelope, body: withoutAbsent(v.parse(shape, readJson(body ?? 'null'))) }
  } catch (error) {
    const record = { event_name: eventName, errorMsg: faultOf(error), screen_name: screenName() }
    console.warn('A live event was dropped', record)
    RemoteLogger.e('MQTT Event Dropped', record)
    return undefined
  }
}
