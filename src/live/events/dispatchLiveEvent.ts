import { store } from '#/core/store/store'
import type { LiveChannelMessage } from '#/live/channel/LiveChannelMessage'
import { SocketEvents } from '#/net/request/SocketEvents'
import { jobNotices } from './jobNotices'
import { jobOffers } from './jobOffers'
import { jobReminders } from './jobReminders'
import { receiveChatMessage } from './receiveChatMessage'

/** By the event's name, which comes from outside: a plain object would also answer to "constructor". */
const handlers = new Map<string, (message: LiveChannelMessage) => void>(
  Object.entries({
    ...jobOffers,
    ...jobReminders,
    ...jobNotices,
    [SocketEvents.SOCKET_ON_CHAT_ON_MESSAGE_RECEIVE]: receiveChatMessage,
  }),
)

/** Turns an event from the driver's inbox into what he sees and hears. */
export function dispatchLiveEvent(message: LiveChannelMessage): void {
  if (store.getState().session.isOnline) handlers.get(message.eventName)?.(message)
}
