import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { LiveEventBody } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { isBusy, isTaken } from '#/live/inHand/heldJobs'
import { coverRequests, isWaiting, noteArrivalOfJob } from '#/live/inHand/keptRequests'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { backgroundTimer } from '#/platform/backgroundTimer'
import { Strings } from '#/strings/Strings'
import { callDriver, comeToFront } from './callDriver'
import { leaveQueue, ringForJob } from './ringForJob'

const reminderOf = (number: Id | undefined) =>
  Strings.formatString(Strings.schedule_reminder_msg, number ? ` #${number}` : '')

/** There is time left until the job: a notification will do. */
function remindOfLaterJob(body: LiveEventBody<'RSreminder'>, { eventName }: LiveEvent): void {
  const { trip_id = '', time = '', trip_number } = body ?? {}
  sendNotification({
    id: NotificationIds.laterJob,
    message: reminderOf(trip_number),
    userInfo: { tripId: String(trip_id), time: String(time), type: eventName },
  })
}

function remindOfTaxiTrip(body: LiveEventBody<'Sreminder'> = {}): void {
  const { trip } = body
  const reminder = reminderOf(trip?.trip_number)
  if (!trip || isBusy()) {
    sendNotification({ id: NotificationIds.request, message: reminder })
    return
  }
  const request = {
    id: trip.trip_id,
    status: Number(trip.status),
    type: TRIP_TYPE_NORMAL,
    body,
    isReminder: true,
  }
  if (isTaken(request) || isWaiting(request)) return
  backgroundTimer.stop()
  leaveQueue()
  coverRequests(request)
  noteArrivalOfJob()
  ringForJob(request, reminder)
  callDriver(reminder)
  NavigationService.push('ScheduleReminder', { body })
}

function remindOfParcel(body: LiveEventBody<'DLSreminder'> = {}, event: LiveEvent): void {
  const { parcel } = body
  if (!parcel) {
    remindOfLaterJob(body, event)
    return
  }
  if (isTaken({ id: parcel.parcel_id, type: TRIP_TYPE_PARCEL_DELIVERY })) return
  const reminder = reminderOf(body.trip_number)
  backgroundTimer.stop()
  noteArrivalOfJob()
  ringForJob(
    {
      id: parcel.parcel_id,
      status: Number(parcel.status),
      type: TRIP_TYPE_PARCEL_DELIVERY,
      body,
      isReminder: true,
    },
    reminder,
  )
  comeToFront(reminder)
  NavigationService.reset('ParcelScheduleReminder', { body })
}

/** Jobs booked for later whose time has come. */
export const jobReminders = {
  Sreminder: remindOfTaxiTrip,
  DLSreminder: remindOfParcel,
  RSreminder: remindOfLaterJob,
  CRSreminder: remindOfLaterJob,
}
