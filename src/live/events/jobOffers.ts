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
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { EventBus } from '#/core/EventBus'
import type { LiveEventBody } from '#/core/liveEvents'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store, until } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import type { LiveEvent } from '#/live/channel/readLiveEvent'
import { checkAccepts } from '#/live/inHand/acceptJob'
import { checkNextTrip, LONGEST_CHECK } from '#/live/inHand/checkNextTrip'
import { areHandsFull, hasJobAhead, isHis, openAccepts, putDown } from '#/live/inHand/heldJobs'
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
import type { News } from '#/live/notifications/notices'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Slack } from '#/net/reports/Slack'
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
  /** What the platform sends where the job is his already. */
  asHis: (body: Body) => Body
  title: StringKey
  call: (news: News) => void
  open: (body: Body) => void
  /** Whether a driver at work can take no such job now. */
  hasNoRoom?: () => boolean
  refuse?: (body: Body) => void
  leavesQueue?: boolean
  /** What is left of the last job goes. */
  clearsLastJob?: boolean
  /** Its popup opens over those that are there, and closes none. */
  isStacked?: boolean
}

type Late = { told?: Told; age: number; answer?: Promise<Told | undefined> }

/**
 * For a request that has waited for the phone: how it stands, and for how many milliseconds it counts as having rung;
 * nothing when it is over. It comes after one that rings. Nobody tells how much of its time is left: half on average, and
 * more where the phone was away for less.
 */
async function standingOfLate(
  { id, body }: Job,
  type: Service,
  sentBefore: number,
): Promise<Late | undefined> {
  const since = steadyTime() - sentBefore
  const answer = askUntilTold({ id, type })
  const told = await within(LONGEST_CHECK, answer)
  if (told?.standing === 'lost' || told?.standing === 'done') return undefined
  if (isRinging() && !openRequestOf({ id, type })) {
    await until(() => !isRinging())
    return standingOfLate({ id, body }, type, steadyTime() - since)
  }
  const { request_time_out } = body as { request_time_out?: Numeric }
  const age = Math.min(steadyTime() - since, (timeToAnswer(request_time_out) * 1000) / 2)
  return { told, age, answer: told ? undefined : answer }
}

/** What is said of a job that rings already. Its popup shows the newer words, and the driver's time runs on. */
function renew(request: NewTripRequest): boolean {
  const open = openRequestOf(request)
  if (!open) return false
  renewRequest(request)
  NavigationService.renewRequest(open.request.body, request.body)
  return true
}

async function offer<Body>(kind: Offer<Body>, given: Body, sentBefore?: number) {
  const { type, title, ...steps } = kind
  const requestOf = (body: Body): NewTripRequest => ({ ...kind.job(body), type })
  const isLate = sentBefore !== undefined && !openRequestOf(requestOf(given))
  const late: Late | undefined = isLate ? await standingOfLate(kind.job(given), type, sentBefore) : { age: 0 }
  const heardAt = steadyTime()
  if (!late || !store.getState().session.isOnline) return
  const { told, age, answer } = late
  const body = told?.standing === 'his' ? kind.asHis(given) : given
  const request = requestOf(body)
  const hasNoRoom = () => !isHis(request) && request.status !== STATUS_ACCEPTED && !!steps.hasNoRoom?.()
  // Of the two jobs that fill his hands he may have lost one without a word.
  if (areHandsFull() && !steps.isStacked && !isHis(request)) await checkNextTrip()
  // An accept of his is on its way, and may come too late: then he would have neither job.
  if (hasNoRoom() && openAccepts().length > 0) {
    const wasOver = isGone(request)
    checkAccepts()
    await within(
      LONGEST_CHECK,
      untilSaid(() => openAccepts().length === 0),
    )
    // It was called off meanwhile.
    if (isGone(request) && !wasOver) return
  }
  if (isAskedFor(request)) renewRequest(request)
  if (isHis(request) || renew(request)) return
  if (hasNoRoom()) {
    if (!answer) return steps.refuse?.(body)
    // It may be his by now. Where the server cannot tell, its own time runs out.
    const standing = (await answer)?.standing
    if (standing === 'his') offer(kind, kind.asHis(given))
    else if (standing === 'offered') steps.refuse?.(body)
    return
  }
  coverRequests(steps)
  // A job that runs stays in hand, whatever is offered meanwhile.
  const isWorking = isOnTrip()
  noteArrivalOfJob(age + steadyTime() - heardAt)
  const news: News = { topic: 'request', job: request, message: Strings[title] }
  ringForJob(request, news)
  if (steps.leavesQueue && !isWorking) leaveQueue()
  if (steps.clearsLastJob && !isWorking) putDown()
  steps.call(news)
  steps.open(body)

  // It rings, for somebody may be waiting, but a slow server may know better.
  const later = await answer
  if (later?.standing === 'his') renew(requestOf(kind.asHis(given)))
  // Whoever has answered hears by that what has become of it.
  else if (later && later.standing !== 'offered' && openRequestOf(request)) {
    // Its popup may not have opened yet, and closes at once then.
    noteKnownLoss(request)
    EventBus.post('request_over', request)
  }
}

const statusOf = (job: { status?: Numeric }) => Number(job.status ?? STATUS_PROCESSING)

const tripOf = (body: TripBody): Job => ({ id: body.trip.trip_id, status: statusOf(body.trip), body })

const tripAsHis = (body: TripBody): TripBody => ({ ...body, trip: { ...body.trip, status: STATUS_ACCEPTED } })

const taxi: Offer<TripBody> = {
  type: TRIP_TYPE_NORMAL,
  job: tripOf,
  asHis: tripAsHis,
  title: 'NewRequsetHeaderTitle',
  call: callDriver,
  open: body => NavigationService.reset('NewRequestScreen', { body }),
  hasNoRoom: () => areHandsFull() || (hasJobAhead() && !allowsNextTrip()),
  refuse: refuseTrip,
  leavesQueue: true,
  clearsLastJob: true,
}

/** Assigned from a queue. */
const taxiFromQueue: Offer<TripBody> = {
  ...taxi,
  leavesQueue: false,
  hasNoRoom: areHandsFull,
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
  // The event has an `id` of its own, which need not be the order's.
  job: ({ details }) => ({ id: details.id, status: ORDER_STATUS_PROCESSING, body: details }),
  asHis: event => ({ ...event, details: { ...event.details, delivery_status: ORDER_STATUS_ASSIGNED } }),
  title: 'NewFoodRequsetHeaderTitle',
  call: callOrNotify,
  // The orders in hand stay open beneath.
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
