import { NOTIFICATION_TYPE } from '#/config/codes/Constants'
import type { FoodOrderEvent } from '#/core/records/food'
import { store } from '#/core/store/store'
import type { LiveChannelMessage } from '#/live/channel/LiveChannelMessage'
import { dropOrder, isSameJob, takeNextTrip } from '#/live/inHand/heldJobs'
import { returnToWork } from '#/live/inHand/returnToWork'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { CANCEL_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { type StringKey, Strings } from '#/strings/Strings'
import { bodyOf } from './bodyOf'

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
const droppingOrder = (notice: () => void) => (message: LiveChannelMessage) => {
  const { nextTrip } = store.getState().trip
  const id = bodyOf<FoodOrderEvent>(message).details?.id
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

function announceTrip(message: LiveChannelMessage): void {
  const { is_scheduled } = bodyOf<{ is_scheduled: boolean }>(message)
  notifyBroadcast(broadcast, is_scheduled === true ? 'NewScheduleHeaderTitle' : 'NewBroadcastHeaderTitle')
}

const announceParcels = () => notifyBroadcast(parcel_broadcast, 'NewBroadcastParcelHeaderTitle')

/** What the driver hears and sees of a job beside its screen, which listens for itself. */
export const jobNotices = {
  onBroadcastRequest: announceTrip,
  DLonBroadcastRequest: announceParcels,
  DLonMultiAssign: announceParcels,
  DELonMultiAssign: () => notifyBroadcast(delivery_broadcast, 'NewMultiOrderHeaderTitle'),

  [ApiEndpoints.SOCKET_ON_VENDOR_CANCEL_RIDE]: droppingOrder(notify('order_cancelled_by_vendor')),
  [ApiEndpoints.SOCKET_ON_VENDOR_REJECT_RIDE]: droppingOrder(notify('order_cancelled_by_vendor')),
  [ApiEndpoints.SOCKET_ON_VENDOR_PREPARED_RIDE]: notify('order_is_ready'),
  [ApiEndpoints.SOCKET_ON_VENDOR_ACCEPT_RIDE]: notify('order_accepted_by_vendor'),

  [ApiEndpoints.SOCKET_ON_CANCEL_ORDER_BY_USER]: droppingOrder(notifyAndBeep('order_cancelled_by_customer')),
  [ApiEndpoints.SOCKET_ON_ORDER_ADMIN_CANCEL]: droppingOrder(beep),
  [ApiEndpoints.SOCKET_PARCEL_DELIVERY_ON_CANCEL_RIDE_BY_ADMIN]: beep,
  [ApiEndpoints.SOCKET_PARCEL_DELIVERY_ON_CANCEL_RIDE_BY_USER]: beep,
  [ApiEndpoints.SOCKET_ON_REQUEST_CANCELLED]: notifyAndBeep('user_cancelled_trip'),
  [ApiEndpoints.SOCKET_RENTAL_ON_CANCEL_RIDE_BY_USER]: notifyAndBeep('user_cancelled_trip'),
  [ApiEndpoints.SOCKET_ON_REQUEST_CANCELLED_BY_ADMIN]: notifyAndBeep('admin_cancelled_trip'),
  [ApiEndpoints.SOCKET_RENTAL_ON_CANCEL_RIDE_BY_ADMIN]: notifyAndBeep('admin_cancelled_trip'),
}
