import { joinWords } from '#/base/joinWords'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { NavigationService } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { setSessionField, store } from '#/core/store/store'
import { workInHand } from '#/live/inHand/heldJobs'
import { listedJobs, NEVER } from '#/live/inHand/listedJobs'
import { readLists } from '#/live/inHand/readLists'
import { clearQueue } from '#/live/location/queue'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { serverTime } from '#/platform/phoneClock'
import { formatDate } from '#/rules/dates'
import { serviceNameOf } from '#/rules/driverServices'
import { bookedTime } from '#/rules/startOfBooking'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { goOnlineForWork } from './goOnlineForWork'
import { stopMQTTService } from './stopMQTTService'

/** The phone follows the server, which has taken the driver offline or is about to. */
export function showOffline(): void {
  store.dispatch(setSessionField('isOnline', false))
  store.dispatch(setSessionField('HomeArray', []))
  store.dispatch(setSessionField('isToGoOffline', false))
  store.dispatch(setSessionField('isGoingOffline', false))
  NavigationService.reset('Home')
  stopMQTTService()
}

/** What a driver who stops working now leaves undone; nothing when he has no work in hand. */
export function workLeft(): string | undefined {
  const services = new Set(workInHand().map(({ type }) => serviceNameOf(type)))
  return services.size > 0 ? Strings.formatString(Strings.work_left, [...services].join(', ')) : undefined
}

/** The next job that he has taken for later: nothing reminds him of it while he is offline. */
function bookingAhead(): string | undefined {
  const [next] = listedJobs()
    .filter(({ startsAt = 0 }) => startsAt > serverTime())
    .toSorted((one, other) => Number(one.startsAt) - Number(other.startsAt))
  if (!next) return undefined
  const name = joinWords(serviceNameOf(next.type), next.number ? jobNumber(next.number) : '')
  const time = next.startsAt === NEVER ? '' : formatDate(bookedTime(next.type, Number(next.startsAt)))
  return Strings.formatString(Strings.booking_ahead, joinWords(name, time))
}

/** What a driver reads before he stops working; nothing when nothing waits for him. */
export const whatWaits = (): string => [workLeft(), bookingAhead()].filter(Boolean).join('\n')

/** Takes the driver offline, if the server agrees. With work in hand only he himself may ask for it. */
function goOffline(onError?: (message?: string, errorCode?: number) => void): void {
  const left = workInHand()
  const endWaiting = () => {
    store.dispatch(setSessionField('isGoingOffline', false))
    ProgressDialog.hide()
  }
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 0, driver_id: store.getState().session.user?.id },
    () => {
      endWaiting()
      // While the answer was on its way he has accepted a job. His time online, which has just been closed, goes on.
      if (workInHand().some(job => !left.some(each => isSameJob(each, job)))) {
        OnlineHoursStore.addOnlineEntry()
        goOnlineForWork()
        return
      }
      clearQueue()
      store.dispatch(setSessionField('hasLeftWork', left.length > 0))
      showOffline()
    },
    (...failure) => {
      endWaiting()
      onError?.(...failure)
    },
  )
}

/**
 * Whoever stops for the day closes the application at once, maybe before the server has answered. It may have him offline
 * then, and offer him nothing while his phone still shows him online: so he goes offline after all.
 */
export function resumeGoingOffline(): void {
  if (!store.getState().session.isGoingOffline) return
  store.dispatch(setSessionField('isGoingOffline', false))
  store.dispatch(setSessionField('isToGoOffline', true))
}

/** Without an answer the driver would read only of the fault, put the phone away, and be offered jobs. */
function tellStillOnline(message?: string, errorCode?: number): void {
  if (errorCode !== undefined) return
  showErrorToast([Strings.still_online, message || Strings.please_check_internet].join('\n'))
}

function stopWorking(): void {
  store.dispatch(setSessionField('isGoingOffline', true))
  goOffline(tellStillOnline)
}

/** The driver's own press. He reads what he leaves. */
export function askToGoOffline(): void {
  confirm({
    message: [whatWaits(), Strings.offline_msg].filter(Boolean).join('\n'),
    cancelable: true,
    atBottom: true,
    no: Strings.no.toUpperCase(),
    onYes: stopWorking,
  })
}

/** The same by a switch, which asks nothing where nothing waits for him. */
export const switchOffline = () => (whatWaits() ? askToGoOffline() : stopWorking())

/**
 * For all but the driver himself: it acts once his work is done. Then the online home looks again for what it can find
 * by itself, such as a crossed credit limit; the rest has to be kept.
 */
export async function takeOffline({ isKept = false, leave = goOffline } = {}): Promise<void> {
  const { token } = store.getState().session
  // The phone may have been closed as he accepted a booking, or as he was given one.
  if (workInHand().length === 0) await readLists()
  if (store.getState().session.token !== token) return
  if (workInHand().length === 0) leave()
  else if (isKept) store.dispatch(setSessionField('isToGoOffline', true))
}
