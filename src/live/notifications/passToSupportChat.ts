import { hasSupportChat } from '#/config/edition/hasSupportChat'
import type { PushMessage } from '#/platform/push'
import { isChatMessage } from '#/platform/supportChat/isChatMessage'
import { untilLoaded } from '#/platform/untilLoaded'

/** Passes a push message or a tap to the support chat if it belongs there. Returns false if it does not. */
export function passToSupportChat(message: PushMessage, { isTapped = false } = {}): boolean {
  if (!hasSupportChat() || !isChatMessage(message)) return false
  // The chat is only loaded when it is needed. So the script of the first screen stays small.
  untilLoaded(() => import('#/live/events/SupportChat')).then(({ SupportChat }) => {
    if (isTapped) SupportChat.showFreshchatConversations()
    else if (!message.wasShown) SupportChat.announce(message)
  })
  return true
}
