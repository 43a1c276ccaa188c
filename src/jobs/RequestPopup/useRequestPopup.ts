import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { ORDER_STATUS_ASSIGNED, STATUS_ACCEPTED, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { listenToAll } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { JobEvent } from '#/jobs/concernsJob'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import { compareNotes } from '#/live/inHand/compareNotes'
import {
  areHandsFull,
  doubt,
  holdJob,
  isBehindAnother,
  isHeld,
  releaseJob,
  settle,
} from '#/live/inHand/heldJobs'
import { forgetRequest, keptRequests, noteAccept } from '#/live/inHand/keptRequests'
import { listJob, unlistJob } from '#/live/inHand/listedJobs'
import { readLists } from '#/live/inHand/readLists'
import { openJob, openKeptEnd } from '#/live/inHand/returnToWork'
import { isAside, tellLoss } from '#/live/inHand/tellLoss'
import { forgetKnownLoss, noteKnownLoss } from '#/live/inHand/toldLosses'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { clearNotification } from '#/live/notifications/PushNotificationHandler'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { Slack } from '#/net/reports/Slack'
import { holdBackButton } from '#/platform/application'
import { startBeat } from '#/platform/backgroundTimer'
import { onceOnline } from '#/platform/reachability'
import { createScreenState } from '#/ui/createScreenState'
import { showFlashMessage } from '#/ui/dialogs/toasts'
import { closePopup, type PopupRoute, reopenPopup } from './popupRoute'
import type { ReadStanding, Standing } from './standing'
import { secondsLeftOf, useCountdown } from './useCountdown'

/** How a request ends without an accept: by the driver, at the end of his time, or with its screen. */
export type Refusal = 'refused' | 'late' | 'closed'

export type Answer = 'accepted' | 'refused'

/** What a service says of its request or reminder. */
export type RequestedJob = {
  jobId: Id
  tripType: Service
  /** Seconds that the driver has to answer; 30 when absent. */
  timeOut?: Numeric
  /** The job is his already, and he only takes note of it. */
  isAssigned: boolean
  /** It joins a list and does not become the job in hand: one booked for later, or one order of several. */
  isListed?: boolean
  /** What the back button does where the job is his already. Nothing when absent. */
  backWhenAssigned?: 'closes' | 'asks to close' | 'asks to refuse'
  /** The operators hear of a request that opens with no time left. */
  reportsTimerZero?: boolean
  /** By live event: what the driver reads when the job is cancelled. */
  cancellations: Partial<Record<JobNewsName, string>>
  /** The job that a cancellation names. */
  cancelledId: (event: JobEvent) => Id | undefined
  /** Shows the text of a cancellation; the banner when absent. */
  showCancellation?: (text: string) => void
  /** The server expects to hear that the popup has closed unanswered also when a cancellation closed it. */
  refusesCancelled?: boolean
  /** A notice by which the platform itself may have told of the request, beside that of the live channel. */
  pushedNoticeId?: number
  acknowledge?: () => void
  /** Tells the server. A failure without a code is one without the server's word. */
  accept: (onAccepted: () => void, onFailure: (message?: string, errorCode?: number) => void) => void
  /** Asks the server after an accept without a reply. */
  read: ReadStanding
  /** Tells the server. `onEnd` comes after its answer, whatever that is. */
  reject: (how: Refusal, onEnd: () => void) => void
  /** What the on-trip screen gets as `trip`; the id alone when absent. */
  record?: () => { id: Id }
  /** Where a listed job leads once it is accepted, if anywhere. */
  goToList?: () => void
}

/** Milliseconds until a question that failed is asked again. */
const PAUSE = 3000

/** The request as the phone has kept it, when it came, and whether its accept is in doubt. */
function keptRequest(job: { id: Id; type: Service }) {
  const {
    request,
    arrival = store.getState().trip.newTripTimestamp,
    isAccepted = false,
  } = keptRequests().findLast(each => isSameJob(each.request, job)) ?? {}
  return { kept: request, arrival, isAccepted }
}

type State = {
  /** What the driver, or the end of his time, has answered; the controls are dead from then on. */
  answer?: Answer
  /** What a yes does, while the driver is asked whether he is sure. */
  onSure?: () => void
}

/**
 * Carries one request from its ring to its end: one answer, by the driver or for him, before his time is up. A newer
 * request may take the screen's place at any moment; what is that request's own stays untouched.
 */
function createRequestControl(popup: PopupRoute, first: RequestedJob) {
  const job = { id: first.jobId, status: STATUS_ACCEPTED, type: first.tripType }
  const { kept, arrival, isAccepted } = keptRequest(job)
  const screen = createScreenState<State>({ answer: isAccepted ? 'accepted' : undefined })
  const { read, write } = screen

  let request = first
  /** The job is the driver's, and needs no answer unless he gives it back. */
  let isHis = first.isAssigned
  /** His accept has had no answer: he may count on the job. */
  let isUnanswered = false
  let hasLeft = false
  let isClosed = false
  let silence = () => {}

  const isAnswered = () => isHis || !!read().answer
  const hasNoRoom = () => !request.isListed && !isHeld(job) && areHandsFull()

  /** Ends the waiting, before anything is sent. False when the request was answered before: then nothing may be. */
  function take(answer: Answer): boolean {
    if (isAnswered()) return false
    write({ answer })
    silence()
    if (answer === 'refused') forgetRequest(kept)
    else noteAccept(kept, true)
    return true
  }

  // Leaving

  const close = () => closePopup(popup)

  /** Goes on once, and never from a popup that has closed. */
  function leave(go: () => void): void {
    if (hasLeft) return
    hasLeft = true
    silence()
    forgetRequest(kept)
    if (!isClosed) go()
  }

  const goBack = () => leave(close)

  /** The job is not to be his. What was called off before his eyes he knows. */
  function tellIfCounting(): void {
    if (isUnanswered && !hasLeft) tellLoss(job)
  }

  /** What opens now opens beneath the popup, which then goes. */
  function goForward(): void {
    if (request.isListed) request.goToList?.()
    else if (!isBehindAnother(job) && !openKeptEnd()) openJob(job.type, request.record?.() ?? { id: job.id })
    close()
  }

  // Refusing

  /** The popup goes at once: whatever the server answers, and that may take a minute, the job is not his. */
  function refuse(how: Refusal): void {
    if (!take('refused')) return
    if (how === 'late') tellIfCounting()
    request.reject(how, () => {})
    // It may be the first screen, and just opening.
    queueMicrotask(goBack)
  }

  /**
   * Until the server has answered, it has him on the job, and the online home would lead him back. Should it keep him
   * there after all, that is right.
   */
  function giveBack(): void {
    if (hasLeft) return
    isHis = false
    releaseJob(job)
    noteKnownLoss(job)
    if (!take('refused')) return
    request.reject('refused', () => {
      // What the server's list names from now on is his.
      unlistJob(job)
      forgetKnownLoss(job)
      goBack()
    })
  }

  // Accepting

  function onAccept(): void {
    if (isHis) follow('his')
    else if (hasNoRoom()) refuse('refused')
    else if (take('accepted')) {
      doubt(job)
      request.accept(() => follow('his'), onAcceptFailed)
    }
  }

  function onAcceptFailed(message?: string, errorCode?: number): void {
    if (errorCode !== undefined) follow('gone')
    // Without a network nothing was sent.
    else if (!message) follow('open')
    else findOut()
  }

  /** Whether the server still has to say if it has heard the accept. A newer request for the job ends the doubt. */
  const isInDoubt = () => keptRequest(job).isAccepted

  /** Asks the server until it has said so. Meanwhile the driver goes on with his work. */
  function findOut(): void {
    isUnanswered = true
    request.read(follow, (_message, errorCode) => {
      if (errorCode !== undefined) return follow('gone')
      if (!isClosed) close()
      const stop = startBeat(PAUSE, () => {
        stop()
        onceOnline(() => (isInDoubt() ? findOut() : goBack()))
      })
    })
  }

  /** The server has told how the request stands. */
  function follow(standing: Standing) {
    if (standing === 'his' && !hasLeft) return begin()
    settle(job)
    if (standing === 'open' && (isInDoubt() || !isClosed)) return askAnew()
    if (standing === 'gone') tellIfCounting()
    goBack()
  }

  /** The job is his. Where the popup has closed meanwhile, the home leads him to his customer. */
  function begin(): void {
    const wasClosed = isClosed
    if (!request.isListed) holdJob(job)
    else if (job.type === TRIP_TYPE_FOOD_DELIVERY) listJob({ ...job, status: ORDER_STATUS_ASSIGNED })
    else readLists()
    comeBackForWork()
    leave(goForward)
    if (wasClosed) compareNotes()
    else settle(job)
  }

  /** The server has not heard the accept, so the driver has not answered yet, and his time runs on. */
  function askAnew(): void {
    write({ answer: undefined })
    noteAccept(kept, false)
    if (!isClosed) return
    const { isOnline } = store.getState().session
    if (isOnline && secondsLeftOf({ arrival, timeOut: request.timeOut }) > 0) reopenPopup(popup)
    else refuse('late')
  }

  // Asking whether he is sure

  const askIfSure = (onSure: () => void) => write({ onSure })
  const onNo = () => write({ onSure: undefined })

  function onYes(): void {
    const { onSure } = read()
    onNo()
    onSure?.()
  }

  function askConfirmationForReject(): void {
    if (!isAnswered()) askIfSure(() => refuse('refused'))
  }

  function onBack(): void {
    const { backWhenAssigned } = request
    if (!isHis) askConfirmationForReject()
    else if (backWhenAssigned === 'closes') goBack()
    else if (backWhenAssigned) askIfSure(backWhenAssigned === 'asks to close' ? goBack : giveBack)
  }

  // Opening and closing

  const onCancelled = (notice: string) => (event: JobEvent | undefined) => {
    const id = event ? request.cancelledId(event) : undefined
    // One that names no job may mean another. Of a job that is his, the on-trip screen asks the server.
    const isMeant = id == null ? !isAnswered() : isSameId(id, job.id)
    if (hasLeft || !isMeant) return
    const wasOpen = take('refused')
    // With another customer aboard he would take it for that one's word.
    const isMistakable = isAside(job)
    releaseJob(job)
    goBack()
    const { showCancellation = showFlashMessage } = request
    if (!isMistakable) showCancellation(notice)
    if (wasOpen && request.refusesCancelled) request.reject('closed', () => {})
  }

  function onClosed(): void {
    isClosed = true
    silence()
    const { trip, session } = store.getState()
    const { newTripRequest, newTripTimestamp } = trip
    const hasOutlivedNewer = !!kept && keptRequests().every(each => each.arrival <= arrival)
    // A newer request has a notice under the same id.
    if (newTripTimestamp === arrival || hasOutlivedNewer) {
      clearNotification(NotificationIds.request)
      if (request.pushedNoticeId) clearNotification(request.pushedNoticeId)
    }
    // Live messages may come twice. Then the later screen asks for the same job, and the answer is its own.
    const isAskedAnew = newTripRequest !== kept && isSameJob(newTripRequest, job)
    if (take('refused') && session.is_logged_in && !isAskedAnew && !isHeld(job))
      request.reject('closed', () => {})
    if (!isInDoubt()) forgetRequest(kept)
  }

  return {
    screen,
    arrival,

    /** What is known of the job grows while it rings, as by its vehicle type. */
    update(drawn: RequestedJob): void {
      request = drawn
    },

    /** Returns the function that closes the popup. */
    open(): () => void {
      silence = RequestSoundPlayer.holdRing()
      if (request.reportsTimerZero && secondsLeftOf({ arrival, timeOut: request.timeOut }) === 0)
        Slack.postRequestTimerZero(job.id, job.type)
      request.acknowledge?.()
      if (isAccepted) {
        silence()
        doubt(job)
        findOut()
      } else if (hasNoRoom()) refuse('refused')
      else if (isHis && !request.isListed) holdJob(job)

      const listeners = Object.entries(request.cancellations).map(([key, text]) => [key, onCancelled(text)])
      const stopListening = listenToAll(popup.route.key, Object.fromEntries(listeners))
      return () => {
        stopListening()
        onClosed()
      }
    },

    onTimeUp: () => refuse('late'),
    onAccept,
    onBack,
    rejectRequest: () => refuse('refused'),
    askConfirmationForReject,
    onYes,
    onNo,
  }
}

/** What goes on behind every screen that asks a driver whether he takes a job. */
export function useRequestPopup(popup: PopupRoute, request: RequestedJob) {
  const [{ screen, ...control }] = useState(() => createRequestControl(popup, request))
  const { answer, onSure } = useSyncExternalStore(screen.subscribe, screen.read)
  const { arrival, open, onBack, onTimeUp, onYes, onNo } = control
  const { timeOut, isAssigned } = request
  const countdown = useCountdown({ arrival, timeOut, isRunning: !isAssigned && !answer, onZero: onTimeUp })
  useLayoutEffect(() => control.update(request))
  // The driver may press as soon as he sees the popup.
  useLayoutEffect(() => holdBackButton(onBack), [onBack])
  useEffect(open, [open])
  return { ...control, ...countdown, isAssigned, answer, question: { visible: !!onSure, onYes, onNo } }
}
