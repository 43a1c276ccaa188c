import { NOTIFICATION_TYPE, TRIP_TYPE_FOOD_DELIVERY, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import type { ListedJob } from '#/core/store/TripSlice'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { isFromList, isHeld, unsettledJob } from './heldJobs'
import { keptRequests } from './keptRequests'
import { listedJobs } from './listedJobs'

/** When the list of each service was last compared, in the server's time. */
const comparedAt = new Map<Service, number>()

const notify = (id: number, message: string, type: string) =>
  sendNotification({ id, message, userInfo: { type } })

/**
 * Says what a lost message would have said: an order was given to the driver, the time of a booking has come, or it is his
 * no more. `known` is what the phone had listed until the server told.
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
  if (service === TRIP_TYPE_FOOD_DELIVERY && ofService(listed).some(job => !isIn(known, job)))
    notify(NotificationIds.broadcast, Strings.NewMultiOrderHeaderTitle, delivery_broadcast)

  // What runs beside all else is not booked for a time.
  const bookings = (jobs: ListedJob[]) => ofService(jobs).filter(job => !isFromList(job))
  const list = service === TRIP_TYPE_NORMAL ? broadcast : ''
  if (bookings(listed).some(({ startsAt = 0 }) => startsAt > last && startsAt <= now))
    notify(NotificationIds.laterJob, Strings.formatString(Strings.schedule_reminder_msg, ''), list)
  if (bookings(known).some(job => !isIn(listed, job)))
    notify(NotificationIds.lostBooking, Strings.booking_lost, list)
}
