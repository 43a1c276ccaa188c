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
import { isAside } from '#/live/inHand/parting'
import { openJob, openKeptEnd } from '#/live/inHand/workScreens'
import { endJobNotices } from '#/live/notifications/notices'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { showToast } from '#/ui/dialogs/toasts'

/** What a service says of its reminder. */
export type RemindedJob = {
  jobId: Id
  tripType: Service
  /** The server does not ask for an answer: the driver only takes note. */
  isNotice: boolean
  /** Before he closes a mere notice he is asked whether he is sure. */
  asksToClose?: boolean
  cancellations: Cancellations
  acknowledge?: () => void
  /** What the on-trip screen gets as `trip`; the id alone when absent. */
  record?: () => { id: Id }
}

/** Milliseconds for which a confirmation waits for the server's word before the driver sets out. */
const LONGEST_WAIT = 5000

/**
 * Reminds the driver of a booking, which is his. Once he has pressed OKAY, only his own no or the server's word gives it
 * back: he sets out, though nobody may have heard him yet.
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

  /** What opens now opens beneath the reminder, which then goes. */
  function setOut(): void {
    goOnlineIfAtWork()
    if (!isBehindAnother(job) && !openKeptEnd()) openJob(job.type, reminded.record?.() ?? { id: job.id })
    leave()
  }

  async function confirm() {
    if (screen.read().answer) return
    screen.write({ answer: 'accepted' })
    popup.silence()
    // A new start leads him on, too.
    holdJob(job)
    const isHeard = await within(LONGEST_WAIT, answerBooking(job, true))
    // It was called off before his eyes, or his session has ended.
    if (!popup.isOpen()) return
    if (isGone(job)) return leave()
    if (!isHeard) showToast(Strings.answer_is_kept)
    setOut()
  }

  /** Only the button takes a job in hand of which he is merely told. */
  function takeNote() {
    if (isBehindAnother(job)) return leave()
    holdJob(job)
    setOut()
  }

  /** By his no, or by letting the time run out that he sees. */
  function giveBack(): void {
    if (screen.read().answer) return
    screen.write({ answer: 'refused' })
    answerBooking(job, false)
    leave()
  }

  const askConfirmationForReject = () => {
    if (!screen.read().answer) popup.askIfSure(giveBack)
  }

  /** One that names no job may mean another. The server knows, and is asked for it elsewhere. */
  const onCancelled = (notice: string) => (event: JobEvent | undefined) => {
    const id = jobNamedBy(event, job.type)
    if (id === undefined || !isSameId(id, job.id)) return
    // With another customer aboard he would take it for that one's word.
    const isMistakable = isAside(job)
    dropJob(job)
    leave()
    if (!isMistakable) showToast(notice)
  }

  return {
    screen,
    popup,

    /** What is known of the job grows, as by its vehicle type. */
    update(drawn: RemindedJob): void {
      reminded = drawn
    },

    /** Returns the function that closes the reminder. */
    open(): () => void {
      const end = popup.open(reminded.cancellations, onCancelled)
      reminded.acknowledge?.()
      // Older versions kept the reminder with an answer that nobody had heard.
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
