import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { LiveEventBody } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { areHandsFull, isBehindAnother, isHeld, isHis } from '#/live/inHand/heldJobs'
import { isAnswerUnheard, isRinging, noteArrivalOfJob, openRequestOf } from '#/live/inHand/keptRequests'
import { isReminded, noteReminder } from '#/live/inHand/listedJobs'
import { remindOf } from '#/live/inHand/missedNews'
import { askUntilTold } from '#/live/inHand/standing'
import { leaveForRequest } from '#/live/location/queue'
import type { News } from '#/live/notifications/notices'
import { isBusy } from '#/rules/isOnTrip'
import { callDriver, comeToFront } from './callDriver'
import { ringForJob } from './ringForJob'

type Booking = { type: Service; id: Id; number?: Id }

/** Handles the reminders that only show a notice. */
const remindByNotice =
  (type: Service) =>
  (body: LiveEventBody<'RSreminder'>, { age }: LiveEvent): unknown => {
    const { trip_id = '', trip_number: number } = body ?? {}
    const booking = { type, id: trip_id, number }
    return age === undefined ? remindOf(booking) : tellLate(booking)
  }

/**
 * Asks the server whether the driver still has this booking and has yet to begin it. For reminders that have waited for
 * the phone.
 */
async function isStillAhead(booking: Booking): Promise<boolean> {
  const told = await askUntilTold(booking)
  return told?.standing === 'his' && !isHeld(booking) && store.getState().session.isOnline
}

/**
 * Shows a notice for a reminder that has waited for the phone, unless the driver has begun or lost the booking, or was
 * reminded already.
 */
async function tellLate(booking: Booking): Promise<void> {
  if ((await isStillAhead(booking)) && !isReminded(booking)) remindOf(booking)
}

type Reminder = {
  booking: Booking
  status: unknown
  body: { confirmation?: unknown }
  /** Whether a popup may open now, beside what the driver is doing. */
  hasRoom: () => boolean
  call: (news: News) => void
  open: () => void
}

/** Rings and opens the popup of the reminder. If the server asks for it, the driver confirms there that he is coming. */
function ask({ booking, status, body, call, open }: Reminder): void {
  const { type, id } = booking
  const request = { id, status: Number(status), type, body, isReminder: true }
  if (isHis(request) || isAnswerUnheard(request) || openRequestOf(request)) return
  if (type === TRIP_TYPE_NORMAL) leaveForRequest()
  if (!isRinging()) noteArrivalOfJob()
  const news: News = { topic: 'due', job: booking }
  ringForJob(request, news)
  noteReminder(request)
  call(news)
  open()
}

/**
 * Opens the popup of a reminder or shows a notice. If the reminder has waited for the phone, the popup only opens if the
 * server may still be waiting for the driver's answer.
 */
async function remind(reminder: Reminder, { age }: LiveEvent): Promise<void> {
  const { booking, body, hasRoom } = reminder
  const isLate = age !== undefined
  if (isLate && body.confirmation !== 'Y') await tellLate(booking)
  else if (isLate && !(await isStillAhead(booking))) return
  else if (hasRoom()) ask(reminder)
  else remindOf(booking)
}

function remindOfTaxiTrip(body: LiveEventBody<'Sreminder'> = {}, event: LiveEvent): unknown {
  const { trip } = body
  const booking = {
    type: TRIP_TYPE_NORMAL,
    id: trip?.trip_id ?? body.trip_id ?? '',
    number: trip?.trip_number,
  } as const
  return remind(
    {
      booking,
      status: trip?.status,
      body,
      // Whoever only has to take note of it is not disturbed at a meal aboard, but the rider's driver must be confirmed.
      hasRoom: () => !!trip && !(body.confirmation === 'Y' ? isBusy() : isBehindAnother(booking)),
      call: callDriver,
      open: () => NavigationService.push('ScheduleReminder', { body }),
    },
    event,
  )
}

const remindOfParcelByNotice = remindByNotice(TRIP_TYPE_PARCEL_DELIVERY)

function remindOfParcel(body: LiveEventBody<'DLSreminder'> = {}, event: LiveEvent): unknown {
  const { parcel, trip_number: number } = body
  if (!parcel) return remindOfParcelByNotice(body, event)
  const booking = { type: TRIP_TYPE_PARCEL_DELIVERY, id: parcel.parcel_id, number } as const
  return remind(
    {
      booking,
      status: parcel.status,
      body,
      hasRoom: () => !areHandsFull() || isHis(booking),
      call: comeToFront,
      open: () => NavigationService.push('ParcelScheduleReminder', { body }),
    },
    event,
  )
}

/** The handlers of all reminders of bookings. */
export const jobReminders = {
  Sreminder: remindOfTaxiTrip,
  DLSreminder: remindOfParcel,
  RSreminder: remindByNotice(TRIP_TYPE_RENTAL),
  CRSreminder: remindByNotice(TRIP_TYPE_CARGO),
}
