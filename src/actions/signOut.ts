import { type Id, isSameId } from '#/base/ids'
import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { hasAskerClosed } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { forgetForm } from '#/core/store/keptForm'
import { forgetProofs } from '#/core/store/keptProof'
import { clearDriver } from '#/core/store/leaving'
import { setSessionField, store } from '#/core/store/store'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { SupportChat } from '#/live/events/SupportChat'
import { forgetWords } from '#/live/inHand/lastWord'
import { clearNotifications } from '#/live/notifications/PushNotificationHandler'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showToast } from '#/ui/dialogs/toasts'
import { endSession } from './sessionEnd'

/**
 * Signs the driver out on this phone and clears all his data, so that the next driver finds none of it. Sends nothing
 * to the server.
 */
export function forgetDriver(kept?: { keepsCompany: boolean }): void {
  const { user, isOnline, is_logged_in } = store.getState().session
  stopMQTTService()
  if (isOnline) OnlineHoursStore.addOfflineEntry(user?.id)
  clearDriver(kept)
  forgetWords()
  forgetProofs()
  // If nobody was signed in, the open form belongs to the newcomer who is signing in now.
  if (is_logged_in) forgetForm()
  NavigationService.closeRequests()
  clearNotifications()
  if (hasSupportChat()) SupportChat.clearFreshchat()
}

/**
 * Call this first whenever somebody signs in. When the server ends a session, the phone keeps the driver's work, such
 * as his next trip or his place in a queue, until he is back. If another driver signs in instead, this clears it.
 */
export function welcome(driver: Id): void {
  const { last_driver_id } = store.getState().session
  if (last_driver_id !== undefined && !isSameId(last_driver_id, driver)) forgetDriver({ keepsCompany: true })
  store.dispatch(setSessionField('last_driver_id', driver))
}

/** After a change of password or phone number: takes the driver offline, signs him out, and tells him why. */
export async function askToSignInAgain(notice: { title: string; message: string }): Promise<void> {
  // The driver has accepted a job meanwhile. His session is still valid, so let him work.
  if (hasAskerClosed()) return showToast(notice.title)
  const { user, isOnline } = store.getState().session
  if (isOnline) {
    // Close the live link first, so that no request opens while the server is being told.
    stopMQTTService()
    await DriverHomeApi.leaveWork(user?.id)
    ProgressDialog.hide()
  }
  // Keep the company: only the splash would load it again, and the driver does not pass it on the way to the sign-in.
  endSession({ keepsCompany: true })
  // Close the driver's screens at once, without waiting until he presses the button.
  NavigationService.reset('IntroScreen')
  AlertDialog.show({
    ...notice,
    screen: 'all',
    cancelable: false,
    positiveButton: { title: Strings.logout, onPress: AlertDialog.hide },
  })
}
