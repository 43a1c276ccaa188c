import { hasSupportChat } from '#/config/edition/hasSupportChat'
import type { PushMessage } from '#/platform/push'
import { isChatMessage } from '#/platform/supportChat/isChatMessage'
import { untilLoaded } from '#/platform/untilLoaded'

/** Hands the chat a message, or the tap on one, that is its own. False when it is the application's to treat. */
export function passToSupportChat(message: PushMessage, { isTapped = false } = {}): boolean {
  if (!hasSupportChat() || !isChatMessage(message)) return false
  // Loaded when it is needed, which keeps the clients that it calls out of the first screen's script.
  untilLoaded(() => import('#/live/events/SupportChat')).then(({ SupportChat }) => {
    if (isTapped) SupportChat.showFreshchatConversations()
    else if (!message.wasShown) SupportChat.announce(message)
  })
  return true
}
