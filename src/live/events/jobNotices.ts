import {
  NOTIFICATION_TYPE,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { LiveEventBody } from '#/core/liveEvents'
import { catchUp } from '#/live/inHand/catchUp'
import { loseJob } from '#/live/inHand/parting'
import { readLists } from '#/live/inHand/readLists'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { idIn } from './jobsNamedBy'

const notify = (key: StringKey) => () => sendNotification({ message: Strings[key] })

type JobNews = LiveEventBody<'onUserCancel'>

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

/** A job may join a list, where no screen of its own hears of it. */
const readingLists = (notice: () => void) => () => {
  notice()
  readLists()
}

/** Jobs that the driver may take among others, or has been given: a tap opens the list in which they stand. */
const notifyBroadcast = (userInfo: { type: string; isOwn?: 'Y' }, key: StringKey) =>
  sendNotification({
    id: NotificationIds.broadcast,
    channelId: '103',
    message: Strings[key],
    userInfo,
  })

const { broadcast, parcel_broadcast, delivery_broadcast } = NOTIFICATION_TYPE

function announceTrip(event: LiveEventBody<'onBroadcastRequest'>): void {
  notifyBroadcast(
    { type: broadcast },
    event?.is_scheduled === true ? 'NewScheduleHeaderTitle' : 'NewBroadcastHeaderTitle',
  )
}

const announceParcels = (isOwn?: 'Y') => () =>
  notifyBroadcast({ type: parcel_broadcast, isOwn }, 'NewBroadcastParcelHeaderTitle')

/** What the driver hears and sees of a job beside its screen, which listens for itself. */
export const jobNotices = {
  onBroadcastRequest: announceTrip,
  DLonBroadcastRequest: announceParcels(),
  DLonMultiAssign: readingLists(announceParcels('Y')),
  DELonMultiAssign: readingLists(() =>
    notifyBroadcast({ type: delivery_broadcast, isOwn: 'Y' }, 'NewMultiOrderHeaderTitle'),
  ),

  DELonVendorPrepared: notify('order_is_ready'),
  DELonVendorAccept: notify('order_accepted_by_vendor'),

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
