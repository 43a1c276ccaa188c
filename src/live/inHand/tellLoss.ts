import { NOTIFICATION_TYPE, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isSameJob, type JobName, keyOf } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { steadyTime } from '#/platform/phoneClock'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { listedJobs } from './listedJobs'
import { askStanding } from './ownRecord'

/** Milliseconds. The phone may hear of a loss live, and find it out by asking a moment before or after. */
const TOLD_FOR = 60_000

const toldAt = new Map<string, number>()

/** Whether the driver works on another job of his just now: he must not take the news for that one's. */
function isAside(job: JobName): boolean {
  const { currentTrip, nextTrip } = store.getState().trip
  const isKnown = [nextTrip, ...listedJobs()].some(known => isSameJob(known, job))
  return isKnown && isOnTrip() && !isSameJob(currentTrip, job)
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
  const now = steadyTime()
  const last = toldAt.get(keyOf(job)) ?? Number.NEGATIVE_INFINITY
  if (job.id !== undefined && now - last < TOLD_FOR) return
  toldAt.set(keyOf(job), now)

  if (words && !isAside(job)) sendNotification({ message: Strings[words] })
  else
    sendNotification({
      id: NotificationIds.lostJob,
      message: Strings.job_lost,
      // Where the taxi's bookings stand.
      userInfo: { type: job.type === TRIP_TYPE_NORMAL ? NOTIFICATION_TYPE.broadcast : '' },
    })
  if (!isSilent) RequestSoundPlayer.playSound(CANCEL_SOUND)
}

/** For a job that the server names no more. Its own record says whether the driver has ended it himself. */
export async function tellIfLost(job: JobName): Promise<void> {
  const standing = await askStanding(job)
  if (standing?.isLost) tellLoss(job)
}
