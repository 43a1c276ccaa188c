import type { Id } from '#/base/ids'
import { type JobName, keyOf } from '#/core/store/jobNames'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { Strings } from '#/strings/Strings'
import { noteReminder } from './listedJobs'
import { listNotice } from './ownLists'

type Booking = JobName & { number?: Id }

export const reminderOf = ({ number }: Booking): string =>
  Strings.formatString(Strings.schedule_reminder_msg, number ? ` #${number}` : '')

/** Reminds the driver of a booking by a notice, which leads to his list. Each booking keeps its own. */
export function remindOf(booking: Booking, data: Record<string, string> = listNotice(booking.type)): void {
  const id = `${NotificationIds.laterJob} ${keyOf(booking)}`
  sendNotification({ id, message: reminderOf(booking), userInfo: data })
  noteReminder(booking)
}
