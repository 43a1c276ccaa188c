import { setSessionField, store } from '#/core/store/store'
import {
  type LocalNotificationRequest,
  NotificationService,
  type ReceivedNotification,
  type ScheduledNotificationRequest,
} from './NotificationService'

let service: NotificationService | undefined

const onPushToken = ({ token }: { token: string }) => store.dispatch(setSessionField('fcmToken', token))

/** Call this once, when the application starts. `onMessage` gets all push messages and taps on notifications. */
export function setupPushNotification(onMessage: (message: ReceivedNotification) => void): void {
  service = new NotificationService(onPushToken, onMessage)
}

/** Shows a notification at once. */
export function sendNotification(request: LocalNotificationRequest): void {
  service?.localNotif(request)
}

/**
 * Not used here. Others rely on this name, so keep the function, but do not use it for anything new.
 * @public
 */
export function sendActionNotification(request: LocalNotificationRequest): void {
  service?.localNotifWithAction(request)
}

/**
 * Shows a notification at a later time. Not used here. Others rely on this name, so keep the function, but do not use
 * it for anything new.
 */
export function createScheduleNotification(request: ScheduledNotificationRequest): void {
  service?.scheduleNotif(request)
}

/** Removes all notifications, also the scheduled ones. They were meant for the driver who has signed out. */
export function clearNotifications(): void {
  service?.cancelAll()
}

export function clearNotification(id: number | string): void {
  service?.cancelNotif(id)
}
