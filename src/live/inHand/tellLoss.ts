import { NOTIFICATION_TYPE, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { listedJobs } from './listedJobs'
import { askStanding } from './ownRecord'
import { noteKnownLoss, takeUnheardLoss } from './toldLosses'

/** Whether the driver works on another job just now: he must not take the news for that one's. */
export const isAside = (job: JobName): boolean =>
  isOnTrip() && !isSameJob(store.getState().trip.currentTrip, job)

/** Whether the job waits for the driver. Another may only have been offered to him. */
const isWaiting = (job: JobName) =>
  [store.getState().trip.nextTrip, ...listedJobs()].some(waiting => isSameJob(waiting, job))

function showLoss(job: JobName, words?: StringKey): void {
  if (words && !isAside(job)) sendNotification({ message: Strings[words] })
  else if (!words || isWaiting(job))
    sendNotification({
      id: NotificationIds.lostJob,
      message: Strings.job_lost,
      // Where the taxi's bookings stand.
      userInfo: { type: job.type === TRIP_TYPE_NORMAL ? NOTIFICATION_TYPE.broadcast : '' },
    })
}

type Loss = {
  /** Why the job is lost, where that is known. */
  words?: StringKey
  isSilent?: boolean
}

/**
 * Tells the driver that a job is his no more, once, whether that was heard live, found out by asking, or missed. He may
 * have his navigation before him, so no message on the page will do. Call it before the phone forgets the job.
 */
export function tellLoss(job: JobName, { words, isSilent }: Loss = {}): void {
  const isUnheard = takeUnheardLoss(job)
  const isNews = noteKnownLoss(job)
  if (isNews) showLoss(job, words)
  if ((isNews || isUnheard) && !isSilent) RequestSoundPlayer.playSound(CANCEL_SOUND)
}

/** For a job that the server names no more. Its own record says whether the driver has ended it himself. */
export async function tellIfLost(job: JobName): Promise<void> {
  const standing = await askStanding(job)
  if (standing?.isLost) tellLoss(job)
}
