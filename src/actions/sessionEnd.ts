import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { NavigationService } from '#/core/navigation/NavigationService'
import { clearSession } from '#/core/store/leaving'
import { setSessionField, store } from '#/core/store/store'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { workInHand } from '#/live/inHand/heldJobs'
import { forgetWords } from '#/live/inHand/lastWord'
import { clearNotifications } from '#/live/notifications/PushNotificationHandler'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { apiCall } from '#/net/request/apiCall'
import { sessionHandlers } from '#/net/request/judge'
import { exitApp, onExit } from '#/platform/application'
import { steadyTime } from '#/platform/phoneClock'
import { tryLater } from '#/platform/reachability'
import { untilLoaded } from '#/platform/untilLoaded'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { inform } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** Signs the driver out on this phone, but keeps his work, because he is expected to sign in again. */
export function endSession(kept?: { keepsCompany: boolean }): void {
  ProgressDialog.hide()
  // Close the driver's online period before his user is cleared. If it stayed open, it would count hours in which he
  // does not work.
  OnlineHoursStore.addOfflineEntry(store.getState().session.user?.id)
  clearSession(kept)
  // The phone has remembered which jobs are the driver's. That only counts within a session.
  forgetWords()
  stopMQTTService()
  NavigationService.closeRequests()
  clearNotifications()
  if (hasSupportChat())
    untilLoaded(() => import('#/live/events/SupportChat')).then(chat => chat.SupportChat.clearFreshchat())
}

function startAnew(): void {
  // The splash decides where the driver goes next. If it shows already, the new param makes it decide again.
  if (NavigationService.getRoute()?.name === 'Splash') {
    NavigationService.navigate('Splash', { sessionEnded: steadyTime() })
  } else NavigationService.reset('Splash')
}

/** Signs out a driver whom the server no longer knows, and tells him to sign in again. */
export function showSessionExpireDailog(): void {
  endSession()
  startAnew()
  inform({
    screen: 'all',
    title: Strings.sessionExpired,
    message: Strings.sessionExpiredMsg,
    cancelable: false,
  })
}

function leave(): void {
  AlertDialog.hide()
  exitApp(Strings.tap_to_reopen)
}

/**
 * Tells the driver that the platform is out of service, and signs him out. A newcomer loses nothing of his
 * registration.
 */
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

/** Milliseconds until the phone asks again whether the server still answers with 503. */
const PAUSE = 10_000

const ignore = () => {}
let stopAsking: (() => void) | undefined
onExit(() => {
  stopAsking?.()
  stopAsking = undefined
})

/**
 * Asks for the driver's active job. Only the status of the reply matters: `judge.ts` sees from it whether the outage goes
 * on. Any other service may be out alone, and the driver works on, but not without this one. The clients that ask this,
 * too, are not used here, because the first screen would have to load them.
 */
function askAgain(): void {
  stopAsking = undefined
  const { is_logged_in, user } = store.getState().session
  if (!is_logged_in) return
  const options = { endPoint: ApiEndpoints.GET_ACTIVE_RIDES, baseUrl: ApiEndpoints.BASE_URL_DRIVER } as const
  apiCall({ ...options, method: 'get', params: { driver_id: user?.id } }, ignore, ignore)
}

/**
 * Called for each reply with status 503. The driver is signed out only if the outage lasts, and never while he has a
 * job, because he needs its screen.
 */
function noteOutage(isLasting: boolean): void {
  if (!store.getState().session.is_logged_in || workInHand().length > 0) return
  if (isLasting) showServiceNotAvailableDailog()
  else stopAsking ??= tryLater(askAgain, PAUSE)
}

/** Connects the functions above with the requests to the server. Called once, when the application starts. */
export function handleSessionEnd(): void {
  sessionHandlers.expired = showSessionExpireDailog
  sessionHandlers.unavailable = showServiceNotAvailableDailog
  sessionHandlers.outage = noteOutage
}
