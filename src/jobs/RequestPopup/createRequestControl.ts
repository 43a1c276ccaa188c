import { type Id, isSameId } from '#/base/ids'
import {
  ORDER_STATUS_ASSIGNED,
  RIDE_ALREADY_ACCEPTED,
  STATUS_ACCEPTED,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { listenToAll } from '#/core/EventBus'
import type { JobNewsName } from '#/core/liveEvents'
import { isSameJob } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import {
  areHandsFull,
  doubt,
  dropJob,
  holdJob,
  isBehindAnother,
  isFromList,
  isHeld,
  isHis,
  isOver,
  settle,
} from '#/live/inHand/heldJobs'
import { forgetRequest, isAcceptInDoubt, keptRequests, noteAccept } from '#/live/inHand/keptRequests'
import { listJob } from '#/live/inHand/listedJobs'
import { leadToList } from '#/live/inHand/ownLists'
import { giveBack, isAside, loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { openJob, openKeptEnd } from '#/live/inHand/returnToWork'
import { askStanding, driverIn, type Told } from '#/live/inHand/standing'
import { endNotices } from '#/live/notifications/notices'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { Slack } from '#/net/reports/Slack'
import { startBeat } from '#/platform/backgroundTimer'
import { onceOnline, pauseBefore } from '#/platform/reachability'
import { isOnTrip } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showErrorToast, showFlashMessage } from '#/ui/dialogs/toasts'
import { closePopup, type PopupRoute, reopenPopup } from './popupRoute'
import { secondsLeftOf } from './useCountdown'

/** How a request ends without an accept: by the driver, at the end of his time, or with its screen. */
export type Refusal = 'refused' | 'late' | 'closed'

export type Answer = 'accepted' | 'refused'

/** A failure without a code is one without the server's word. */
type OnFailure = (message?: string, errorCode?: number) => void

/** What a service says of its request or reminder. */
export type RequestedJob = {
  jobId: Id
  tripType: Service
  /** By which the driver knows it. */
  number?: Id
  /** Seconds that the driver has to answer; 30 when absent. */
  timeOut?: Numeric
  /** The job is his already, and he only takes note of it. */
  isAssigned: boolean
  /** It is his already, and he confirms it now. He gives it back by his no, or by letting the time run out that he sees. */
  isBooked?: boolean
  /** It joins a list and does not become the job in hand: one booked for later, or one order of several. */
  isListed?: boolean
  /** What the back button does where the job is his already. Nothing when absent. */
  backWhenAssigned?: 'closes' | 'asks to close' | 'asks to refuse'
  /** The operators hear of a request that opens with no time left. */
  reportsTimerZero?: boolean
  /** By live event: what the driver reads when the job is cancelled. */
  cancellations: Partial<Record<JobNewsName, string>>
  /** Shows the text of a cancellation; the banner when absent. */
  showCancellation?: (text: string) => void
  /** The server expects to hear that the popup has closed unanswered also when a cancellation closed it. */
  refusesCancelled?: boolean
  acknowledge?: () => void
  /** Tells the server. */
  accept: (onAccepted: () => void, onFailure: OnFailure) => void
  /** Asks the server after an accept without a reply, where the job's own record does not tell. */
  read?: () => Promise<Told | undefined>
  /** Tells the server. */
  reject: (how: Refusal, onDone: () => void, onFailure: OnFailure) => void
  /** What the on-trip screen gets as `trip`; the id alone when absent. */
  record?: () => { id: Id }
  /** Where a listed job leads once it is accepted; to its list when absent. */
  goToList?: () => void
}

/** How often a server that gives no reason may refuse to tell of a job that the driver has accepted. */
const MOST_GUESSES = 5
/** So many come soon after each other, as after a dead spot. */
const QUICK_QUESTIONS = 5
/** Milliseconds for which an accept without an answer may cover the job that runs. */
const LONGEST_COVER = 5000

const nothing = () => {}

type State = {
  /** Milliseconds since the epoch: his time to answer runs from then on. */
  arrival: number
  /** What the driver, or the end of his time, has answered; the controls are dead from then on. */
  answer?: Answer
  /** What a yes does, while the driver is asked whether he is sure. */
  onSure?: () => void
}

/**
 * Carries one request from its ring to its end: one answer, by the driver or for him, before his time is up. By itself the
 * phone refuses only what is still an offer by the server's word, never a job that is his.
 */
export function createRequestControl(popup: PopupRoute, first: RequestedJob) {
  const job = { id: first.jobId, status: STATUS_ACCEPTED, type: first.tripType }
  const { arrival = store.getState().trip.newTripTimestamp, isAccepted = false } =
    keptRequests().findLast(each => isSameJob(each.request, job)) ?? {}
  const screen = createScreenState<State>({ arrival, answer: isAccepted ? 'accepted' : undefined })
  const { read, write } = screen

  let request = first
  /** His accept has had no answer: he may count on the job. */
  let isUnanswered = false
  /** Somebody had the job as he accepted it. A record that still shows it as open is older than that. */
  let isSomebodys = false
  /** It cannot be he himself, for no earlier accept of his can have been heard. */
  let isTooLate = false
  /** The request is settled, whatever is still heard of it. */
  let hasLeft = false
  let isClosed = false
  let silence = nothing

  const isOwn = () => request.isAssigned || !!request.isBooked
  const isAnswered = () => request.isAssigned || !!read().answer
  const hasNoRoom = () => !isOwn() && !request.isListed && !isHeld(job) && areHandsFull()

  /** Ends the waiting, before anything is sent. False when the request was answered before: then nothing may be. */
  function take(answer: Answer): boolean {
    if (isAnswered()) return false
    write({ answer })
    silence()
    if (answer === 'refused') forgetRequest(job)
    else noteAccept(job, true, request.isListed)
    return true
  }

  // Leaving

  function close(): void {
    if (isClosed) return
    isClosed = true
    closePopup(popup)
  }

  function leave(): void {
    if (hasLeft) return
    hasLeft = true
    silence()
    forgetRequest(job)
    close()
  }

  /** The job is not to be his. What was called off before his eyes he knows. */
  function tellIfCounting(): void {
    if ((isUnanswered || isClosed) && !hasLeft) loseJob(job)
  }

  /** From now on the phone has the job as his, though he may not have taken note of it yet. */
  function hold(): void {
    settle(job)
    if (!request.isListed) holdJob(job)
    else if (job.type === TRIP_TYPE_FOOD_DELIVERY) listJob({ ...job, status: ORDER_STATUS_ASSIGNED })
  }

  /** The job is his. What opens now opens beneath the popup, which then goes; he is led there also where it has closed. */
  function begin(): void {
    if (request.number) note(job, { number: request.number })
    hold()
    if (request.isListed && job.type !== TRIP_TYPE_FOOD_DELIVERY) readLists()
    comeBackForWork()
    if (request.isListed) (request.goToList ?? (() => leadToList(job.type)))()
    else if (!isBehindAnother(job) && !openKeptEnd()) openJob(job.type, request.record?.() ?? { id: job.id })
    leave()
  }

  // Refusing

  /** Somebody may have given him the job while it rang. Where the server cannot tell, its own time runs out. */
  async function refuseOffer(how: Refusal): Promise<void> {
    const told = isHis(job) ? undefined : await askStanding(job)
    if (!told || !store.getState().session.is_logged_in) return
    if (told.standing === 'his') begin()
    else if (told.standing === 'offered' || told.isGuess) request.reject(how, nothing, nothing)
  }

  /** The popup goes at once: whatever the server answers, and that may take a minute, the job is not his. */
  function refuse(how: Refusal, { isByPhone = how !== 'refused' } = {}): void {
    if (!take('refused')) return
    if (how === 'late') tellIfCounting()
    if (request.isBooked) giveBack(job, (...answers) => request.reject(how, ...answers), nothing)
    else if (isByPhone) refuseOffer(how)
    else request.reject(how, nothing, nothing)
    // It may be the first screen, and just opening.
    queueMicrotask(leave)
  }

  /** Until the server has answered, it has him on the job. Should he have to keep it, he reads why, and that it is his. */
  function giveJobBack(): void {
    if (hasLeft || read().answer) return
    write({ answer: 'refused' })
    giveBack(
      job,
      (...answers) => request.reject('refused', ...answers),
      isGone => (isGone ? leave() : write({ answer: undefined })),
    )
  }

  // Accepting

  function onAccept(): void {
    if (request.isAssigned) begin()
    else if (hasNoRoom()) {
      refuse('refused', { isByPhone: true })
      showErrorToast(Strings.hands_full)
    } else if (take('accepted')) {
      doubt(job)
      request.accept(() => follow({ standing: 'his' }), onAcceptFailed)
      if (!isOnTrip()) return
      const stop = startBeat(LONGEST_COVER, () => {
        stop()
        if (read().answer) close()
      })
    }
  }

  function onAcceptFailed(message?: string, errorCode?: number) {
    // Without a network nothing was sent.
    if (!message && errorCode === undefined) return follow({ standing: 'offered' })
    if (errorCode !== undefined && errorCode !== RIDE_ALREADY_ACCEPTED) return follow({ standing: 'lost' })
    // Who has the job may be he himself, by an accept whose reply was lost.
    isSomebodys = errorCode !== undefined
    if (isSomebodys) isTooLate = !isUnanswered
    else isUnanswered = true
    findOut()
  }

  const isInDoubt = () => isAcceptInDoubt(job)

  /** Asks the server until it has said so. Meanwhile the driver goes on with his work. */
  async function findOut(questions = 0, guesses = 0): Promise<void> {
    const told = await (request.read ?? (() => askStanding(job)))()
    if (told && (!told.isGuess || guesses === MOST_GUESSES)) return follow(told)
    close()
    const again = () => findOut(questions + 1, told ? guesses + 1 : guesses)
    const pause = pauseBefore(told ? guesses : Math.max(questions - QUICK_QUESTIONS, 0))
    const stop = startBeat(pause, () => {
      stop()
      onceOnline(() => (isInDoubt() ? again() : leave()))
    })
  }

  /** The server has told how the request stands. */
  function follow({ standing, record }: Told) {
    // It was called off while no popup listened.
    const isGone = isClosed && isOver(job)
    const isAnothers = isTooLate && !!record && !driverIn(record)
    if (standing === 'his' && !isGone && !isAnothers && !hasLeft) return begin()
    settle(job)
    if (standing === 'offered' && !isGone && !isSomebodys && (isInDoubt() || !isClosed)) return askAnew()
    if (standing === 'lost' || (isSomebodys && !isGone)) tellIfCounting()
    leave()
  }

  /** The server has not heard the accept, so the driver has not answered yet, and his time runs on. */
  function askAnew(): void {
    // It may have been offered again meanwhile.
    const latest = keptRequests().find(each => isSameJob(each.request, job))?.arrival ?? read().arrival
    write({ answer: undefined, arrival: latest })
    noteAccept(job, false)
    if (!isClosed) return
    const { isOnline } = store.getState().session
    if (request.isBooked || (isOnline && secondsLeftOf({ arrival: latest, timeOut: request.timeOut }) > 0))
      reopenPopup(popup)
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
    const { isAssigned, backWhenAssigned } = request
    if (!isAssigned) askConfirmationForReject()
    else if (backWhenAssigned === 'closes') leave()
    else if (backWhenAssigned) askIfSure(backWhenAssigned === 'asks to close' ? leave : giveJobBack)
  }

  // Opening and closing

  /** A cancellation that names no job may mean another. Of a job that is his, the on-trip screen asks the server. */
  async function isMeantByAll(): Promise<boolean> {
    if (isOwn() || isAnswered()) return false
    if (!isFromList(job)) return true
    const told = await askStanding(job)
    return told?.standing === 'lost' && !told.isGuess
  }

  const onCancelled = (notice: string) => async (event: JobEvent | undefined) => {
    const id = jobNamedBy(event, request.tripType)
    const isMeant = id === undefined ? await isMeantByAll() : isSameId(id, job.id)
    if (hasLeft || !isMeant) return
    const wasOpen = take('refused')
    // With another customer aboard he would take it for that one's word.
    const isMistakable = isAside(job)
    dropJob(job)
    leave()
    const { showCancellation = showFlashMessage } = request
    if (!isMistakable) showCancellation(notice)
    if (wasOpen && request.refusesCancelled) request.reject('closed', nothing, nothing)
  }

  function onOver(over: CurrentTrip): void {
    if (isSameJob(over, job) && !isOwn() && take('refused')) leave()
  }

  /** Unanswered it closes only for a newer request, or with the driver's session. */
  function onClosed(): void {
    isClosed = true
    silence()
    if (!isOwn() && store.getState().session.is_logged_in && take('refused')) refuseOffer('closed')
    if (!isInDoubt()) forgetRequest(job)
    endNotices(job, 'look')
  }

  return {
    screen,

    /** What is known of the job grows while it rings, as by its vehicle type, or once it is given to him. */
    update(drawn: RequestedJob): void {
      const wasHis = isOwn()
      request = drawn
      if (request.isAssigned && !wasHis) hold()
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
        isUnanswered = true
        findOut()
      } else if (hasNoRoom()) refuse('refused', { isByPhone: true })
      else if (request.isAssigned) hold()

      const listeners = Object.entries(request.cancellations).map(([key, text]) => [key, onCancelled(text)])
      const stopListening = listenToAll(popup.route.key, {
        ...Object.fromEntries(listeners),
        request_over: onOver,
      })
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
