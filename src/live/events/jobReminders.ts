import type { Id } from '#/base/ids'
import { TRIP_TYPE_NORMAL, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { LiveChannelMessage } from '#/live/channel/LiveChannelMessage'
import { isTaken } from '#/live/inHand/heldJobs'
import { coverRequests, isWaiting, noteArrivalOfJob } from '#/live/inHand/keptRequests'
import { openAlone } from '#/live/inHand/returnToWork'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { backgroundTimer } from '#/platform/backgroundTimer'
import { isOnTrip } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { bodyOf } from './bodyOf'
import { callDriver, comeToFront } from './callDriver'
import { leaveQueue, ringForJob } from './ringForJob'

type TripNumber = number | string | undefined

type LaterJob = { trip_id: Id; time: Numeric; trip_number: TripNumber }

const reminderOf = (number: TripNumber) =>
  Strings.formatString(Strings.schedule_reminder_msg, number ? ` #${number}` : '')

/** There is time left until the job: a notification will do. */
function remindOfLaterJob(message: LiveChannelMessage): void {
  const { trip_id = '', time = '', trip_number } = bodyOf<LaterJob>(message)
  sendNotification({
    id: NotificationIds.laterJob,
    message: reminderOf(trip_number),
    userInfo: { tripId: String(trip_id), time: String(time), type: message.eventName },
  })
}

function remindOfTaxiTrip(message: LiveChannelMessage): void {
  const body = bodyOf<{ trip: { trip_id: Id; status: Numeric; trip_number?: Id } }>(message)
  const { trip } = body
  const reminder = reminderOf(trip?.trip_number)
  if (!trip || isOnTrip()) {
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

function remindOfParcel(message: LiveChannelMessage): void {
  const body = bodyOf<{ parcel: { parcel_id: Id; status: Numeric }; trip_number: TripNumber }>(message)
  const { parcel } = body
  if (!parcel) {
    remindOfLaterJob(message)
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
  openAlone('ParcelScheduleReminder', { body })
}

/** Jobs booked for later whose time has come. */
export const jobReminders = {
  [ApiEndpoints.SOCKET_SCHEDULE_ON_REMINDER]: remindOfTaxiTrip,
  [ApiEndpoints.SOCKET_PARCEL_DELIVERY_SCHEDULE_ON_REMINDER]: remindOfParcel,
  [ApiEndpoints.SOCKET_RENTAL_SCHEDULE_ON_REMINDER]: remindOfLaterJob,
  [ApiEndpoints.SOCKET_CARGO_DELIVERY_SCHEDULE_ON_REMINDER]: remindOfLaterJob,
}
