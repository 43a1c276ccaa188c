import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import type { ListedJob } from '#/core/store/TripSlice'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { Strings } from '#/strings/Strings'
import { isHeld, isOver, unsettledJob } from './heldJobs'
import { keptRequests } from './keptRequests'
import { listedJobs, missedBookings } from './listedJobs'
import { listNotice } from './ownLists'
import { remindOf } from './remindOf'

/**
 * Says what a lost message would have said: an order was given to the driver, or the time of a booking has come. `known`
 * is what the phone had listed until the server told.
 */
export function tellMissedNews(service: Service, known: ListedJob[]): void {
  const isBeforeHim = (job: ListedJob) =>
    isHeld(job) ||
    isSameJob(unsettledJob(), job) ||
    keptRequests().some(({ request }) => isSameJob(request, job))
  const isGiven = (job: ListedJob) =>
    job.type === service && !isBeforeHim(job) && !isOver(job) && !known.some(each => isSameJob(each, job))
  if (service === TRIP_TYPE_FOOD_DELIVERY && listedJobs().some(isGiven))
    sendNotification({
      id: NotificationIds.broadcast,
      message: Strings.NewMultiOrderHeaderTitle,
      userInfo: listNotice(service),
    })
  for (const job of missedBookings()) if (job.type === service && !isBeforeHim(job)) remindOf(job)
}
