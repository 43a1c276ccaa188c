import { setSessionField, store } from '#/core/store/store'
import {
  type LocalNotificationRequest,
  NotificationService,
  type ReceivedNotification,
  type ScheduledNotificationRequest,
} from './NotificationService'

let service: NotificationService | undefined

const onPushToken = ({ token }: { token: string }) => store.dispatch(setSessionField('fcmToken', token))

/** Called once, as the application starts: from then on push messages and taps on notifications are heard. */
export function setupPushNotification(onMessage: (message: ReceivedNotification) => void): void {
  service = new NotificationService(onPushToken, onMessage)
}

/** Shows a notification at once. */
export function sendNotification(request: LocalNotificationRequest): void {
  service?.localNotif(request)
}

/** Others know it by its name: keep it, but build nothing on it. */
export function sendActionNotification(request: LocalNotificationRequest): void {
  service?.localNotifWithAction(request)
}

/** Shows a notification at a later time. Others know it by its name: keep it, but build nothing on it. */
export function createScheduleNotification(request: ScheduledNotificationRequest): void {
  service?.scheduleNotif(request)
}

/** Takes all of them away, those to come too: they were for the driver who leaves. */
export function clearNotifications(): void {
  service?.cancelAll()
}

/** Takes a notification off the phone's screen. */
export function clearNotification(id: number | string): void {
  service?.cancelNotif(id)
}
