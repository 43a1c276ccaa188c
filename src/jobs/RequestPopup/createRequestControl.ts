import { type Id, isSameId } from '#/base/ids'
import { ORDER_STATUS_ASSIGNED, STATUS_ACCEPTED, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { isSameJob } from '#/core/store/jobNames'
import { note } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import { goOnlineIfAtWork } from '#/live/channel/goOnlineForWork'
import {
  acceptJob,
  type OnFailure,
  type Outcome,
  resumeAccept,
  type SendAccept,
} from '#/live/inHand/acceptJob'
import {
  areHandsFull,
  dropJob,
  holdJob,
  isBehindAnother,
  isFromList,
  isHeld,
  isHis,
} from '#/live/inHand/heldJobs'
import { forgetRequest, keptRequests, reopenRequest } from '#/live/inHand/keptRequests'
import { isAskedFor, isLossKnown, noteHis } from '#/live/inHand/lastWord'
import { listJob } from '#/live/inHand/listedJobs'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { leadToList } from '#/live/inHand/ownLists'
import { giveBack, isAside, loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { askStanding } from '#/live/inHand/standing'
import { openJob, openKeptEnd } from '#/live/inHand/workScreens'
import { endJobNotices } from '#/live/notifications/notices'
import { Slack } from '#/net/reports/Slack'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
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
  accept: SendAccept
  /** Tells the server. */
  reject: (how: Refusal, onDone: () => void, onFailure: OnFailure) => void
  /** What the on-trip screen gets as `trip`; the id alone when absent. */
  record?: () => { id: Id }
  /** Where a listed job leads once it is accepted; to its list when absent. */
  goToList?: () => void
}

/** Milliseconds for which an accept without an answer may cover the job that runs. */
const LONGEST_COVER = 5000

const nothing = () => {}

/** How far a request has come. Only one that is given to him while it rings changes by more than this. */
type Phase =
  /** The driver has yet to answer, or to take note of what is his already. */
  | 'asking'
  /** He has accepted, and the phone does not know yet whether the job is his. */
  | 'accepting'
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
  const screen = createScreenState<State>({ arrival, phase: isAccepted ? 'accepting' : 'asking' })
  const popup = createPopup(route)
  let request = first
  /** The driver has accepted the job, and nobody has heard him. */
  let isCountedOn = isAccepted === false

  const goTo = (phase: Phase) => screen.write({ phase })
  const isIn = (...phases: Phase[]) => phases.includes(screen.read().phase)
  const isAnswered = () => request.isAssigned || !isIn('asking')
  const wish = () => ({ isForLater: request.isListed, number: request.number })
  const hasNoRoom = () => !request.isAssigned && !request.isListed && !isHeld(job) && areHandsFull()

  /** Ends the waiting, before anything is sent. False when the request was answered before: then nothing may be. */
  function answer(phase: 'accepting' | 'refusing'): boolean {
    if (isAnswered()) return false
    goTo(phase)
    popup.silence()
    if (phase === 'refusing') forgetRequest(job)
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

  /** From now on the phone has the job as his, though he may not have taken note of it yet. */
  function hold(): void {
    noteHis(job)
    if (!request.isListed) holdJob(job)
    else if (job.type === TRIP_TYPE_FOOD_DELIVERY) listJob({ ...job, status: ORDER_STATUS_ASSIGNED })
  }

  /** The job is his. What opens now opens beneath the popup, which then goes; he is led there also where it has closed. */
  function begin(): void {
    if (request.number) note(job, { number: request.number })
    const isOpenAlready = isHeld(job) && !popup.isOpen()
    hold()
    if (request.isListed && job.type !== TRIP_TYPE_FOOD_DELIVERY) readLists()
    goOnlineIfAtWork()
    if (request.isListed) (request.goToList ?? (() => leadToList(job.type)))()
    else if (!isBehindAnother(job)) {
      if (!isOpenAlready) openKeptEnd() || openJob(job.type, request.record?.() ?? { id: job.id })
    }
    // The driver has gone on with his work, and the next customer waits for him.
    else if (!popup.isOpen()) tellOfOwn('given', job)
    leave('his')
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
    if (how === 'late' && (isCountedOn || !popup.isOpen())) loseJob(job)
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
      follow(acceptJob(job, request.accept, { ...wish(), onSilence: popup.close }))
      if (!isOnTrip()) return
      const stop = startBackgroundTimer(LONGEST_COVER, () => {
        stop()
        if (!isIn('asking')) popup.close()
      })
    }
  }

  /** Nothing comes of an accept whose job was called off meanwhile. */
  async function follow(accept: Promise<Outcome | undefined>): Promise<void> {
    const { standing } = (await accept) ?? {}
    if (isIn('his', 'gone')) return
    if (standing === 'his') return begin()
    if (standing === 'offered') return askAnew()
    // What is refused before his eyes he knows.
    if (standing === 'lost' && !popup.isOpen()) loseJob(job)
    leave()
  }

  /**
   * The server has not heard the accept, so the driver has not answered yet, and his time runs on. It rings again: he may
   * look at the road by now, and believe that he has the job.
   */
  function askAnew(): void {
    isCountedOn = true
    // It may have been offered again meanwhile.
    const latest = keptRequests().find(each => isSameJob(each.request, job))?.arrival ?? screen.read().arrival
    screen.write({ phase: 'asking', arrival: latest })
    reopenRequest(job)
    const { isOnline } = store.getState().session
    if (popup.isOpen()) popup.ring()
    else if (isOnline && secondsLeftOf({ arrival: latest, timeOut: request.timeOut }) > 0) reopenPopup(route)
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
    if (!isAskedFor(job)) forgetRequest(job)
    endJobNotices(job, 'look')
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
      if (isIn('accepting')) {
        popup.silence()
        follow(resumeAccept(job, wish(), popup.close))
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
