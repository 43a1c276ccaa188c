import type { Id } from '#/base/ids'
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
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import type { NewTripRequest } from '#/core/store/TripSlice'
import type { LiveChannelMessage } from '#/live/channel/LiveChannelMessage'
import { areHandsFull, isTaken, putDown } from '#/live/inHand/heldJobs'
import { coverRequests, isWaiting, noteArrivalOfJob } from '#/live/inHand/keptRequests'
import { openAlone } from '#/live/inHand/returnToWork'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Slack } from '#/net/reports/Slack'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { backgroundTimer } from '#/platform/backgroundTimer'
import { isOnTrip } from '#/rules/isOnTrip'
import { type StringKey, Strings } from '#/strings/Strings'
import { bodyOf } from './bodyOf'
import { callDriver, callOrNotify } from './callDriver'
import { leaveQueue, ringForJob } from './ringForJob'

type Body = {
  driver_id?: Id
  user_id?: Id
  trip?: { trip_id?: Id; status?: Numeric; is_schedule?: Numeric }
  parcel?: { parcel_id?: Id; status?: Numeric }
  cargo?: { cargo_id?: Id; status?: Numeric }
  /** Of a food order. The event has an `id` of its own, which need not be the order's. */
  details?: FoodOrder
}

type Job = Omit<NewTripRequest, 'type'>

/** How a job of one kind is offered to the driver. */
type Offer = {
  type: Service
  job: (body: Body) => Job
  title: StringKey
  call: (message: string) => void
  open: (body: Body) => void
  /** Answers for a driver who can take no such job now. True when it has. */
  refuseIfBusy?: (body: Body) => boolean
  /** The screen that ran the phone's shared timer is about to close. */
  stopsTimer?: boolean
  leavesQueue?: boolean
  /** What is left of the last job goes. */
  clearsLastJob?: boolean
  /** Its popup opens over those that are there, and closes none. */
  isStacked?: boolean
}

function offer({ type, job, title, call, open, ...steps }: Offer, body: Body): void {
  const request = job(body)
  if (request.id === undefined) {
    console.warn('A request without a job', body)
    return
  }
  if (isTaken({ id: request.id, type }) || steps.refuseIfBusy?.(body)) return
  if (steps.isStacked) {
    if (isWaiting({ ...request, type })) return
    coverRequests({ id: request.id, type })
  }
  // A job that runs stays in hand, whatever is offered meanwhile.
  const isWorking = isOnTrip()
  if (steps.stopsTimer) backgroundTimer.stop()
  noteArrivalOfJob()
  ringForJob({ ...request, type }, Strings[title])
  if (steps.leavesQueue && !isWorking) leaveQueue()
  if (steps.clearsLastJob && !isWorking) putDown()
  call(Strings[title])
  open(body)
}

const statusOf = (job: { status?: Numeric } | undefined) => Number(job?.status ?? STATUS_PROCESSING)

const tripOf = (body: Body): Job => ({ id: body.trip?.trip_id, status: statusOf(body.trip), body })

const taxi: Offer = {
  type: TRIP_TYPE_NORMAL,
  job: tripOf,
  title: 'NewRequsetHeaderTitle',
  call: callDriver,
  open: body => openAlone('NewRequestScreen', { body }),
  refuseIfBusy: body => refuseIf(areHandsFull() || (isOnTrip() && !allowsNextTrip()), body),
  stopsTimer: true,
  leavesQueue: true,
  clearsLastJob: true,
}

/** Assigned from a queue. */
const taxiFromQueue: Offer = {
  ...taxi,
  leavesQueue: false,
  refuseIfBusy: body => refuseIf(areHandsFull(), body),
}

const rental: Offer = {
  type: TRIP_TYPE_RENTAL,
  job: tripOf,
  title: 'NewRentalRequsetHeaderTitle',
  call: callOrNotify,
  open: body => openAlone('RentalNewRequest', { body }),
  clearsLastJob: true,
}

const parcel: Offer = {
  type: TRIP_TYPE_PARCEL_DELIVERY,
  job: body => ({ id: body.parcel?.parcel_id, status: statusOf(body.parcel), body }),
  title: 'NewParcelRequsetHeaderTitle',
  call: callOrNotify,
  open: body => openAlone('ParcelNewRequest', { body }),
  stopsTimer: true,
  clearsLastJob: true,
}

const cargo: Offer = {
  type: TRIP_TYPE_CARGO,
  job: body => ({ id: body.cargo?.cargo_id, status: statusOf(body.cargo), body }),
  title: 'NewCargoRequsetHeaderTitle',
  call: callOrNotify,
  open: body => openAlone('CargoNewRequest', { body }),
}

const food: Offer = {
  type: TRIP_TYPE_FOOD_DELIVERY,
  job: ({ details }) => ({ id: details?.id, status: ORDER_STATUS_PROCESSING, body: details }),
  title: 'NewFoodRequsetHeaderTitle',
  call: callOrNotify,
  // The orders in hand stay open beneath.
  open: ({ details }) => details && NavigationService.push('FoodNewRequest', { body: details }),
  isStacked: true,
}

/** Whether the company lets a driver take a next trip before the end of the running one. */
const allowsNextTrip = () => (store.getState().session.company_config?.trip_config.dropoff_radius ?? 0) > 0

function refuseIf(isBusy: boolean, { driver_id, user_id, trip }: Body): boolean {
  if (!isBusy || trip?.trip_id === undefined) return false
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

const offering = (kind: Offer) => (message: LiveChannelMessage) => offer(kind, bodyOf<Body>(message))

/** Jobs that ring and open a screen on which the driver answers. */
export const jobOffers = {
  onNewRequest: offering(taxi),
  [ApiEndpoints.SOCKET_QUEUE_ASSIGN_REQUEST]: offering(taxiFromQueue),
  [ApiEndpoints.SOCKET_RENTAL_NEW_REQUEST]: offering(rental),
  [ApiEndpoints.SOCKET_PARCEL_DELIVERY_NEW_REQUEST]: offering(parcel),
  [ApiEndpoints.SOCKET_CARGO_DELIVERY_NEW_REQUEST]: offering(cargo),
  [ApiEndpoints.SOCKET_FOOD_NEW_REQUEST]: offering(food),
}
