import { AppState } from 'react-native'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'

const notify = (message: string) => sendNotification({ id: NotificationIds.request, message })

const isAway = () => AppState.currentState === 'background' || AppState.currentState === 'inactive'

/** Brings the application to the front. Where the phone does not let it come, the driver is called back. */
export function comeToFront(message: string): void {
  if (device.isAndroid && isAway() && !AwsUtils.openApp()) notify(message)
}

/** Calls a driver who looks elsewhere. */
export function callDriver(message: string): void {
  if (device.isAndroid) comeToFront(message)
  else if (isAway()) notify(message)
}

/** As `callDriver`, but where the application never comes by itself the notification shows even while he looks at it. */
export function callOrNotify(message: string): void {
  if (device.isAndroid) comeToFront(message)
  else notify(message)
}
