import { store } from '#/app/store/store'
import { SocketEvents } from '#/net/SocketEvents'
import { AlertDialog } from '#/ui/AlertDialog'
import { BottomAlertDialog } from '#/ui/BottomAlertDialog'
import { jobNotices } from './jobNotices'
import { jobOffers } from './jobOffers'
import { jobReminders } from './jobReminders'
import type { LiveChannelMessage } from './LiveChannelMessage'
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
  BottomAlertDialog.hide()
  if (!store.getState().session.isOnline) return
  AlertDialog.hide()
  BottomAlertDialog.hide()
  handlers.get(message.eventName)?.(message)
}
