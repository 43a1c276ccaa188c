import { type Id, isSameId } from '#/base/ids'
import { within } from '#/base/within'
import {
  ORDER_STATUS_ASSIGNED,
  RIDE_ALREADY_ACCEPTED,
  STATUS_ACCEPTED,
  TRIP_TYPE_FOOD_DELIVERY,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { isSameJob } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { store, until } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { comeBackForWork } from '#/live/channel/goOnlineForWork'
import {
  areHandsFull,
  dropJob,
  holdJob,
  isBehindAnother,
  isFromList,
  isHeld,
  isHis,
  isPromisedLater,
} from '#/live/inHand/heldJobs'
import { forgetRequest, isAcceptInDoubt, keptRequests, noteAccept } from '#/live/inHand/keptRequests'
import { askFor, hearAnswer, isGone, isLossKnown } from '#/live/inHand/lastWord'
import { listJob } from '#/live/inHand/listedJobs'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { leadToList } from '#/live/inHand/ownLists'
import { giveBack, isAside, loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { openJob, openKeptEnd } from '#/live/inHand/returnToWork'
import { askStanding, driverIn, type Told } from '#/live/inHand/standing'
import { endNotices } from '#/live/notifications/notices'
import { Slack } from '#/net/reports/Slack'
import { startBeat } from '#/platform/backgroundTimer'
import { onceOnline, pauseBefore } from '#/platform/reachability'
import { isOnTrip } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showErrorToast, showFlashMessage } from '#/ui/dialogs/toasts'
import type { Answer } from './AnswerButtons'
import { type Cancellations, createPopup } from './createPopup'
import { type PopupRoute, reopenPopup } from './popupRoute'
import { secondsLeftOf } from './useCountdown'

/** How a request ends without an accept: by the driver, at the end of his time, or with its screen. */
export type Refusal = 'refused' | 'late' | 'closed'

/** A failure without a code is one without the server's word, and so is any while it is under maintenance. */
type OnFailure = (message?: string, errorCode?: number, isUnderMaintenance?: boolean) => void

/** What a service says of its request. */
export type RequestedJob = {
  jobId: Id
  tripType: Service
  /** By which the driver knows it. */
  number?: Id
  /** Seconds that the driver has to answer; 30 when absent. */
  timeOut?: Numeric
  /** The job is his already, and he only takes note of it. */
  isAssigned: boolean
  /** It joins a list and does not become the job in hand: one booked for later, or one order of several. */
  isListed?: boolean
  /** By the back button he may give back what is his already. */
  mayGiveBack?: boolean
  /** The operators hear of a request that opens with no time left. */
  reportsTimerZero?: boolean
  cancellations: Cancellations
  /** Shows the text of a cancellation; the banner when absent. */
  showCancellation?: (text: string) => void
  /** The server expects to hear that the popup has closed unanswered also when a cancellation closed it. */
  refusesCancelled?: boolean
  acknowledge?: () => void
  /** Tells the server. */
  accept: (onAccepted: () => void, onFailure: OnFailure) => void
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
/** Milliseconds for which an accept without an answer may cover the job that runs, or keep a later one waiting. */
const LONGEST_COVER = 5000

const nothing = () => {}

/** How far a request has come. Only one that is given to him while it rings changes by more than this. */
type Phase =
  /** The driver has yet to answer, or to take note of what is his already. */
  | 'asking'
  /** He has accepted, and the reply is on its way. */
  | 'accepting'
  /** The reply got lost: he may count on the job. */
  | 'in askFor'
  /** Somebody had the job as he accepted it. A record that still shows it as open is older than that. */
  | 'too late'
  /** He has said no, or his time is up. */
  | 'refusing'
  /** Settled, whatever is still heard of the request: the job is his, */
  | 'his'
  /** or not. */
  | 'gone'

/** What his buttons show of it. They are dead once there is an answer. */
export const answers: Record<Phase, Answer | undefined> = {
  asking: undefined,
  accepting: 'accepted',
  'in askFor': 'accepted',
  'too late': 'accepted',
  refusing: 'refused',
  his: 'accepted',
  gone: 'refused',
}

type State = {
  phase: Phase
  /** Milliseconds since the epoch: his time to answer runs from then on. */
  arrival: number
}

/**
 * Carries one request from its ring to its end: one answer, by the driver or for him, before his time is up. By itself the
 * phone refuses only what is still an offer by the server's word, never a job that is his.
 */
export function createRequestControl(route: PopupRoute, first: RequestedJob) {
  const job = { id: first.jobId, status: STATUS_ACCEPTED, type: first.tripType }
  const { arrival = store.getState().trip.newTripTimestamp, isAccepted } =
    keptRequests().findLast(each => isSameJob(each.request, job)) ?? {}
  const screen = createScreenState<State>({ arrival, phase: isAccepted ? 'in askFor' : 'asking' })
  const popup = createPopup(route)
  let request = first

  const goTo = (phase: Phase) => screen.write({ phase })
  const isIn = (...phases: Phase[]) => phases.includes(screen.read().phase)
  const isAnswered = () => request.isAssigned || !isIn('asking')
  const isInDoubt = () => isAcceptInDoubt(job)
  const hasNoRoom = () => !request.isAssigned && !request.isListed && !isHeld(job) && areHandsFull()

  /** Ends the waiting, before anything is sent. False when the request was answered before: then nothing may be. */
  function answer(phase: 'accepting' | 'refusing'): boolean {
    if (isAnswered()) return false
    goTo(phase)
    popup.silence()
    if (phase === 'refusing') forgetRequest(job)
    else noteAccept(job, true, request.isListed)
    return true
  }

  // Leaving

  function leave(phase: 'his' | 'gone' = 'gone'): void {
    if (isIn('his', 'gone')) return
    goTo(phase)
    popup.silence()
    forgetRequest(job)
    popup.close()
  }

  /** For a popup that may be the first screen, and just opening. */
  const leaveSoon = () => queueMicrotask(leave)

  /** The job is not to be his. What was called off before his eyes he knows. */
  function tellIfCounting(): void {
    if (isIn('in askFor') || !popup.isOpen()) loseJob(job)
  }

  /** From now on the phone has the job as his, though he may not have taken note of it yet. */
  function hold(): void {
    hearAnswer(job)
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
    else if (!isBehindAnother(job)) openKeptEnd() || openJob(job.type, request.record?.() ?? { id: job.id })
    // He has gone on with his work, and somebody waits for him beside it.
    else if (!popup.isOpen()) tellOfOwn('given', job)
    leave('his')
  }

  /** He drives first to whom he has promised it first, though that answer may come later. */
  async function beginInTurn(): Promise<void> {
    if (!isPromisedLater(job)) return begin()
    await within(
      LONGEST_COVER,
      until(() => !isPromisedLater(job)),
    )
    // It may have been called off meanwhile.
    if (isInDoubt()) begin()
    else leave()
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
    if (!answer('refusing')) return
    if (how === 'late') tellIfCounting()
    if (isByPhone) refuseOffer(how)
    else request.reject(how, nothing, nothing)
    leaveSoon()
  }

  /** Until the server has answered, it has him on the job. Should he have to keep it, he reads why, and that it is his. */
  function giveJobBack(): void {
    if (!isIn('asking')) return
    goTo('refusing')
    giveBack(
      job,
      (...ends) => request.reject('refused', ...ends),
      isGone => (isGone ? leave() : goTo('asking')),
    )
  }

  // Accepting

  function onAccept(): void {
    if (request.isAssigned) begin()
    else if (hasNoRoom()) {
      refuse('refused', { isByPhone: true })
      showErrorToast(Strings.hands_full)
    } else if (answer('accepting')) {
      askFor(job)
      request.accept(() => follow({ standing: 'his' }), onAcceptFailed)
      if (!isOnTrip()) return
      const stop = startBeat(LONGEST_COVER, () => {
        stop()
        if (!isIn('asking')) popup.close()
      })
    }
  }

  function onAcceptFailed(message?: string, code?: number, isUnderMaintenance?: boolean) {
    const errorCode = isUnderMaintenance ? undefined : code
    // Without a network nothing was sent.
    if (!message && errorCode === undefined) return follow({ standing: 'offered' })
    if (errorCode !== undefined && errorCode !== RIDE_ALREADY_ACCEPTED) return follow({ standing: 'lost' })
    if (!isIn('accepting')) return hearAnswer(job)
    goTo(errorCode === undefined ? 'in askFor' : 'too late')
    findOut()
  }

  /** Asks the server until it has said so. Meanwhile the driver goes on with his work. */
  async function findOut(questions = 0, guesses = 0): Promise<void> {
    const told = await askStanding(job)
    if (told && (!told.isGuess || guesses === MOST_GUESSES)) return follow(told)
    popup.close()
    const again = () => findOut(questions + 1, told ? guesses + 1 : guesses)
    const pause = pauseBefore(told ? guesses : Math.max(questions - QUICK_QUESTIONS, 0))
    const stop = startBeat(pause, () => {
      stop()
      onceOnline(() => (isInDoubt() ? again() : leave()))
    })
  }

  /** The server has told how the request stands. */
  function follow({ standing, record }: Told) {
    hearAnswer(job, standing !== 'his')
    if (isIn('his', 'gone')) return
    // It was called off while no popup listened.
    if (!popup.isOpen() && isGone(job)) return leave()
    const isTooLate = isIn('too late')
    if (standing === 'his' && !(isTooLate && record && !driverIn(record))) return beginInTurn()
    if (standing === 'offered' && !isTooLate && (isInDoubt() || popup.isOpen())) return askAnew()
    if (standing === 'lost' || isTooLate) tellIfCounting()
    leave()
  }

  /** The server has not heard the accept, so the driver has not answered yet, and his time runs on. */
  function askAnew(): void {
    // It may have been offered again meanwhile.
    const latest = keptRequests().find(each => isSameJob(each.request, job))?.arrival ?? screen.read().arrival
    screen.write({ phase: 'asking', arrival: latest })
    noteAccept(job, false)
    if (popup.isOpen()) return
    const { isOnline } = store.getState().session
    if (isOnline && secondsLeftOf({ arrival: latest, timeOut: request.timeOut }) > 0) reopenPopup(route)
    else refuse('late')
  }

  function askConfirmationForReject(): void {
    if (!isAnswered()) popup.askIfSure(() => refuse('refused'))
  }

  // Opening and closing

  /** A cancellation that names no job may mean another. Of a job that is his, the on-trip screen asks the server. */
  async function isMeantByAll(): Promise<boolean> {
    if (isAnswered()) return false
    if (!isFromList(job)) return true
    const told = await askStanding(job)
    return told?.standing === 'lost' && !told.isGuess
  }

  const onCancelled = (notice: string) => async (event: JobEvent | undefined) => {
    const id = jobNamedBy(event, request.tripType)
    const isMeant = id === undefined ? await isMeantByAll() : isSameId(id, job.id)
    if (isIn('his', 'gone') || !isMeant) return
    const wasOpen = answer('refusing')
    // With another customer aboard he would take it for that one's word.
    const isMistakable = isAside(job)
    dropJob(job)
    leave()
    const { showCancellation = showFlashMessage } = request
    if (!isMistakable) showCancellation(notice)
    if (wasOpen && request.refusesCancelled) request.reject('closed', nothing, nothing)
  }

  function onOver(over: CurrentTrip): void {
    if (isSameJob(over, job) && answer('refusing')) leave()
  }

  /** Unanswered it closes only for a newer request, or with the driver's session. */
  function onClosed(): void {
    if (store.getState().session.is_logged_in && answer('refusing')) refuseOffer('closed')
    if (!isInDoubt()) forgetRequest(job)
    endNotices(job, 'look')
  }

  return {
    screen,
    popup,

    /** What is known of the job grows while it rings, as by its vehicle type, or once it is given to him. */
    update(drawn: RequestedJob): void {
      const wasHis = request.isAssigned
      request = drawn
      if (request.isAssigned && !wasHis) hold()
    },

    /** Returns the function that closes the popup. */
    open(): () => void {
      const end = popup.open(request.cancellations, onCancelled, { request_over: onOver })
      if (request.reportsTimerZero && secondsLeftOf({ arrival, timeOut: request.timeOut }) === 0)
        Slack.postRequestTimerZero(job.id, job.type)
      request.acknowledge?.()
      if (isIn('in askFor')) {
        popup.silence()
        askFor(job)
        findOut()
      } else if (isLossKnown(job)) leaveSoon()
      else if (hasNoRoom()) refuse('refused', { isByPhone: true })
      else if (request.isAssigned) hold()
      return () => {
        end()
        onClosed()
      }
    },

    onTimeUp: () => refuse('late'),
    onAccept,
    onBack(): void {
      if (!request.isAssigned) askConfirmationForReject()
      else if (request.mayGiveBack) popup.askIfSure(giveJobBack)
    },
    rejectRequest: () => refuse('refused'),
    askConfirmationForReject,
  }
}
