import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import { isSameJob } from '#/core/store/jobNames'
import type { ListedJob } from '#/core/store/TripSlice'
import { tell } from '#/live/notifications/notices'
import { isHeld, isOver, unsettledJob } from './heldJobs'
import { keptRequests } from './keptRequests'
import { listedJobs, missedBookings, noteReminder } from './listedJobs'

/** Reminds the driver of a booking by a notice, which leads to his list. */
export function remindOf(booking: ListedJob): void {
  tell({ topic: 'due', job: booking })
  noteReminder(booking)
}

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
  if (service === TRIP_TYPE_FOOD_DELIVERY)
    for (const job of listedJobs().filter(isGiven)) tell({ topic: 'given', job })
  for (const job of missedBookings()) if (job.type === service && !isBeforeHim(job)) remindOf(job)
}
