import { within } from '#/base/within'
import {
  ORDER_STATUS_PROCESSING,
  STATUS_PROCESSING,
  STATUS_REJECTED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { LiveEventBody } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { checkNextTrip, LONGEST_CHECK } from '#/live/inHand/checkNextTrip'
import { areHandsFull, isBusy, isTaken, putDown } from '#/live/inHand/heldJobs'
import { coverRequests, isWaiting, noteArrivalOfJob, timeToAnswer } from '#/live/inHand/keptRequests'
import { isAnothers } from '#/live/inHand/ownership'
import { askStanding } from '#/live/inHand/ownRecord'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Slack } from '#/net/reports/Slack'
import { backgroundTimer } from '#/platform/backgroundTimer'
import { steadyTime } from '#/platform/phoneClock'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { callDriver, callOrNotify } from './callDriver'
import { leaveQueue, ringForJob } from './ringForJob'

type TripBody = LiveEventBody<'onNewRequest'>

type Job = Omit<NewTripRequest, 'type'>

/** How a job of one kind is offered to the driver. */
type Offer<Body> = {
  type: Service
  job: (body: Body) => Job
  title: StringKey
  call: (message: string) => void
  open: (body: Body) => void
  /** Answers for a driver who can take no such job now. True when it has. */
  refuseIfBusy?: (body: Body) => boolean
  /** What still runs on the phone's shared timer ends. */
  stopsTimer?: boolean
  leavesQueue?: boolean
  /** What is left of the last job goes. */
  clearsLastJob?: boolean
  /** Its popup opens over those that are there, and closes none. */
  isStacked?: boolean
}

/**
 * For a request that has waited for the phone: how long ago it was sent, in milliseconds, or nothing when it has gone to
 * somebody else meanwhile. The server knows only whether it stands. Then half of its time is left on average, and more
 * where the phone has not been away for so long.
 */
async function ageOf({ id, body }: Job, type: Service, age: number): Promise<number | undefined> {
  const since = steadyTime() - age
  const standing = await within(LONGEST_CHECK, askStanding({ id, type }))
  const isOpen = standing?.status === STATUS_PROCESSING && !isAnothers(standing.record?.driver_id)
  if (standing && !isOpen && !standing.isHis) return undefined
  const { request_time_out } = body as { request_time_out?: Numeric }
  return Math.min(steadyTime() - since, (timeToAnswer(request_time_out) * 1000) / 2)
}

async function offer<Body>(
  { type, job, title, call, open, ...steps }: Offer<Body>,
  body: Body,
  longestAge?: number,
) {
  const request = job(body)
  const age = longestAge === undefined ? 0 : await ageOf(request, type, longestAge)
  if (age === undefined || !store.getState().session.isOnline) return
  if (isTaken({ id: request.id, type })) return
  // Of the two jobs that fill his hands he may have lost one without a word.
  if (areHandsFull() && !steps.isStacked) await checkNextTrip()
  if (steps.refuseIfBusy?.(body)) return
  if (steps.isStacked) {
    if (isWaiting({ ...request, type })) return
    coverRequests({ id: request.id, type })
  }
  // A job that runs stays in hand, whatever is offered meanwhile.
  const isWorking = isOnTrip()
  if (steps.stopsTimer) backgroundTimer.stop()
  noteArrivalOfJob(age)
  ringForJob({ ...request, type }, Strings[title])
  if (steps.leavesQueue && !isWorking) leaveQueue()
  if (steps.clearsLastJob && !isWorking) putDown()
  call(Strings[title])
  open(body)
}

const statusOf = (job: { status?: Numeric }) => Number(job.status ?? STATUS_PROCESSING)

const tripOf = (body: TripBody): Job => ({ id: body.trip.trip_id, status: statusOf(body.trip), body })

const taxi: Offer<TripBody> = {
  type: TRIP_TYPE_NORMAL,
  job: tripOf,
  title: 'NewRequsetHeaderTitle',
  call: callDriver,
  open: body => NavigationService.reset('NewRequestScreen', { body }),
  refuseIfBusy: body => refuseIf(areHandsFull() || (isBusy() && !allowsNextTrip()), body),
  stopsTimer: true,
  leavesQueue: true,
  clearsLastJob: true,
}

/** Assigned from a queue. */
const taxiFromQueue: Offer<TripBody> = {
  ...taxi,
  leavesQueue: false,
  refuseIfBusy: body => refuseIf(areHandsFull(), body),
}

const rental: Offer<TripBody> = {
  type: TRIP_TYPE_RENTAL,
  job: tripOf,
  title: 'NewRentalRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('RentalNewRequest', { body }),
  clearsLastJob: true,
}

const parcel: Offer<LiveEventBody<'DLonNewRequest'>> = {
  type: TRIP_TYPE_PARCEL_DELIVERY,
  job: body => ({ id: body.parcel.parcel_id, status: statusOf(body.parcel), body }),
  title: 'NewParcelRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('ParcelNewRequest', { body }),
  stopsTimer: true,
  clearsLastJob: true,
}

const cargo: Offer<LiveEventBody<'CRonNewRequest'>> = {
  type: TRIP_TYPE_CARGO,
  job: body => ({ id: body.cargo.cargo_id, status: statusOf(body.cargo), body }),
  title: 'NewCargoRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('CargoNewRequest', { body }),
}

const food: Offer<LiveEventBody<'DELonOrder'>> = {
  type: TRIP_TYPE_FOOD_DELIVERY,
  // The event has an `id` of its own, which need not be the order's.
  job: ({ details }) => ({ id: details.id, status: ORDER_STATUS_PROCESSING, body: details }),
  title: 'NewFoodRequsetHeaderTitle',
  call: callOrNotify,
  // The orders in hand stay open beneath.
  open: ({ details }) => NavigationService.push('FoodNewRequest', { body: details }),
  isStacked: true,
}

/** Whether the company lets a driver take a next trip before the end of the running one. */
const allowsNextTrip = () => (store.getState().session.company_config?.trip_config.dropoff_radius ?? 0) > 0

function refuseIf(hasNoRoom: boolean, { driver_id, user_id, trip }: TripBody): boolean {
  if (!hasNoRoom) return false
  const { trip_id, is_schedule } = trip
  const { currentTrip } = store.getState().trip
  Slack.post({
    event: 'RequestOnRide',
    message: 'New Ride Request while on ride',
    currentTripId: currentTrip.id,
    newTripId: trip_id,
    currentTripType: currentTrip.type,
    newTripType: TRIP_TYPE_NORMAL,
    isScheduleNewRide: is_schedule,
  })
  RemoteLogger.e('Got the request while on trip', { request: { driver_id, user_id, trip } })
  tripApi.updateTripStatus({ _path: trip_id, trip_status: STATUS_REJECTED, driver_id, user_id, is_schedule })
  return true
}

const offering =
  <Body>(kind: Offer<Body>) =>
  (body: Body, { age }: LiveEvent) => {
    offer(kind, body, age)
  }

/** Jobs that ring and open a screen on which the driver answers. */
export const jobOffers = {
  onNewRequest: offering(taxi),
  assignRequest: offering(taxiFromQueue),
  RTonNewRequest: offering(rental),
  DLonNewRequest: offering(parcel),
  CRonNewRequest: offering(cargo),
  DELonOrder: offering(food),
}
