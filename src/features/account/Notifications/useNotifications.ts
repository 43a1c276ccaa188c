import { useFocusEffect } from '@react-navigation/native'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { driverId } from '#/features/account/signedIn'
import { goBackOrToWork } from '#/live/inHand/workScreens'
import { type PageSource, pageOf, usePagedList } from '#/ui/lists/usePagedList'
import { type NotificationRecord, notificationApi } from './notificationApi'

const notices: PageSource<NotificationRecord> = {
  ask: ({ start, limit }, onSuccess, onError) =>
    notificationApi.getNotifications(
      { user_id: driverId(), user_type: COMMON_USER_TYPE_DRIVER, start, limit },
      reply => onSuccess(pageOf(reply?.notifications, reply?.is_last)),
      onError,
    ),
  // The server gives a notice no id.
  idOf: ({ date, title, message }) => JSON.stringify([date, title, message]),
}

/** If the driver has tapped a notification, this list is the first screen, with nothing behind it to go back to. */
const leave = (): true => goBackOrToWork()

const holdBackButton = () => handleAndroidBackButton(leave)

export function useNotifications() {
  useFocusEffect(holdBackButton)
  return { list: usePagedList(notices), leave }
}
