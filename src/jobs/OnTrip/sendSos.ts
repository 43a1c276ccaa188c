import { dialCall } from '#/actions/calls'
import { getLocateMeUrl } from '#/actions/tripSharing'
import { type Coordinates, inFigures } from '#/base/geo'
import type { Id } from '#/base/ids'
import { getErrorForCode, TRIP_TYPE_CARGO, USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { type Service, serviceFacts } from '#/config/codes/services'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { Alarm } from '#/core/store/SessionRecord'
import { pStore, setSessionField, store } from '#/core/store/store'
import { getAddressFromLatLng, getLatestLocation } from '#/live/location/LocationService'
import { tell } from '#/live/notifications/notices'
import { tripApi } from '#/net/clients/tripApi'
import type { OnApiError } from '#/net/request/judge'
import { isSidelined } from '#/platform/pageLock'
import { serverTime } from '#/platform/phoneClock'
import { onceOnline, tryLater } from '#/platform/reachability'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast, showToast, showWarningToast } from '#/ui/dialogs/toasts'

/** Milliseconds. The alert is sent before the phone's dialler covers the page. */
const BEFORE_CALL = 500
/** Milliseconds after which the driver reads that his alarm is on its way, if he has read nothing else by then. */
const SOON = 2000
/** Milliseconds before the next try after one that has failed. The driver is in danger, so this pause never grows. */
const PAUSE = 5000
/** Milliseconds before the next try while the last one has no answer. Its answer still counts. */
const PATIENCE = 15_000
/** Milliseconds before the next try during maintenance: each takes the driver to a screen that says so. */
const MAINTENANCE = 60_000

/** The alarm that could not be sent at once. The driver has been told that it is waiting. */
let delayed: Alarm | undefined
// Not registered with `onExit`: the phone goes on trying after the driver has closed the application, because he may
// have to put the phone away.
let stopWaiting = () => {}

/** Whether the alarm still has to be sent: no answer, no later alarm, and its driver is still signed in here. */
function isWaiting(alarm: Alarm): boolean {
  const { session } = store.getState()
  return session.alarm === alarm && session.user?.id !== undefined && !isSidelined()
}

function delay(alarm: Alarm): void {
  if (delayed !== alarm) showWarningToast(Strings.sos_waits)
  delayed = alarm
}

/** The server has answered. If that took long, the driver may be on any screen by now, so a notice tells him. */
function end(alarm: Alarm, refusal?: string): void {
  if (!isWaiting(alarm)) return
  stopWaiting()
  const { session } = store.getState()
  store.dispatch(setSessionField('alarm', undefined))
  pStore.flush()
  const refused = refusal && Strings.formatString(Strings.sos_refused, refusal)
  if (delayed === alarm) {
    Snackbar.hide(Strings.sos_waits)
    const sent = Strings.formatString(Strings.sos_sent_late, formatDate(alarm.time))
    tell({ topic: 'alarm', message: refused || sent })
    if (!refused) addAddress(alarm)
  } else if (refused) showErrorToast(refused)
  else showToast(session.hasContacts === false ? Strings.sos_sent : Strings.notification_sent)
}

function alert(alarm: Alarm, place: Coordinates | undefined, address: string, onError?: OnApiError): void {
  const { session } = store.getState()
  const { jobId, tripType, time } = alarm
  const comment = [
    address,
    delayed === alarm && Strings.formatString(Strings.sos_pressed_at, formatDate(time)),
    // Nobody can follow cargo: the platform has no page for it.
    tripType !== TRIP_TYPE_CARGO && getLocateMeUrl(session, jobId, tripType),
  ]
  tripApi.callSos(
    {
      user_id: session.user?.id ?? '',
      trip_id: jobId,
      user_type: USER_TYPE_DRIVER,
      trip_type: serviceFacts[tripType].alertType(tripType),
      comment: comment.filter(Boolean).join('. '),
      latitude: String(place?.latitude ?? ''),
      longitude: String(place?.longitude ?? ''),
      address,
    },
    () => end(alarm),
    onError,
  )
}

const lastSeen = ({ place }: Alarm) => (place ? inFigures(place) : 'not found')

/** Sends another alert with the driver's present place and address, once they are known. */
async function addAddress(alarm: Alarm): Promise<void> {
  try {
    const place = await getLatestLocation()
    const address = await getAddressFromLatLng(place)
    if (address && address !== lastSeen(alarm)) alert(alarm, place, address)
  } catch (error) {
    console.log('No fresh position for the alert', error)
  }
}

function post(alarm: Alarm): void {
  if (!isWaiting(alarm)) return
  const postAgainAfter = (pause: number) => {
    stopWaiting()
    stopWaiting = tryLater(() => {
      if (isWaiting(alarm)) delay(alarm)
      post(alarm)
    }, pause)
  }
  postAgainAfter(PATIENCE)
  alert(alarm, alarm.place, lastSeen(alarm), (message, code, isUnderMaintenance) => {
    if (!isWaiting(alarm)) return
    if (code !== undefined && !isUnderMaintenance) return end(alarm, getErrorForCode(code) ?? message)
    delay(alarm)
    postAgainAfter(isUnderMaintenance ? MAINTENANCE : PAUSE)
  })
}

/** Sends an alarm now, or as soon as there is a network. */
function raise(alarm: Alarm): void {
  stopWaiting()
  let isSent = false
  const stop = onceOnline(() => {
    isSent = true
    post(alarm)
  })
  if (!isSent) {
    delay(alarm)
    stopWaiting = stop
  } else if (delayed !== alarm) {
    addAddress(alarm)
    setTimeout(() => {
      if (isWaiting(alarm) && delayed !== alarm) showToast(Strings.sos_on_its_way)
    }, SOON)
  }
}

/** Goes on with the driver's last alarm, if it is still waiting: on a new page, and when he has signed in again. */
export function sendWaitingAlarm(): void {
  const { alarm } = store.getState().session
  if (!alarm) return
  delayed = alarm
  raise(alarm)
}

/**
 * Alerts the driver's emergency contacts, and calls for help if the edition has a number for it. Neither waits for a
 * new position: the alert names the place where the driver was last seen. His address follows once it is known. The
 * alarm is kept on the phone until the server has answered.
 */
export function sendSos(jobId: Id, tripType: Service): void {
  const { region } = store.getState().session.current_location ?? {}
  const place = region && { latitude: region.latitude, longitude: region.longitude }
  const alarm: Alarm = { jobId, tripType, place, time: serverTime() }
  store.dispatch(setSessionField('alarm', alarm))
  raise(alarm)
  pStore.flush()
  if (EditionConfig.callOnSOS) setTimeout(() => dialCall(EditionConfig.sosPhoneNumber), BEFORE_CALL)
}
