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

/** Reminds the driver of a booking by a notice, which leads to his list. */
export function remindOf(
  booking: Booking,
  {
    noticeId = NotificationIds.laterJob,
    data = listNotice(booking.type),
  }: { noticeId?: number | string; data?: Record<string, string> } = {},
): void {
  sendNotification({ id: noticeId, message: reminderOf(booking), userInfo: data })
  noteReminder(booking)
}

/** The same for what he has missed. Of several such bookings each keeps its notice. */
export const remindLate = (booking: Booking): void =>
  remindOf(booking, { noticeId: `${NotificationIds.laterJob} ${keyOf(booking)}` })
