import { RIDE_ALREADY_CANCELED } from '#/config/codes/Constants'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { numberOf, tell } from '#/live/notifications/notices'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { dropJob } from './heldJobs'
import { forgetKnownLoss, noteKnownLoss, takeSilentLoss } from './lastWord'
import { isListed } from './listedJobs'
import { askStanding } from './standing'

// There are two ways to part with a job that is not done: somebody has taken it from the driver, or he gives it back.

/** Whether the driver works on another job just now: he must not take the news for that one's. */
export const isAside = (job: JobName): boolean =>
  isOnTrip() && !isSameJob(store.getState().trip.currentTrip, job)

/** Of a job that has a number he reads why it is lost. Without one he would take the news for that of the job in hand. */
function showLoss(job: JobName, words?: StringKey): void {
  const isWaiting = isSameJob(store.getState().trip.nextTrip, job) || isListed(job)
  // He may come upon it again while he drives the next rider.
  if (words && isAside(job) && !isWaiting) return
  const hasNumber = !!numberOf(job)
  const unexplained = hasNumber ? Strings.this_job_lost : Strings.job_lost
  const isClear = hasNumber || !isAside(job)
  tell({ topic: 'lost', job, message: words && isClear ? Strings[words] : unexplained })
}

type Loss = {
  /** Why the job is lost, where that is known. */
  words?: StringKey
  isSilent?: boolean
}

/**
 * Somebody has taken the job from the driver: the phone forgets it, and tells him once, whether that was heard live, found
 * out by asking, or missed. He may have his navigation before him, so no message on the page will do.
 */
export function loseJob(job: JobName, { words, isSilent }: Loss = {}): void {
  const isUnheard = takeSilentLoss(job)
  const isNews = noteKnownLoss(job)
  if (isNews) showLoss(job, words)
  if ((isNews || isUnheard) && !isSilent) RequestSoundPlayer.playSound(CANCEL_SOUND)
  if (job.id !== undefined) dropJob(job)
}

type OnFailure = (message?: string, errorCode?: number) => void

/**
 * The driver gives the job back. It stays his until the server has agreed, and where no answer comes its record tells.
 * `onEnd` hears whether he is rid of it, and if not, why the server has refused.
 */
export function giveBack(
  job: JobName,
  send: (onDone: () => void, onFailure: OnFailure) => void,
  onEnd: (isGone: boolean, ...failure: Parameters<OnFailure>) => void,
): void {
  // What he has asked for is no news to him, whoever notices it first.
  noteKnownLoss(job)
  function leave(): void {
    dropJob(job)
    onEnd(true)
  }
  send(leave, async (message, errorCode) => {
    if (errorCode === RIDE_ALREADY_CANCELED) return leave()
    // Without a network nothing was sent, and there is no message.
    const mayBeGone = !!message && errorCode === undefined
    const told = mayBeGone ? await askStanding(job) : undefined
    if (told && told.standing !== 'his') return leave()
    if (told || !mayBeGone) forgetKnownLoss(job)
    onEnd(false, message, errorCode)
  })
}
