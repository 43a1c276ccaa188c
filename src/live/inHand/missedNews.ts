import { NOTIFICATION_TYPE, TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import type { ListedJob } from '#/core/store/TripSlice'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { isFromList, isHeld, unsettledJob } from './heldJobs'
import { keptRequests } from './keptRequests'
import { listedJobs } from './listedJobs'
import { tellLoss } from './tellLoss'
import { isKnownAsLost } from './toldLosses'

/** When the list of each service was last compared, in the server's time. */
const comparedAt = new Map<Service, number>()

const notify = (id: number, message: string, type: string) =>
  sendNotification({ id, message, userInfo: { type, isOwn: 'Y' } })

/**
 * Says what a lost message would have said: an order was given to the driver, the time of a booking has come, or a job is
 * his no more. `known` is what the phone had listed until the server told.
 */
export function tellMissedNews(service: Service, known: ListedJob[]): void {
  const now = serverTime()
  const last = comparedAt.get(service) ?? now
  comparedAt.set(service, now)
  const listed = listedJobs()
  const isIn = (jobs: ListedJob[], job: ListedJob) => jobs.some(each => isSameJob(each, job))
  const isBeforeHim = (job: ListedJob) =>
    isHeld(job) ||
    isSameJob(unsettledJob(), job) ||
    keptRequests().some(({ request }) => isSameJob(request, job))
  const ofService = (jobs: ListedJob[]) => jobs.filter(job => job.type === service && !isBeforeHim(job))

  const { delivery_broadcast, broadcast } = NOTIFICATION_TYPE
  const isGiven = (job: ListedJob) => !isIn(known, job) && !isKnownAsLost(job)
  if (service === TRIP_TYPE_FOOD_DELIVERY && ofService(listed).some(isGiven))
    notify(NotificationIds.broadcast, Strings.NewMultiOrderHeaderTitle, delivery_broadcast)

  // What runs beside all else is not booked for a time.
  const isDue = (job: ListedJob) =>
    !isFromList(job) && Number(job.startsAt) > last && Number(job.startsAt) <= now
  if (ofService(listed).some(isDue))
    notify(
      NotificationIds.laterJob,
      Strings.formatString(Strings.schedule_reminder_msg, ''),
      service === TRIP_TYPE_NORMAL ? broadcast : '',
    )
  // One that he has just ended is over too.
  for (const job of ofService(known)) if (!isIn(listed, job) && !notesOf(job).isEndAskedFor) tellLoss(job)
}
