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
import { isRead, listedJobs, noteReady } from '#/live/inHand/listedJobs'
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

/** The job may run, wait as the next one or in a list, or only have been offered. */
const losing =
  (type: Service) =>
  (words: StringKey, isSilent = false) =>
  (event: JobNews) => {
    const id = event && idIn[type](event)
    const job = { type, id }
    // It may mean the job that he drives, or none of his. What the server says of them he is told.
    if (id === undefined && isOnTrip()) return catchUp()
    loseJob(job, { words, isSilent })
    if (id === undefined) readLists()
  }

const losingTrip = losing(TRIP_TYPE_NORMAL)
const losingRental = losing(TRIP_TYPE_RENTAL)
const losingParcel = losing(TRIP_TYPE_PARCEL_DELIVERY)
const losingCargo = losing(TRIP_TYPE_CARGO)
const losingOrder = losing(TRIP_TYPE_FOOD_DELIVERY)

/** Milliseconds for which news of a job waits for the list that says which. */
const LONGEST_READING = 5000

/**
 * The driver has been given jobs. His list tells him which. Where it has nothing new yet, or is read for the first time and
 * so takes all for known, he hears that much.
 */
const announceGiven = (type: Service) => async () => {
  const before = listedJobs()
  const isFirst = !isRead(type)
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

/** What the driver hears and sees of a job beside its screen, which listens for itself. */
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
