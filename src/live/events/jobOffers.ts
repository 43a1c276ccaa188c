import { within } from '#/base/within'
import {
  ORDER_STATUS_ASSIGNED,
  ORDER_STATUS_PROCESSING,
  STATUS_ACCEPTED,
  STATUS_PROCESSING,
  STATUS_REJECTED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { rowOf, type Service, serviceFacts } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { EventBus } from '#/core/EventBus'
import type { LiveEventBody } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store, until } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { checkAccepts } from '#/live/inHand/acceptJob'
import { checkNextTrip, LONGEST_CHECK } from '#/live/inHand/checkNextTrip'
import {
  areHandsFull,
  hasJobAhead,
  isAtJob,
  isHis,
  openAccepts,
  putDown,
  workInHand,
} from '#/live/inHand/heldJobs'
import {
  coverRequests,
  isRinging,
  noteArrivalOfJob,
  openRequestOf,
  renewRequest,
  timeToAnswer,
} from '#/live/inHand/keptRequests'
import { isAskedFor, isGone, noteKnownLoss, untilSaid } from '#/live/inHand/lastWord'
import { askUntilTold, type Told } from '#/live/inHand/standing'
import { leaveForRequest } from '#/live/location/queue'
import type { News } from '#/live/notifications/notices'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Slack } from '#/net/reports/Slack'
import { steadyTime } from '#/platform/phoneClock'
import { isForLater } from '#/rules/isForLater'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { callDriver, callOrNotify } from './callDriver'
import { ringForJob } from './ringForJob'

// What happens to a request that the server sends to the driver:
//
// - It comes at once: `offer` rings and opens its popup.
// - It has waited for the phone: `offerLate` first asks the server whether the job is still to be had.
// - It comes twice, or for a job that the driver has already: `isKnownToDriver` updates what the phone has, and nothing
//   rings.
// - The driver has no room for it: `offer` first makes sure of that, and then refuses it.

type TripBody = LiveEventBody<'onNewRequest'>

type Job = Omit<NewTripRequest, 'type'>

/** How a request of one kind is shown to the driver. */
type Offer<Body> = {
  type: Service
  job: (body: Body) => Job
  /** The same request as the platform words it for a job that it has already given to the driver. */
  asHis: (body: Body) => Body
  title: StringKey
  call: (news: News) => void
  open: (body: Body) => void
  /** Whether the driver's other jobs leave no room for this one. Left out if the driver may always be asked. */
  hasNoRoom?: (body: Body) => boolean
  /** Tells the server that the driver has no room for the job. */
  refuse?: (body: Body) => void
  leavesQueue?: boolean
  /** Clears what is left of the last job. */
  clearsLastJob?: boolean
  /** The popup opens on top of the popups that are there, and closes none of them. */
  isStacked?: boolean
}

const requestOf = <Body>(kind: Offer<Body>, body: Body): NewTripRequest => ({
  ...kind.job(body),
  type: kind.type,
})

/** Whether the driver has said that he stops after the jobs that he has. */
const isStopping = () => !!store.getState().session.isGoingOffline && workInHand().length > 0

/**
 * Whether the server has given the driver this job already, without asking him. The request for an order has the same
 * status in either case, so there only the order tells.
 */
function isGiven({ type, status, body }: NewTripRequest): boolean {
  const { delivery_status = status } = body as FoodOrder
  return Number(delivery_status) === rowOf(serviceFacts, type)?.accepted
}

/** A job that is the driver's already needs no room. */
function hasNoRoom<Body>(kind: Offer<Body>, body: Body): boolean {
  const request = requestOf(kind, body)
  return !isHis(request) && !isGiven(request) && (isStopping() || !!kind.hasNoRoom?.(body))
}

/**
 * The driver has accepted another job, and the server has not answered yet. If this request were refused now and that
 * accept came too late, the driver would have neither job. So this waits for the answer, but not for long. False if the
 * job of the request was called off meanwhile.
 */
async function outlastsOpenAccepts(request: NewTripRequest): Promise<boolean> {
  const wasGone = isGone(request)
  checkAccepts()
  await within(
    LONGEST_CHECK,
    untilSaid(() => openAccepts().length === 0),
  )
  return wasGone || !isGone(request)
}

/**
 * If this job rings already, its popup shows the newer request, and the driver's time to answer runs on. False if the job
 * does not ring.
 */
function renew(request: NewTripRequest): boolean {
  const open = openRequestOf(request)
  if (!open) return false
  renewRequest(request)
  NavigationService.renewRequest(open.request.body, request.body)
  return true
}

/** Whether the driver has this job already or is being asked about it. If so, the phone only keeps the newer request. */
function isKnownToDriver(request: NewTripRequest): boolean {
  if (isAskedFor(request)) renewRequest(request)
  return isHis(request) || renew(request)
}

/** Rings and opens the popup. The driver's time to answer has run since `ringsSince`. */
function ring<Body>(kind: Offer<Body>, body: Body, ringsSince: number): void {
  const request = requestOf(kind, body)
  coverRequests(kind)
  noteArrivalOfJob(steadyTime() - ringsSince)
  const news: News = { topic: 'request', job: request, message: Strings[kind.title] }
  ringForJob(request, news)
  if (kind.leavesQueue && !isAtJob()) leaveForRequest()
  // A running job stays in hand, whatever is offered meanwhile.
  if (kind.clearsLastJob && !isOnTrip()) putDown()
  kind.call(news)
  kind.open(body)
}

/**
 * Rings for a request, unless the driver is offline or knows the job already. If he has no room for the job, the phone
 * refuses it; before that, it makes sure of the jobs that take the room. It refuses nothing while the server has not said
 * how the job stands (`isUnsure`).
 */
async function offer<Body>(
  kind: Offer<Body>,
  body: Body,
  { ringsSince = steadyTime(), isUnsure = false } = {},
): Promise<'rings' | 'no room' | 'nothing to do'> {
  if (!store.getState().session.isOnline) return 'nothing to do'
  const request = requestOf(kind, body)
  // The driver may have lost his next job without a message.
  if (areHandsFull() && !kind.isStacked && !isHis(request)) await checkNextTrip()
  if (hasNoRoom(kind, body) && openAccepts().length > 0 && !(await outlastsOpenAccepts(request)))
    return 'nothing to do'
  if (isKnownToDriver(request)) return 'nothing to do'
  if (hasNoRoom(kind, body)) {
    if (!isUnsure) kind.refuse?.(body)
    return 'no room'
  }
  ring(kind, body, ringsSince)
  return 'rings'
}

type LateRequest = {
  /** What the server says of the job, if it has answered soon enough. */
  told?: Told
  /** Its answer, which may still come. */
  answer: Promise<Told | undefined>
  /** The `steadyTime` from which on the request counts as ringing. */
  ringsSince: number
}

/**
 * Asks the server about a request that has waited for the phone, and lets a request that rings end first. Returns nothing
 * if the job is no longer to be had.
 *
 * Nobody tells how much of the driver's time to answer is left. On average it is half of it, and more if the phone was
 * away for less than that.
 */
async function checkLateRequest(
  request: NewTripRequest,
  longestWait: number,
): Promise<LateRequest | undefined> {
  const sentAt = steadyTime() - longestWait
  const answer = askUntilTold(request)
  const told = await within(LONGEST_CHECK, answer)
  if (told?.standing === 'lost' || told?.standing === 'done') return undefined
  if (isRinging() && !openRequestOf(request)) {
    await until(() => !isRinging())
    // The job may have gone while the other request rang.
    return checkLateRequest(request, steadyTime() - sentAt)
  }
  const { request_time_out } = request.body as { request_time_out?: Numeric }
  const halfOfTime = (timeToAnswer(request_time_out) * 1000) / 2
  return { told, answer, ringsSince: Math.max(sentAt, steadyTime() - halfOfTime) }
}

/** The server has answered late about a request that rings already. */
function correctPopup<Body>(kind: Offer<Body>, body: Body, { standing }: Told): void {
  const request = requestOf(kind, body)
  if (standing === 'his') renew(requestOf(kind, kind.asHis(body)))
  // If the driver has answered, the reply to his answer tells him what has become of the job.
  else if (standing !== 'offered' && openRequestOf(request)) {
    // If the popup has not opened yet, it reads this when it opens, and closes at once.
    noteKnownLoss(request)
    EventBus.post('request_over', request)
  }
}

/** Offers a request that has waited for the phone, for `longestWait` milliseconds at the most. */
async function offerLate<Body>(kind: Offer<Body>, body: Body, longestWait: number): Promise<void> {
  const late = await checkLateRequest(requestOf(kind, body), longestWait)
  if (!late) return
  const { told, answer, ringsSince } = late
  if (told) {
    offer(kind, told.standing === 'his' ? kind.asHis(body) : body, { ringsSince })
    return
  }

  // The server is slow. The phone rings all the same, because a rider may be waiting, and follows the answer when it
  // comes.
  const outcome = await offer(kind, body, { ringsSince, isUnsure: true })
  if (outcome === 'nothing to do') return
  const toldLater = await answer
  // If the server cannot tell, the request ends there by its own time.
  if (!toldLater) return
  if (outcome === 'rings') correctPopup(kind, body, toldLater)
  else if (toldLater.standing === 'his') offer(kind, kind.asHis(body))
  else if (toldLater.standing === 'offered') kind.refuse?.(body)
}

const statusOf = (job: { status?: Numeric }) => Number(job.status ?? STATUS_PROCESSING)

const tripOf = (body: TripBody): Job => ({ id: body.trip.trip_id, status: statusOf(body.trip), body })

const tripAsHis = (body: TripBody): TripBody => ({ ...body, trip: { ...body.trip, status: STATUS_ACCEPTED } })

/** A ride for later needs no room now. */
const lacksRoom = ({ trip }: TripBody): boolean => !isForLater(trip) && areHandsFull()

const taxi: Offer<TripBody> = {
  type: TRIP_TYPE_NORMAL,
  job: tripOf,
  asHis: tripAsHis,
  title: 'NewRequsetHeaderTitle',
  call: callDriver,
  open: body => NavigationService.reset('NewRequestScreen', { body }),
  hasNoRoom: body => lacksRoom(body) || (hasJobAhead() && !allowsNextTrip()),
  refuse: refuseTrip,
  leavesQueue: true,
  clearsLastJob: true,
}

/** A trip that the server gives to the first driver of a queue. */
const taxiFromQueue: Offer<TripBody> = {
  ...taxi,
  leavesQueue: false,
  hasNoRoom: lacksRoom,
}

const rental: Offer<TripBody> = {
  type: TRIP_TYPE_RENTAL,
  job: tripOf,
  asHis: tripAsHis,
  title: 'NewRentalRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('RentalNewRequest', { body }),
  clearsLastJob: true,
}

const parcel: Offer<LiveEventBody<'DLonNewRequest'>> = {
  type: TRIP_TYPE_PARCEL_DELIVERY,
  job: body => ({ id: body.parcel.parcel_id, status: statusOf(body.parcel), body }),
  asHis: body => ({ ...body, parcel: { ...body.parcel, status: STATUS_ACCEPTED } }),
  title: 'NewParcelRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('ParcelNewRequest', { body }),
  clearsLastJob: true,
}

const cargo: Offer<LiveEventBody<'CRonNewRequest'>> = {
  type: TRIP_TYPE_CARGO,
  job: body => ({ id: body.cargo.cargo_id, status: statusOf(body.cargo), body }),
  asHis: body => ({ ...body, cargo: { ...body.cargo, status: STATUS_ACCEPTED } }),
  title: 'NewCargoRequsetHeaderTitle',
  call: callOrNotify,
  open: body => NavigationService.reset('CargoNewRequest', { body }),
}

const food: Offer<LiveEventBody<'DELonOrder'>> = {
  type: TRIP_TYPE_FOOD_DELIVERY,
  // The event has an `id` of its own, which may differ from the order's.
  job: ({ details }) => ({ id: details.id, status: ORDER_STATUS_PROCESSING, body: details }),
  asHis: event => ({ ...event, details: { ...event.details, delivery_status: ORDER_STATUS_ASSIGNED } }),
  title: 'NewFoodRequsetHeaderTitle',
  call: callOrNotify,
  // The driver's running orders stay open beneath the popup.
  open: ({ details }) => NavigationService.push('FoodNewRequest', { body: details }),
  isStacked: true,
}

/** Whether the company lets a driver take a next trip before the end of the running one. */
const allowsNextTrip = () => (store.getState().session.company_config?.trip_config.dropoff_radius ?? 0) > 0

function refuseTrip({ driver_id, user_id, trip }: TripBody): void {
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
}

const offering =
  <Body>(kind: Offer<Body>) =>
  (body: Body, { age }: LiveEvent): Promise<unknown> => {
    // If the job rings already, a late request only updates its popup.
    const isLate = age !== undefined && !openRequestOf(requestOf(kind, body))
    return isLate ? offerLate(kind, body, age) : offer(kind, body)
  }

/** The handlers of all requests. Each rings and opens a popup in which the driver answers. */
export const jobOffers = {
  onNewRequest: offering(taxi),
  assignRequest: offering(taxiFromQueue),
  RTonNewRequest: offering(rental),
  DLonNewRequest: offering(parcel),
  CRonNewRequest: offering(cargo),
  DELonOrder: offering(food),
}
