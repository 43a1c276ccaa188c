import { within } from '#/base/within'
import type { DispatchedEventName, LiveEventBody, LiveEventName } from '#/core/liveEvents'
import { store } from '#/core/store/store'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { noteUnsaved } from '#/platform/unsaved'
import { jobNotices } from './jobNotices'
import { jobOffers } from './jobOffers'
import { jobReminders } from './jobReminders'
import { receiveChatMessage } from './receiveChatMessage'

const handlers: { [Name in DispatchedEventName]: (body: LiveEventBody<Name>, event: LiveEvent) => unknown } =
  {
    ...jobOffers,
    ...jobReminders,
    ...jobNotices,
    ReceiveMessage: receiveChatMessage,
  }

/**
 * The handlers by event name. The name comes from outside, and a plain object would also find something for
 * "constructor".
 */
const byName = new Map<string, (body: never, event: LiveEvent) => unknown>(Object.entries(handlers))

/** Events that tell what the phone cannot ask for later: a rider's chat message, and his "no" to a change of the trip. */
const saidOnce: ReadonlySet<string> = new Set<LiveEventName>([
  'ReceiveMessage',
  'CancelVehicleTypeChange',
  'CancelLuggageChange',
  'RCancelVehicleTypeChange',
])

/**
 * Whether an event still counts if it has waited for the phone. Requests, reminders and what a rider has said do.
 * Everything else may be wrong by now, so the phone asks the server instead.
 */
export const countsLate = (eventName: string): boolean =>
  saidOnce.has(eventName) || Object.hasOwn({ ...jobOffers, ...jobReminders }, eventName)

/** Milliseconds for which an event may keep the page from reloading. Some questions to the server are never answered. */
const LONGEST_HOLD = 60_000

/**
 * Passes an event from the driver's inbox to its handler, unless he is offline. The handler may have to ask the server
 * before it rings. Until then nobody but this page has the request, so the page must not reload.
 */
export function dispatchLiveEvent(event: LiveEvent): void {
  if (!store.getState().session.isOnline) return
  const end = noteUnsaved()
  const work = byName.get(event.eventName)?.(event.body as never, event)
  within(LONGEST_HOLD, Promise.resolve(work)).then(end)
}
