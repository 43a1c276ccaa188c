import { NOTIFICATION_TYPE } from '#/config/codes/Constants'
import type { LiveEventBody } from '#/core/liveEvents'
import { isSameJob } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import { dropOrder, takeNextTrip } from '#/live/inHand/heldJobs'
import { returnToWork } from '#/live/inHand/returnToWork'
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

/**
 * A courier's orders run on while none of their screens is open, so a cancelled one is dropped here, and the job that
 * waited behind it comes up.
 */
const droppingOrder = (notice: () => void) => (event: LiveEventBody<'DELonUserCancel'>) => {
  const { nextTrip } = store.getState().trip
  const id = event?.details?.id
  if (id != null) dropOrder(id)
  notice()
  takeNextTrip()
  if (isSameJob(nextTrip, store.getState().trip.currentTrip)) returnToWork()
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
  DLonMultiAssign: announceParcels,
  DELonMultiAssign: () => notifyBroadcast(delivery_broadcast, 'NewMultiOrderHeaderTitle'),

  DELonVendorCancel: droppingOrder(notify('order_cancelled_by_vendor')),
  DELonVendorReject: droppingOrder(notify('order_cancelled_by_vendor')),
  DELonVendorPrepared: notify('order_is_ready'),
  DELonVendorAccept: notify('order_accepted_by_vendor'),

  DELonUserCancel: droppingOrder(notifyAndBeep('order_cancelled_by_customer')),
  DELonAdminCancel: droppingOrder(beep),
  DLonAdminCancel: beep,
  DLonUserCancel: beep,
  onUserCancel: notifyAndBeep('user_cancelled_trip'),
  RTonUserCancel: notifyAndBeep('user_cancelled_trip'),
  onAdminCancel: notifyAndBeep('admin_cancelled_trip'),
  RTonAdminCancel: notifyAndBeep('admin_cancelled_trip'),
}
