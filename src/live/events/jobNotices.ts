import { NOTIFICATION_TYPE } from '#/config/codes/Constants'
import type { LiveEventBody } from '#/core/liveEvents'
import { dropOrder } from '#/live/inHand/heldJobs'
import { readLists } from '#/live/inHand/readLists'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { type StringKey, Strings } from '#/strings/Strings'

const notify = (key: StringKey) => () => sendNotification({ message: Strings[key] })

const beep = () => {
  RequestSoundPlayer.playSound(CANCEL_SOUND)
}

const notifyAndBeep = (key: StringKey) => () => {
  notify(key)()
  beep()
}

/** A courier's orders run on while none of their screens is open, so a cancelled one is dropped here. */
const droppingOrder = (notice: () => void) => (event: LiveEventBody<'DELonUserCancel'>) => {
  const id = event?.details?.id
  if (id != null) dropOrder(id)
  else readLists()
  notice()
}

/** A job may join a list, or be cancelled while it waits there, where no screen of its own hears of it. */
const readingLists = (notice?: () => void) => () => {
  notice?.()
  readLists()
}

/** Jobs that the driver may take among others. */
const notifyBroadcast = (type: string, key: StringKey) =>
  sendNotification({
    id: NotificationIds.broadcast,
    channelId: '103',
    message: Strings[key],
    userInfo: { type },
  })

const { broadcast, parcel_broadcast, delivery_broadcast } = NOTIFICATION_TYPE

function announceTrip(event: LiveEventBody<'onBroadcastRequest'>): void {
  notifyBroadcast(
    broadcast,
    event?.is_scheduled === true ? 'NewScheduleHeaderTitle' : 'NewBroadcastHeaderTitle',
  )
}

const announceParcels = () => notifyBroadcast(parcel_broadcast, 'NewBroadcastParcelHeaderTitle')

/** What the driver hears and sees of a job beside its screen, which listens for itself. */
export const jobNotices = {
  onBroadcastRequest: announceTrip,
  DLonBroadcastRequest: announceParcels,
  DLonMultiAssign: readingLists(announceParcels),
  DELonMultiAssign: readingLists(() => notifyBroadcast(delivery_broadcast, 'NewMultiOrderHeaderTitle')),

  DELonVendorCancel: droppingOrder(notify('order_cancelled_by_vendor')),
  DELonVendorReject: droppingOrder(notify('order_cancelled_by_vendor')),
  DELonVendorPrepared: notify('order_is_ready'),
  DELonVendorAccept: notify('order_accepted_by_vendor'),

  DELonUserCancel: droppingOrder(notifyAndBeep('order_cancelled_by_customer')),
  DELonAdminCancel: droppingOrder(beep),
  CRonAdminCancel: readingLists(),
  CRonUserCancel: readingLists(),
  DLonAdminCancel: readingLists(beep),
  DLonUserCancel: readingLists(beep),
  onUserCancel: readingLists(notifyAndBeep('user_cancelled_trip')),
  RTonUserCancel: readingLists(notifyAndBeep('user_cancelled_trip')),
  onAdminCancel: readingLists(notifyAndBeep('admin_cancelled_trip')),
  RTonAdminCancel: readingLists(notifyAndBeep('admin_cancelled_trip')),
}
