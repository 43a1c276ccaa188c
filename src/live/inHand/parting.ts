import { RIDE_ALREADY_CANCELED, TRIP_TYPE_NORMAL, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { presentWait } from '#/core/navigation/asker'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { numberOf, tell } from '#/live/notifications/notices'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { Strings } from '#/strings/Strings'
import { dropJob, isFromList, isLeftForHome, jobInFront, waitsForTurn } from './heldJobs'
import { forgetKnownLoss, hasAccepted, isAskedFor, noteKnownLoss, takeSilentLoss, wordOn } from './lastWord'
import { dueJobs, isListed } from './listedJobs'
import { askStanding } from './standing'

// The driver can part with an unfinished job in two ways: somebody takes it from him (`loseJob`), or he gives it back
// (`giveBack`).

/** Whether a job carries a passenger. Of all others the driver reads as of deliveries. */
const isRide = ({ type }: JobName): boolean => type === TRIP_TYPE_NORMAL || type === TRIP_TYPE_RENTAL

/** Whether another job has the driver's screen. At his home he can tell a ride from the order that he has left there. */
export function isBeneath(job: JobName): boolean {
  const front = jobInFront()
  return !!front && !isSameJob(front, job) && !(isRide(job) && isLeftForHome(front))
}

/**
 * Whether the driver would think that news of this job concerns another one: the one that has his screen, or an order or a
 * load that waits in his list. He can tell a ride from those, but not the order or the parcel of somebody else.
 */
export function isAside(job: JobName): boolean {
  const isMistakable = !isRide(job) && !isSameJob(jobInFront(), job)
  return isBeneath(job) || (isMistakable && dueJobs().some(each => isFromList(each) && !isSameJob(each, job)))
}

type Loss = {
  /** The text that says why the job is lost, if that is known. */
  reason?: string
  isSilent?: boolean
  /** The driver counts on the job, even if the phone has not heard before that it is his. */
  isCountedOn?: boolean
}

/**
 * Shows a notice that the job is lost. It says why, unless the job has no number and the driver works on another one: he
 * would think that the reason concerns the running job.
 */
function showLoss(job: JobName, { reason, isCountedOn }: Loss): void {
  // A booking that he has just accepted may be in no list yet.
  const isJustAccepted = isAskedFor(job) || (wordOn(job) === 'his' && hasAccepted(job))
  const isHis = isJustAccepted || waitsForTurn(job) || isListed(job)
  // The driver neither had this job nor counted on it. While he works on another one, he need not read of it. Only
  // live events tell of such a job, and they always give a reason.
  if (reason && isAside(job) && !isHis && !isCountedOn) return
  const hasNumber = !!numberOf(job)
  const unexplained = hasNumber ? Strings.this_job_lost : Strings.job_lost
  const isClear = hasNumber || !isAside(job)
  tell({ topic: 'lost', job, message: (isClear && reason) || unexplained })
}

/**
 * Tells the driver on his screen why he no longer has a job. If another one has the screen by now, he would take this for
 * news of that: then only the notice tells him, which names the job.
 */
export function sayOnScreen(job: JobName, text: string, show: (text: string) => void): void {
  if (!isBeneath(job)) show(text)
}

/** The same for what the server may say against the answer to a request that is sent next. */
export function answerQuietly(job: JobName): void {
  presentWait().isQuiet = () => isBeneath(job)
}

/**
 * Somebody has taken the job from the driver. The phone drops it and tells him once, however often it hears of the
 * loss. He gets a notice and a beep, because he may be looking at another application for his navigation.
 */
export function loseJob(job: JobName, loss: Loss = {}): void {
  const isUnheard = takeSilentLoss(job)
  const isNews = noteKnownLoss(job)
  if (isNews) showLoss(job, loss)
  if ((isNews || isUnheard) && !loss.isSilent) RequestSoundPlayer.playSound(CANCEL_SOUND)
  if (job.id !== undefined) dropJob(job)
}

type OnFailure = (message?: string, errorCode?: number) => void

/**
 * The driver gives the job back. It stays his until the server has agreed. If no answer comes, the job's record tells
 * whether the server has. `onEnd` is called with whether the job is gone, and if not, with the reason.
 */
export function giveBack(
  job: JobName,
  send: (onDone: () => void, onFailure: OnFailure) => void,
  onEnd: (isGone: boolean, ...failure: Parameters<OnFailure>) => void,
): void {
  // The driver asks for this himself. So he gets no notice if the phone hears of the loss before the reply comes.
  noteKnownLoss(job)
  function leave(): void {
    dropJob(job)
    onEnd(true)
  }
  send(leave, async (message, errorCode) => {
    if (errorCode === RIDE_ALREADY_CANCELED) return leave()
    // If there is no message, the phone has no network and has sent nothing.
    const mayBeGone = !!message && errorCode === undefined
    const told = mayBeGone ? await askStanding(job) : undefined
    if (told && told.standing !== 'his') return leave()
    // A slow server may still do what he has asked for.
    if (mayBeGone) noteKnownLoss(job)
    else forgetKnownLoss(job)
    onEnd(false, message, errorCode)
  })
}
