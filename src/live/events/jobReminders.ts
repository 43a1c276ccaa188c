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
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { areHandsFull, isBusy, isHeld, isHis } from '#/live/inHand/heldJobs'
import { isRinging, noteArrivalOfJob, openRequestOf } from '#/live/inHand/keptRequests'
import { isReminded, noteReminder } from '#/live/inHand/listedJobs'
import { remindOf } from '#/live/inHand/missedNews'
import { askUntilTold } from '#/live/inHand/standing'
import type { News } from '#/live/notifications/notices'
import { callDriver, comeToFront } from './callDriver'
import { leaveQueue, ringForJob } from './ringForJob'

type Booking = { type: Service; id: Id; number?: Id }

/** Told beside the driver's work: there is time left until the job, or he has another. */
const tell =
  (type: Service) =>
  (body: LiveEventBody<'RSreminder'>, { age }: LiveEvent): void => {
    const { trip_id = '', trip_number: number } = body ?? {}
    const booking = { type, id: trip_id, number }
    if (age !== undefined) tellLate(booking)
    else remindOf(booking)
  }

/** It has waited for the phone. As long as the driver has the booking before him, he reads of it once. */
async function tellLate(booking: Booking): Promise<void> {
  const told = await askUntilTold(booking)
  if (told?.standing === 'his' && !isReminded(booking) && !isHeld(booking)) remindOf(booking)
}

type Popup = { status: unknown; body: unknown; call: (news: News) => void; open: () => void }

/** The time has come: the driver sees the job, and confirms it where the server asks for that. */
function ask(booking: Booking, { status, body, call, open }: Popup): void {
  const { type, id } = booking
  const request = { id, status: Number(status), type, body, isReminder: true }
  if (isHis(request) || openRequestOf(request)) return
  if (type === TRIP_TYPE_NORMAL) leaveQueue()
  if (!isRinging()) noteArrivalOfJob()
  const news: News = { topic: 'due', job: booking }
  ringForJob(request, news)
  noteReminder(request)
  call(news)
  open()
}

function remindOfTaxiTrip(body: LiveEventBody<'Sreminder'> = {}, { age }: LiveEvent): void {
  const { trip } = body
  const booking = {
    type: TRIP_TYPE_NORMAL,
    id: trip?.trip_id ?? body.trip_id ?? '',
    number: trip?.trip_number,
  } as const
  if (age !== undefined) tellLate(booking)
  else if (!trip || isBusy()) remindOf(booking)
  else
    ask(booking, {
      status: trip.status,
      body,
      call: callDriver,
      open: () => NavigationService.push('ScheduleReminder', { body }),
    })
}

const tellOfParcel = tell(TRIP_TYPE_PARCEL_DELIVERY)

function remindOfParcel(body: LiveEventBody<'DLSreminder'> = {}, event: LiveEvent): void {
  const { parcel, trip_number: number } = body
  if (!parcel) {
    tellOfParcel(body, event)
    return
  }
  const booking = { type: TRIP_TYPE_PARCEL_DELIVERY, id: parcel.parcel_id, number } as const
  if (event.age !== undefined) tellLate(booking)
  else if (areHandsFull() && !isHis(booking)) remindOf(booking)
  else
    ask(booking, {
      status: parcel.status,
      body,
      call: comeToFront,
      open: () => NavigationService.push('ParcelScheduleReminder', { body }),
    })
}

/** Jobs booked for later whose time has come. */
export const jobReminders = {
  Sreminder: remindOfTaxiTrip,
  DLSreminder: remindOfParcel,
  RSreminder: tell(TRIP_TYPE_RENTAL),
  CRSreminder: tell(TRIP_TYPE_CARGO),
}
