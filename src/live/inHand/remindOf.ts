import type { Id } from '#/base/ids'
import { type JobName, keyOf } from '#/core/store/jobNames'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { clearNotification, sendNotification } from '#/live/notifications/PushNotificationHandler'
import { Strings } from '#/strings/Strings'
import { isReminded, noteReminder } from './listedJobs'
import { listNotice } from './ownLists'

type Booking = JobName & { number?: Id }

export const reminderOf = ({ number }: Booking): string =>
  Strings.formatString(Strings.schedule_reminder_msg, number ? ` #${number}` : '')

/** Each booking has its own. */
const noticeOf = (booking: JobName) => `${NotificationIds.laterJob} ${keyOf(booking)}`

/** Reminds the driver of a booking by a notice, which leads to his list. */
export function remindOf(booking: Booking, data: Record<string, string> = listNotice(booking.type)): void {
  sendNotification({ id: noticeOf(booking), message: reminderOf(booking), userInfo: data })
  noteReminder(booking)
}

/** The driver is on it, or it is his no more. */
export function clearReminderOf(booking: JobName): void {
  if (isReminded(booking)) clearNotification(noticeOf(booking))
}
