import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { NavigationService } from '#/core/navigation/NavigationService'
import { clearSession } from '#/core/store/leaving'
import { setSessionField, store } from '#/core/store/store'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { workInHand } from '#/live/inHand/heldJobs'
import { clearNotifications } from '#/live/notifications/PushNotificationHandler'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { sessionHandlers } from '#/net/request/judge'
import { exitApp, onExit } from '#/platform/application'
import { steadyTime } from '#/platform/phoneClock'
import { tryLater } from '#/platform/reachability'
import { untilLoaded } from '#/platform/untilLoaded'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** Signs a driver out who is expected back: his work waits for him. */
export function endSession(kept?: { keepsCompany: boolean }): void {
  ProgressDialog.hide()
  // Close his online period before the user is cleared. Left open, it would count hours that nobody works.
  OnlineHoursStore.addOfflineEntry(store.getState().session.user?.id)
  clearSession(kept)
  stopMQTTService()
  NavigationService.closeRequests()
  clearNotifications()
  if (hasSupportChat())
    untilLoaded(() => import('#/live/events/SupportChat')).then(chat => chat.SupportChat.clearFreshchat())
}

function startAnew(): void {
  // A splash that is already showing is only told to decide anew. Any other screen is closed.
  if (NavigationService.getRoute()?.name === 'Splash') {
    NavigationService.navigate('Splash', { sessionEnded: steadyTime() })
  } else NavigationService.reset('Splash')
}

/** The server no longer knows the driver: he has to sign in again. */
export function showSessionExpireDailog(): void {
  endSession()
  startAnew()
  AlertDialog.show({
    screen: 'all',
    title: Strings.sessionExpired,
    message: Strings.sessionExpiredMsg,
    cancelable: false,
    positiveButton: { title: Strings.btnOkay, onPress: () => AlertDialog.hide() },
  })
}

function leave(): void {
  AlertDialog.hide()
  exitApp(Strings.tap_to_reopen)
}

/** The platform is out of service: the driver can only come back later. A newcomer finds all as he has left it. */
export function showServiceNotAvailableDailog(): void {
  if (store.getState().session.is_logged_in) {
    endSession()
    store.dispatch(setSessionField('company_config', undefined))
    startAnew()
  } else ProgressDialog.hide()
  AlertDialog.show({
    screen: 'all',
    title: Strings.service_not_available_msg,
    message: Strings.service_not_available_msg,
    cancelable: false,
    positiveButton: { title: Strings.btnOkay, onPress: leave },
  })
}

/** Milliseconds after which the phone asks again whether the server still answers with 503. */
const PAUSE = 10_000

let stopAsking: (() => void) | undefined
onExit(() => {
  stopAsking?.()
  stopAsking = undefined
})

function askAgain(): void {
  stopAsking = undefined
  const { is_logged_in, user } = store.getState().session
  if (is_logged_in) DashboardApi.checkActiveRide({ driver_id: user?.id ?? '' })
}

/** Only a lasting outage signs a driver out, and none does while he has work in hand: he needs his job's screen. */
function noteOutage(isLasting: boolean): void {
  if (!store.getState().session.is_logged_in || workInHand().length > 0) return
  if (isLasting) showServiceNotAvailableDailog()
  else stopAsking ??= tryLater(askAgain, PAUSE)
}

/** Lets each request end the session when the server says so. Called once, when the application starts. */
export function handleSessionEnd(): void {
  sessionHandlers.expired = showSessionExpireDailog
  sessionHandlers.unavailable = showServiceNotAvailableDailog
  sessionHandlers.outage = noteOutage
}
