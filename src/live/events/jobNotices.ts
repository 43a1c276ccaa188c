import { within } from '#/base/within'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { LiveEventBody } from '#/core/liveEvents'
import { isSameJob } from '#/core/store/jobNames'
import type { ListedJob } from '#/core/store/TripSlice'
import { catchUp } from '#/live/inHand/catchUp'
import { isListKnown, listedJobs, noteReady } from '#/live/inHand/listedJobs'
import { tellOfOwn } from '#/live/inHand/missedNews'
import { loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { tell } from '#/live/notifications/notices'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { idIn } from './jobsNamedBy'

type JobNews = LiveEventBody<'onUserCancel'>

const orderIn = (event: JobNews) => ({
  type: TRIP_TYPE_FOOD_DELIVERY,
  id: event && idIn[TRIP_TYPE_FOOD_DELIVERY](event),
})

function announceReady(event: JobNews): void {
  tellOfOwn('ready', orderIn(event))
  noteReady(orderIn(event))
}

/** Handles the news that a job was called off. It may be running, be the next one, stand in a list, or only be offered. */
const losing =
  (type: Service) =>
  (words: StringKey, isSilent = false) =>
  (event: JobNews) => {
    const id = event && idIn[type](event)
    const job = { type, id }
    // The news does not name its job. It may be the running one or none of the driver's, so the phone asks the server.
    if (id === undefined && isOnTrip()) return catchUp()
    loseJob(job, { reason: Strings[words], isSilent })
    if (id === undefined) readLists()
  }

const losingTrip = losing(TRIP_TYPE_NORMAL)
const losingRental = losing(TRIP_TYPE_RENTAL)
const losingParcel = losing(TRIP_TYPE_PARCEL_DELIVERY)
const losingCargo = losing(TRIP_TYPE_CARGO)
const losingOrder = losing(TRIP_TYPE_FOOD_DELIVERY)

/** Milliseconds for which the driver's list may take to load. */
const LONGEST_READING = 5000

/**
 * Handles the news that the driver was given jobs, which does not name them. His list is read, and that tells him of
 * each new job. If the list has none yet, he only reads that he was given jobs. That also happens if the phone reads
 * the list for the first time, because then no job in it counts as new.
 */
const announceGiven = (type: Service) => async () => {
  const before = listedJobs()
  const isFirst = !isListKnown(type)
  await within(LONGEST_READING, readLists())
  const isNew = (job: ListedJob) => job.type === type && !before.some(each => isSameJob(each, job))
  if (isFirst || !listedJobs().some(isNew)) tell({ topic: 'given', job: { type } })
}

const announceTrip = (event: LiveEventBody<'onBroadcastRequest'>) =>
  tell({
    topic: 'open',
    job: { type: TRIP_TYPE_NORMAL },
    message: event?.is_scheduled === true ? Strings.NewScheduleHeaderTitle : undefined,
  })

/**
 * The handlers of news about jobs that show a notice or beep. The screens of the jobs listen to the same events
 * themselves.
 */
export const jobNotices = {
  onBroadcastRequest: announceTrip,
  DLonBroadcastRequest: () => tell({ topic: 'open', job: { type: TRIP_TYPE_PARCEL_DELIVERY } }),
  DLonMultiAssign: announceGiven(TRIP_TYPE_PARCEL_DELIVERY),
  DELonMultiAssign: announceGiven(TRIP_TYPE_FOOD_DELIVERY),

  DELonVendorPrepared: announceReady,
  DELonVendorAccept: (event: JobNews) => tellOfOwn('started', orderIn(event)),

  DELonVendorCancel: losingOrder('order_cancelled_by_vendor', true),
  DELonVendorReject: losingOrder('order_cancelled_by_vendor', true),
  DELonUserCancel: losingOrder('order_cancelled_by_customer'),
  DELonAdminCancel: losingOrder('order_cancelled_admin'),
  CRonUserCancel: losingCargo('customer_cancelled_trip'),
  CRonAdminCancel: losingCargo('admin_cancelled_trip'),
  DLonUserCancel: losingParcel('user_cancelled_delivery'),
  DLonAdminCancel: losingParcel('admin_cancelled_delivery'),
  onUserCancel: losingTrip('user_cancelled_trip'),
  onAdminCancel: losingTrip('admin_cancelled_trip'),
  RTonUserCancel: losingRental('user_cancelled_trip'),
  RTonAdminCancel: losingRental('admin_cancelled_trip'),
}
