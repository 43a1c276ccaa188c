import { isSameId } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { followScreens, openScreens } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { orNothing } from '#/net/request/answerOf'
import type { PushMessage } from '#/platform/push'
import type { ChatService, ChatUser } from '#/platform/supportChat/ChatService'
import { openChatService } from '#/platform/supportChat/openChatService'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

const isSignedIn = (driverId: string) => isSameId(store.getState().session.user?.id, driverId)

async function keepRestoreId(chat_id: string, driverId: string): Promise<void> {
  if (!isSignedIn(driverId)) return
  const change = { _path: driverId, chat_id, user_type: COMMON_USER_TYPE_DRIVER }
  const user = await orNothing(DriverProfileApi.changeInBackground(change))
  if (user && isSignedIn(driverId)) store.dispatch(setSessionField('user', user))
}

function chatUser(): ChatUser | undefined {
  const { user, fcmToken, company } = store.getState().session
  if (user?.id === undefined) return undefined
  const externalId = String(user.id)
  return {
    externalId,
    restoreId: user.chat_id || undefined,
    firstName: user.first_name,
    lastName: user.last_name,
    email: user.email,
    phoneCountryCode: user.dial_code,
    phone: String(user.phone_number ?? ''),
    pushToken: fcmToken,
    properties: {
      userLoginType: 'Driver',
      driver_id: externalId,
      company_id: String(company?.company_id ?? ''),
    },
  }
}

let service: ChatService | undefined
let lastAct = Promise.resolve()

/**
 * Runs one act after the other. Otherwise the chat could be reset before it has been told who the driver is, and would
 * not forget him.
 */
function inTurn(act: (chat: ChatService) => Promise<void>, onError?: () => void): void {
  lastAct = lastAct
    .then(async () => {
      const keys = EditionConfig.freshchatConfigs
      if (!keys) return
      service ??= await openChatService(keys, keepRestoreId)
      await act(service)
    })
    .catch(error => {
      console.log('Support chat', error)
      onError?.()
    })
}

let stopFollowing = () => {}

/**
 * Closes the chat as soon as the screen beneath it changes, so that it never hides a job that begins. If a notice has
 * opened the chat while the application starts, the screen beneath it is the first one after the splash. Returns a
 * function that tells whether that screen is still in front.
 */
function layOverScreen(): () => boolean {
  let screen: string | undefined
  let isInFront = true
  function look(): void {
    const front = openScreens().at(-1)
    if (front?.name === 'Splash') return
    screen ??= front?.key
    if (front?.key === screen) return
    isInFront = false
    stopFollowing()
    service?.close()
  }
  stopFollowing()
  stopFollowing = followScreens(look)
  look()
  return () => isInFront
}

async function identify(chat: ChatService): Promise<void> {
  const user = chatUser()
  if (user) await chat.identify(user)
}

/** The chat with the company's support, in editions that have its keys. */
export const SupportChat = {
  /** Prepares the chat for the driver. Its service is only loaded the first time. */
  configureFreshchat: (): void => SupportChat.setFreshchatUser(),

  setFreshchatUser: (): void => inTurn(identify),

  /**
   * Opens the chat. The driver is set again first, because the phone may have had no network when the chat was
   * prepared.
   */
  showFreshchatConversations(): void {
    const isWanted = layOverScreen()
    inTurn(
      async chat => {
        await identify(chat)
        if (isWanted()) await chat.show(EditionConfig.freshchatConfigs?.BotTopicName)
      },
      () => showErrorToast(Strings.something_went_wrong),
    )
  },

  /** Tells the driver that support has answered while the chat was not open. */
  announce: (message: PushMessage): void => inTurn(chat => chat.announce(message)),

  /** Makes the chat forget the driver. */
  clearFreshchat: (): void => inTurn(chat => chat.reset()),
}
