import { type Id, isSameId } from '#/base/ids'
import { within } from '#/base/within'
import { STATUS_ACCEPTED } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { type JobEvent, jobNamedBy } from '#/jobs/concernsJob'
import type { Answer } from '#/jobs/RequestPopup/AnswerButtons'
import { type Cancellations, createPopup } from '#/jobs/RequestPopup/createPopup'
import type { PopupRoute } from '#/jobs/RequestPopup/popupRoute'
import { goOnlineIfAtWork } from '#/live/channel/goOnlineForWork'
import { answerBooking } from '#/live/inHand/answerBooking'
import { dropJob, holdJob, isBehindAnother } from '#/live/inHand/heldJobs'
import { forgetRequest, keptRequests } from '#/live/inHand/keptRequests'
import { isGone } from '#/live/inHand/lastWord'
import { isAside, loseJob } from '#/live/inHand/parting'
import { openNewJob } from '#/live/inHand/workScreens'
import { endJobNotices } from '#/live/notifications/notices'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showToast } from '#/ui/dialogs/toasts'

/** What a service says about the job of its reminder. */
export type RemindedJob = {
  jobId: Id
  tripType: Service
  /** The server expects no answer: the driver only takes note. */
  isNotice: boolean
  /** Whether the driver is asked if he is sure before he closes a reminder that needs no answer. */
  asksToClose?: boolean
  cancellations: Cancellations
  acknowledge?: () => void
  /** What the on-trip screen gets as `trip`. By default that is only the id. */
  record?: () => { id: Id }
}

/** Milliseconds to wait for the server's answer to the confirmation. After that the job opens without it. */
const LONGEST_WAIT = 5000

/**
 * Reminds the driver of a booking that is already his. Once he has pressed OKAY, it stays his until he gives it back or
 * the server takes it. So he can begin even if the server has not heard his answer yet.
 */
export function createReminderControl(route: PopupRoute, first: RemindedJob) {
  const job = { id: first.jobId, status: STATUS_ACCEPTED, type: first.tripType }
  const screen = createScreenState<{ answer?: Answer }>({})
  const popup = createPopup(route)
  let reminded = first

  function leave(): void {
    popup.silence()
    forgetRequest(job)
    popup.close()
  }

  /** Opens the job beneath the reminder, and then closes the reminder. */
  function setOut(): void {
    goOnlineIfAtWork()
    openNewJob(job, { record: reminded.record?.() })
    leave()
  }

  async function confirm() {
    if (screen.read().answer) return
    screen.write({ answer: 'accepted' })
    popup.silence()
    // The phone keeps the job from now on, so that it also opens if the application is started anew.
    holdJob(job)
    const isHeard = await within(LONGEST_WAIT, answerBooking(job, true))
    // The reminder has closed meanwhile: the job was cancelled while the driver looked on, or his session has ended.
    if (!popup.isOpen()) return
    if (isGone(job)) return leave()
    if (!isHeard) showToast(Strings.answer_is_kept)
    setOut()
  }

  /** For a reminder that needs no answer. The phone takes the job in hand only if the driver presses the button. */
  function takeNote() {
    if (isBehindAnother(job)) return leave()
    holdJob(job)
    setOut()
  }

  /** The driver refuses the booking, or lets the time run out while he sees the reminder. */
  function giveBack(): void {
    if (screen.read().answer) return
    screen.write({ answer: 'refused' })
    answerBooking(job, false)
    leave()
  }

  const askConfirmationForReject = () => {
    if (!screen.read().answer) popup.askIfSure(giveBack)
  }

  /** A cancellation that names no job may mean another one. Other code asks the server about that. */
  const onCancelled = (notice: string) => (event: JobEvent | undefined) => {
    const id = jobNamedBy(event, job.type)
    if (id === undefined || !isSameId(id, job.id)) return
    // A driver who is working on another job would think that the running job was cancelled. So a notice tells him, which
    // names this one.
    const isMistakable = isAside(job)
    if (isMistakable) loseJob(job, { reason: notice, isCountedOn: true })
    else dropJob(job)
    leave()
    if (!isMistakable) showToast(notice)
  }

  return {
    screen,
    popup,

    /** To be called when more is known of the job, such as its vehicle type. */
    update(drawn: RemindedJob): void {
      reminded = drawn
    },

    /** Returns the function that closes the reminder. */
    open(): () => void {
      const end = popup.open(reminded.cancellations, onCancelled)
      reminded.acknowledge?.()
      // Older versions of the application kept the reminder with a confirmation that the server had not heard.
      if (keptRequests().some(({ request, isAccepted }) => !!isAccepted && isSameJob(request, job))) confirm()
      return () => {
        end()
        forgetRequest(job)
        endJobNotices(job, 'look')
      }
    },

    onTimeUp: giveBack,
    onAccept: () => (reminded.isNotice ? takeNote() : confirm()),
    onBack(): void {
      if (!reminded.isNotice) askConfirmationForReject()
      else if (reminded.asksToClose) popup.askIfSure(leave)
      else leave()
    },
    askConfirmationForReject,
  }
}
