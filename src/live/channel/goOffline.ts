import { joinWords } from '#/base/joinWords'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { followScreens, NavigationService } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { setSessionField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { endedJob, waitingTrips, workInHand } from '#/live/inHand/heldJobs'
import { listedJobs, NEVER } from '#/live/inHand/listedJobs'
import { readLists } from '#/live/inHand/readLists'
import { isSettled } from '#/live/inHand/workScreens'
import { forgetQueue } from '#/live/location/queue'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { onExit } from '#/platform/application'
import { serverTime } from '#/platform/phoneClock'
import { whenReachable } from '#/platform/reachability'
import { formatDate } from '#/rules/dates'
import { serviceNameOf } from '#/rules/driverServices'
import { isBusy } from '#/rules/isOnTrip'
import { bookedTime } from '#/rules/startOfBooking'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { goOnlineForWork } from './goOnlineForWork'
import { stopMQTTService } from './stopMQTTService'

/** Shows the driver as offline and closes the live link. The server has taken him offline, or is about to. */
export function showOffline(): void {
  store.dispatch(setSessionField('isOnline', false))
  store.dispatch(setSessionField('HomeArray', []))
  store.dispatch(setSessionField('isToGoOffline', false))
  store.dispatch(setSessionField('isGoingOffline', false))
  forgetQueue()
  NavigationService.reset('Home')
  stopMQTTService()
}

/** The text that tells the driver which work he would leave unfinished now. Nothing if he has none. */
export function workLeft(): string | undefined {
  const services = new Set(workInHand().map(({ type }) => serviceNameOf(type)))
  return services.size > 0 ? Strings.formatString(Strings.work_left, [...services].join(', ')) : undefined
}

/** The text that tells the driver of his next booking, because he gets no reminder of it while he is offline. */
function bookingAhead(): string | undefined {
  const [next] = listedJobs()
    .filter(({ startsAt = 0 }) => startsAt > serverTime())
    .toSorted((one, other) => Number(one.startsAt) - Number(other.startsAt))
  if (!next) return undefined
  const name = joinWords(serviceNameOf(next.type), next.number ? jobNumber(next.number) : '')
  const time = next.startsAt === NEVER ? '' : formatDate(bookedTime(next.type, Number(next.startsAt)))
  return Strings.formatString(Strings.booking_ahead, joinWords(name, time))
}

/** What the driver reads before he goes offline: his unfinished work and his next booking. Empty if there is neither. */
export const whatWaits = (): string => [workLeft(), bookingAhead()].filter(Boolean).join('\n')

const hasMoreThan = (jobs: CurrentTrip[]) =>
  workInHand().some(job => !jobs.some(each => isSameJob(each, job)))

/** The session that has asked the server to take its driver offline, and has no answer yet. */
let askedBy: string | undefined

/**
 * Takes the driver offline if the server agrees. While he has work in hand, only call this if he has asked for it
 * himself.
 */
function goOffline(onError?: (message: string) => void): void {
  const left = workInHand()
  const endWaiting = () => {
    askedBy = undefined
    store.dispatch(setSessionField('isGoingOffline', false))
    ProgressDialog.hide()
  }
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 0, driver_id: store.getState().session.user?.id },
    () => {
      endWaiting()
      // The driver has accepted a job while the answer was on its way. So he stays online, and his online hours go on.
      if (hasMoreThan(left)) {
        OnlineHoursStore.addOnlineEntry()
        goOnlineForWork()
        return
      }
      store.dispatch(setSessionField('hasLeftWork', left.length > 0))
      showOffline()
    },
    message => {
      endWaiting()
      onError?.(message)
    },
  )
}

/**
 * Tells the driver that he is still online, if nothing was sent because there is no network. The message is empty then. If
 * he only read that he should check his connection, he might put the phone away and still be offered jobs. After any other
 * failure the server may have taken him offline.
 */
function tellIfNothingWasSent(message: string): void {
  if (!message) showErrorToast([Strings.still_online, Strings.please_check_internet].join('\n'))
}

/**
 * Whether the driver has a ride, a rental or a parcel. The server would lead him back to it at once, and online with it.
 */
const isNeeded = () => isBusy() || !!endedJob() || waitingTrips().length > 0

function stop(): void {
  askedBy = store.getState().session.token
  goOffline(tellIfNothingWasSent)
}

/** The work that the driver knew of when he said that he stops. The page forgets it when it ends. */
let leftBehind: CurrentTrip[] | undefined

let stopWaiting = () => {}
onExit(() => stopWaiting())

/** After his ride nobody presses anything again, so he is taken offline once there is a network. */
function stopOnceOnline(message: string): void {
  tellIfNothingWasSent(message)
  if (message) return
  const { token } = store.getState().session
  askedBy = token
  store.dispatch(setSessionField('isGoingOffline', true))
  stopWaiting = whenReachable(() => {
    if (askedBy !== token) return
    askedBy = undefined
    stopInTurn()
  })
}

/**
 * Takes a driver offline who has said that he stops. If he is needed, that happens after his ride. It also happens if the
 * application was closed before the server had answered: it may have taken him offline all the same, and would offer him
 * no jobs while his phone shows him online.
 */
function stopInTurn(): void {
  const { isOnline, isGoingOffline, token } = store.getState().session
  if (!isOnline || !isGoingOffline || askedBy === token || isNeeded() || !isSettled()) return
  // He has got more work since, and goes offline after that.
  if (leftBehind && hasMoreThan(leftBehind)) {
    store.dispatch(setSessionField('isToGoOffline', true))
    store.dispatch(setSessionField('isGoingOffline', false))
    return
  }
  askedBy = token
  goOffline(stopOnceOnline)
}

function followStop(): void {
  // One job may just be making room for the next.
  if (store.getState().session.isGoingOffline) queueMicrotask(stopInTurn)
}
store.subscribe(followStop)
followScreens(followStop)

function stopWorking(): void {
  store.dispatch(setSessionField('isGoingOffline', true))
  leftBehind = workInHand()
  if (isNeeded()) showToast(Strings.offline_after_job)
  else stop()
}

/** The driver has pressed to go offline. Asks him to confirm, and shows what work and booking he would leave. */
export function askToGoOffline(): void {
  confirm({
    message: [whatWaits(), Strings.offline_msg].filter(Boolean).join('\n'),
    cancelable: true,
    atBottom: true,
    no: Strings.no.toUpperCase(),
    onYes: stopWorking,
    // He may have said before that he stops after this job.
    onNo: () => store.dispatch(setSessionField('isGoingOffline', false)),
  })
}

/** The same for a switch. It only asks the driver to confirm if work or a booking waits for him. */
export const switchOffline = () => (whatWaits() ? askToGoOffline() : stopWorking())

/**
 * Takes the driver offline for a reason other than his own wish. If he has work in hand, he stays online until it is
 * done. After that, the online home checks some reasons again by itself, such as a crossed credit limit. For all other
 * reasons, set `isKept`, so that he is taken offline then.
 */
export async function takeOffline({ isKept = false, leave = goOffline } = {}): Promise<void> {
  const { token } = store.getState().session
  // The driver may have work that the phone does not know of, if it was closed just as he accepted a booking or was
  // given one.
  if (workInHand().length === 0) await readLists()
  if (store.getState().session.token !== token) return
  if (workInHand().length === 0) leave()
  else if (isKept) store.dispatch(setSessionField('isToGoOffline', true))
}
