import {
  cancel,
  cancelAll,
  checkPermission,
  clearBadge,
  createChannel,
  getScheduled,
  onTap,
  requestPermission,
  type Scheduled,
  schedule,
  show,
} from '#/platform/localNotifications'
import type { LocalNotification } from '#/platform/notificationTray'
import { getToken, giveUpToken, onMessage, onTokenRefresh, type PushMessage } from '#/platform/push'
import { DEFAULT_CHANNEL, NotificationChannels } from './NotificationChannels'

type Common = {
  message: string
  title?: string
  /** A notification replaces an earlier one with the same id. */
  id?: number | string
  channelId?: string
}

export type LocalNotificationRequest = Common & {
  actions?: LocalNotification['actions']
  /** Returned as the notification's data when the driver taps it. */
  userInfo?: Record<string, string>
  subText?: string
  soundName?: string
  /** The driver cannot dismiss it. */
  ongoing?: boolean
  onlyAlertOnce?: boolean
}

export type ScheduledNotificationRequest = Common & {
  /** Milliseconds since the epoch, or a date as text. */
  date: number | string
  /** Returned as the notification's data when the driver taps it. */
  tripInfo?: Record<string, string>
}

/** A push message that arrived, or a notification that the driver tapped. */
export type ReceivedNotification = PushMessage & { userInteraction: boolean }

const DEFAULT_ID = 5800
const DEFAULT_SCHEDULED_ID = 5900

/** The application's only access to push messages and to the phone's notifications. No operation reports a failure. */
export class NotificationService {
  constructor(
    onPushToken: (record: { token: string }) => void,
    onNotification: (notification: ReceivedNotification) => void,
  ) {
    const passOn = (token: string) => onPushToken({ token })
    requestPermission()
    // Where the driver must allow notifications first, the token comes as soon as he has, however late that is.
    getToken().then(passOn)
    onTokenRefresh(passOn)
    onMessage(message => onNotification({ ...message, userInteraction: false }))
    clearBadge()
    this.createOrUpdateChannel()
    onTap(tapped => onNotification({ ...tapped, userInteraction: true }))
  }

  createOrUpdateChannel(): void {
    NotificationChannels.forEach(createChannel)
  }

  /** Does nothing, because the tap that opened the application is reported by `onTap`. */
  popInitialNotification(): void {}

  localNotif({ id = DEFAULT_ID, userInfo, ...request }: LocalNotificationRequest): void {
    show({ channelId: DEFAULT_CHANNEL, ...request, id: String(id), data: userInfo })
  }

  /** Does nothing, because each notification already has its own buttons. */
  localNotifWithAction(_request: LocalNotificationRequest): void {}

  scheduleNotif({
    id = DEFAULT_SCHEDULED_ID,
    date,
    tripInfo,
    ...request
  }: ScheduledNotificationRequest): void {
    const notification = { channelId: DEFAULT_CHANNEL, ...request, id: String(id), data: tripInfo }
    schedule(notification, new Date(date).getTime())
  }

  cancelNotif(id: number | string): void {
    cancel(String(id))
  }

  /** Calls back with whether the driver allows notifications. */
  checkPermission(callback: (isAllowed: boolean) => void): void {
    checkPermission().then(callback)
  }

  requestPermissions(): Promise<boolean> {
    return requestPermission()
  }

  cancelAll(): void {
    cancelAll()
  }

  /** From now on, this phone gets no push messages. */
  abandonPermissions(): void {
    giveUpToken()
  }

  getScheduledLocalNotifications(callback: (scheduled: Scheduled[]) => void): void {
    callback(getScheduled())
  }
}
