import type { DispatchedEventName, LiveEventBody, LiveEventName } from '#/core/liveEvents'
import { store } from '#/core/store/store'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { jobNotices } from './jobNotices'
import { jobOffers } from './jobOffers'
import { jobReminders } from './jobReminders'
import { receiveChatMessage } from './receiveChatMessage'

const handlers: { [Name in DispatchedEventName]: (body: LiveEventBody<Name>, event: LiveEvent) => void } = {
  ...jobOffers,
  ...jobReminders,
  ...jobNotices,
  ReceiveMessage: receiveChatMessage,
}

/** By the event's name, which comes from outside: a plain object would also answer to "constructor". */
const byName = new Map<string, (body: never, event: LiveEvent) => void>(Object.entries(handlers))

/** What only the message itself tells: a rider's line in the chat, and his "no" to a change that the driver proposes. */
const saidOnce: ReadonlySet<string> = new Set<LiveEventName>([
  'ReceiveMessage',
  'CancelVehicleTypeChange',
  'CancelLuggageChange',
  'RCancelVehicleTypeChange',
])

/**
 * Whether an event that has waited for the phone still counts: a request may stand, a booking wait for its driver, and a
 * rider says his words but once. All else may be wrong by now, and is asked for.
 */
export const countsLate = (eventName: string): boolean =>
  saidOnce.has(eventName) || Object.hasOwn({ ...jobOffers, ...jobReminders }, eventName)

/** Turns an event from the driver's inbox into what he sees and hears. */
export function dispatchLiveEvent(event: LiveEvent): void {
  if (store.getState().session.isOnline) byName.get(event.eventName)?.(event.body as never, event)
}
