import { type Id, isSameId } from '#/base/ids'
import { type Service, serviceFacts } from '#/config/codes/services'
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
import { areHandsFull, dropJob, holdJob, isAtJob, isFromList, isHeld, isHis } from '#/live/inHand/heldJobs'
import { forgetRequest, keptRequests, openRequestOf, reopenRequest } from '#/live/inHand/keptRequests'
import { hasAccepted, isAskedFor, isLossKnown, noteHis } from '#/live/inHand/lastWord'
import { leadToList } from '#/live/inHand/ownLists'
import { answerQuietly, giveBack, isAside, loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { askStanding, askUntilTold, mayBeOffered } from '#/live/inHand/standing'
import { openNewJob } from '#/live/inHand/workScreens'
import { endJobNotices } from '#/live/notifications/notices'
import { Slack } from '#/net/reports/Slack'
import { outlastingCalls } from '#/net/request/openCalls'
import { startBackgroundTimer } from '#/platform/backgroundTimer'
import { pause } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showErrorToast, showFlashMessage } from '#/ui/dialogs/toasts'
import type { Answer } from './AnswerButtons'
import { type Cancellations, createPopup } from './createPopup'
import { type PopupRoute, reopenPopup } from './popupRoute'
import { secondsLeftOf } from './useTimeToAnswer'

/** How a request ends if it is not accepted: the driver refuses it, his time runs out, or its screen closes. */
export type Refusal = 'refused' | 'late' | 'closed'

/** What a service says about the job of its request. */
export type RequestedJob = {
  jobId: Id
  tripType: Service
  /** The number by which the driver knows the job. */
  number?: Id
  /** The seconds that the driver has to answer, 30 by default. */
  timeOut?: Numeric
  /** The job is the driver's already, and he only takes note of it. */
  isAssigned: boolean
  /** The job is booked: it joins the driver's list, and he need not begin it yet. */
  isForLater?: boolean
  /** Whether the driver can give back a job that is already his, by the back button. */
  mayGiveBack?: boolean
  /** Whether the operators are told of a request that opens with no time left to answer. */
  reportsTimerZero?: boolean
  cancellations: Cancellations
  /** Shows the text of a cancellation. By default it is a banner. */
  showCancellation?: (text: string) => void
  /** Whether the server also wants a refusal if the job was cancelled before the driver had answered. */
  refusesCancelled?: boolean
  acknowledge?: () => void
  /** Tells the server that the driver accepts the job. */
  accept: SendAccept
  /** Tells the server that the job is refused. */
  reject: (how: Refusal, onDone: () => void, onFailure: OnFailure) => void
  /** What the on-trip screen gets as `trip`. By default that is only the id. */
  record?: () => { id: Id }
  /** Opens what follows once a booked job is accepted. By default that is its list. */
  openBookings?: () => void
}

/** The milliseconds for which the popup may cover a running job while the accept has no answer. */
const LONGEST_COVER = 5000

const nothing = () => {}

/** How far a request has come. Apart from this, `isAssigned` may become true while it rings. */
type Phase =
  /** The driver has not answered yet, or has not taken note of a job that is already his. */
  | 'asking'
  /** The driver has accepted, and the phone does not know yet whether the job is his. */
  | 'accepting'
  /** The driver has refused, or his time is up. */
  | 'refusing'
  /** The job is the driver's. Nothing that still comes about this request changes that. */
  | 'his'
  /** The job is not the driver's. Nothing that still comes about this request changes that, either. */
  | 'gone'

/** The answer that the buttons show in each phase. Once there is one, they cannot be pressed any more. */
export const answers: Record<Phase, Answer | undefined> = {
  asking: undefined,
  accepting: 'accepted',
  refusing: 'refused',
  his: 'accepted',
  gone: 'refused',
}

type State = {
  phase: Phase
  /** When the driver's time to answer began, in milliseconds since the epoch. */
  arrival: number
}

/**
 * Carries one request from its ring to its end. It gets one answer, from the driver or for him, before his time is up.
 * By itself the phone refuses only what may still be offered, never a job that is the driver's or that he has accepted.
 */
export function createRequestControl(route: PopupRoute, first: RequestedJob) {
  const { accepted: status } = serviceFacts[first.tripType]
  const job = { id: first.jobId, status, type: first.tripType }
  const { arrival = store.getState().trip.newTripTimestamp, isAccepted } =
    keptRequests().findLast(each => isSameJob(each.request, job)) ?? {}
  const screen = createScreenState<State>({ arrival, phase: isAccepted ? 'accepting' : 'asking' })
  const popup = createPopup(route)
  const driver = store.getState().session.user?.id
  let request = first
  /** The driver has accepted the job, maybe before a reload. He may believe that he has it, though it rings again. */
  const isCountedOn = () => isAccepted !== undefined || hasAccepted(job)

  const goTo = (phase: Phase) => screen.write({ phase })
  const isIn = (...phases: Phase[]) => phases.includes(screen.read().phase)
  const isAnswered = () => request.isAssigned || !isIn('asking')
  const wish = () => ({ isForLater: request.isForLater, number: request.number })
  /** Whether the driver to whom the request came is still signed in. Another one must hear nothing of it. */
  const isStillHere = () => {
    const { session } = store.getState()
    return session.is_logged_in && isSameId(session.user?.id, driver)
  }
  /** An order or a load waits in its list, and a booking for its time. */
  const hasNoRoom = () =>
    !request.isAssigned && !request.isForLater && !isFromList(job) && !isHeld(job) && areHandsFull()

  /** Notes the answer and stops the ring. False if there was an answer before: then nothing may be sent. */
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

  /** Leaves a moment later, because the popup may be the first screen and still be opening. */
  const leaveSoon = () => queueMicrotask(leave)

  /** From now on the phone has the job as the driver's, though he may not have taken note of it yet. */
  function hold(): void {
    if (request.number) note(job, { number: request.number })
    noteHis(job)
    if (!request.isForLater) holdJob(job)
  }

  /** The job is the driver's. What follows opens beneath the popup, or without it if it has closed already. */
  function begin(): void {
    const isOpenAlready = isHeld(job) && !popup.isOpen()
    hold()
    if (request.isForLater) readLists()
    goOnlineIfAtWork()
    if (request.isForLater) (request.openBookings ?? (() => leadToList(job.type)))()
    else openNewJob(job, { record: request.record?.(), isOpenAlready, hasGoneOn: !popup.isOpen() })
    leave('his')
  }

  // Refusing

  function reject(how: Refusal): void {
    answerQuietly(job)
    request.reject(how, nothing, nothing)
  }

  /**
   * Somebody may have given the driver the job while it rang, so the phone refuses it only if it may still be offered. If
   * the server does not answer, nothing is sent, and its own time for the request runs out.
   */
  async function refuseOffer(how: Refusal): Promise<void> {
    const told = isHis(job) ? undefined : await askStanding(job)
    if (!told || !isStillHere()) return
    if (told.standing === 'his') begin()
    else if (mayBeOffered(told) || told.isGuess) reject(how)
  }

  /**
   * The popup has closed without an answer, but the driver has accepted the request before. The server may still act on
   * that, so the phone refuses nothing. He reads that the job is lost only once it is: while his time runs, the server may
   * still offer it to him, though a newer request has taken its place.
   */
  async function awaitAccept(): Promise<void> {
    const ask = async () => (isHis(job) ? undefined : await askUntilTold(job))
    await Promise.all(outlastingCalls(job.id))
    let told = await ask()
    const left = secondsLeftOf({ arrival: screen.read().arrival, timeOut: request.timeOut })
    if (told && mayBeOffered(told) && left > 0) {
      await pause(left * 1000)
      told = await ask()
    }
    if (!isStillHere() || openRequestOf(job)) return
    // Others may have found it out meanwhile.
    if (isHis(job) || told?.standing === 'his') begin()
    else loseJob(job)
  }

  /** The request ends without an answer of the driver. */
  const endUnanswered = (how: Refusal) => (isCountedOn() ? awaitAccept() : refuseOffer(how))

  /** The popup closes at once. The server may take long to answer, and the driver need not wait for that. */
  function refuse(how: Refusal, { isByPhone = how !== 'refused' } = {}): void {
    if (!answer('refusing')) return
    if (how === 'late') endUnanswered(how)
    else if (isByPhone) refuseOffer(how)
    else reject(how)
    leaveSoon()
  }

  /**
   * The driver gives back a job that is already his. He has it until the server has answered, so the popup stays open.
   * If he has to keep the job, he reads why, and the popup still shows it as his.
   */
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
      answerQuietly(job)
      follow(acceptJob(job, request.accept, { ...wish(), onSilence: popup.close }))
      if (!isAtJob()) return
      const stop = startBackgroundTimer(LONGEST_COVER, () => {
        stop()
        if (!isIn('asking')) popup.close()
      })
    }
  }

  /** Acts on the server's answer, unless the request was settled before it came, as by a cancellation. */
  async function follow(accept: Promise<Outcome | undefined>): Promise<void> {
    const { standing } = (await accept) ?? {}
    if (isIn('his', 'gone')) return
    if (standing === 'his') return begin()
    if (standing === 'offered') return askAnew()
    // If the popup is still open, the driver sees for himself that he has not got the job.
    if (standing === 'lost' && !popup.isOpen()) loseJob(job)
    leave()
  }

  /**
   * The server has not heard the accept, so the request still has no answer and the driver's time runs on. It rings
   * again, because he may be looking at the road and believe that he has the job.
   */
  function askAnew(): void {
    // The job may have been offered again meanwhile, with a new time to answer.
    const latest = keptRequests().find(each => isSameJob(each.request, job))?.arrival ?? screen.read().arrival
    screen.write({ phase: 'asking', arrival: latest })
    reopenRequest(job)
    const { isOnline } = store.getState().session
    if (popup.isOpen()) popup.ring()
    else if (isOnline && secondsLeftOf({ arrival: latest, timeOut: request.timeOut }) > 0) reopenPopup(route)
    else refuse('late')
  }

  /** While it rings again, the server may have heard the first accept. No message would tell that. */
  async function lookAgain(): Promise<void> {
    if (!isCountedOn() || !isIn('asking')) return
    const told = await askStanding(job)
    if (told?.standing === 'his' && isIn('asking', 'accepting')) begin()
  }

  function askConfirmationForReject(): void {
    if (!isAnswered()) popup.askIfSure(() => refuse('refused'))
  }

  // Opening and closing

  /**
   * Whether a cancellation that names no job means this one. There may be several orders or loads, so for those the
   * server is asked. For a job that is already the driver's, the on-trip screen asks it.
   */
  async function isMeantWithoutId(): Promise<boolean> {
    if (isAnswered()) return false
    if (!isFromList(job)) return true
    const told = await askStanding(job)
    return told?.standing === 'lost' && !told.isGuess
  }

  const onCancelled = (notice: string) => async (event: JobEvent | undefined) => {
    const id = jobNamedBy(event, request.tripType)
    const isMeant = id === undefined ? await isMeantWithoutId() : isSameId(id, job.id)
    if (isIn('his', 'gone') || !isMeant) return
    const wasUnanswered = answer('refusing')
    // A driver who is working on another job would think that the running job was cancelled.
    const isMistakable = isAside(job)
    // If he counts on the job already, a notice tells him by its number. One that he was given may have put another down.
    if (request.isAssigned || (isMistakable && isAskedFor(job)))
      loseJob(job, { reason: notice, isCountedOn: true })
    else dropJob(job)
    leave()
    const { showCancellation = showFlashMessage } = request
    if (!isMistakable) showCancellation(notice)
    if (wasUnanswered && request.refusesCancelled) reject('closed')
  }

  function onOver(over: CurrentTrip): void {
    if (isSameJob(over, job) && answer('refusing')) leave()
  }

  /** A popup without an answer closes only because a newer request opens or the driver's session ends. */
  function onClosed(): void {
    if (isStillHere() && answer('refusing')) endUnanswered('closed')
    if (!isAskedFor(job)) forgetRequest(job)
    endJobNotices(job, 'look')
  }

  return {
    screen,
    popup,

    /** To be called when more is known of the job, such as its vehicle type, or that the driver was given it. */
    update(drawn: RequestedJob): void {
      const wasHis = request.isAssigned
      request = drawn
      if (request.isAssigned && !wasHis) hold()
    },

    /** Returns the function that closes the popup. */
    open(): () => void {
      const end = popup.open(request.cancellations, onCancelled, {
        request_over: onOver,
        catch_up: lookAgain,
      })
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
