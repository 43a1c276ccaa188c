import { type Id, isSameId } from '#/base/ids'
import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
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
import { hasAskerClosed } from '#/ui/dialogs/createLayer'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showToast } from '#/ui/dialogs/toasts'
import { endSession } from './sessionEnd'

/** Signs the driver out on this phone, and leaves nothing of him to the next one. Asks nothing of the server. */
export function forgetDriver(kept?: { keepsCompany: boolean }): void {
  const { user, isOnline, is_logged_in } = store.getState().session
  stopMQTTService()
  if (isOnline) OnlineHoursStore.addOfflineEntry(user?.id)
  clearDriver(kept)
  forgetWords()
  forgetProofs()
  // One that is open while nobody is signed in is the newcomer's own.
  if (is_logged_in) forgetForm()
  NavigationService.closeRequests()
  clearNotifications()
  if (hasSupportChat()) SupportChat.clearFreshchat()
}

/**
 * Each way into a session begins here. When the server ends one, the phone keeps what its driver was about, his next trip
 * or his place in a queue, until he is back. Nobody else may find it.
 */
export function welcome(driver: Id): void {
  const { last_driver_id } = store.getState().session
  if (last_driver_id !== undefined && !isSameId(last_driver_id, driver)) forgetDriver({ keepsCompany: true })
  store.dispatch(setSessionField('last_driver_id', driver))
}

/** After a change of password or number: takes the driver offline, signs him out, and tells him why. */
export async function askToSignInAgain(notice: { title: string; message: string }): Promise<void> {
  // He has accepted a job meanwhile, and his session still holds.
  if (hasAskerClosed()) return showToast(notice.title)
  const { user, isOnline } = store.getState().session
  if (isOnline) {
    // The link closes first, so that no request opens while the server is being told.
    stopMQTTService()
    await DriverHomeApi.leaveWork(user?.id)
    ProgressDialog.hide()
  }
  // The splash, which would load the company again, is not on the way to the sign-in.
  endSession({ keepsCompany: true })
  // The screens of a driver whom the phone has forgotten do not wait for his answer.
  NavigationService.reset('IntroScreen')
  AlertDialog.show({
    ...notice,
    screen: 'all',
    cancelable: false,
    positiveButton: { title: Strings.logout, onPress: AlertDialog.hide },
  })
}
