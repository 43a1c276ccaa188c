import isEqual from 'fast-deep-equal'
import type { Numeric } from '#/config/codes/TripPricing'
import { isSameJob } from '#/core/store/jobNames'
import { pStore, setTripField, store } from '#/core/store/store'
import type { CurrentTrip, KeptRequest, NewTripRequest } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'

// Offers of orders lie on top of each other. The phone keeps them all, so that a new start brings each popup back.

/** The requests that wait for the driver, the lowest first. */
export function keptRequests(): KeptRequest[] {
  const { coveredRequests = [], newTripRequest: request, newTripTimestamp: arrival } = store.getState().trip
  return request?.body ? [...coveredRequests, { request, arrival }] : coveredRequests
}

const USUAL_TIME = 30

/** The seconds that a driver has to answer, as his request says them. */
export const timeToAnswer = (timeOut: Numeric | undefined): number =>
  Number.parseInt(String(timeOut || USUAL_TIME), 10) || 0

/** The driver's time to answer runs from now on, or has run for these milliseconds. */
export const noteArrivalOfJob = (age = 0) =>
  store.dispatch(setTripField('newTripTimestamp', phoneTime() - age))

/** Offered: the request waits for its screen, as the application may start anew before the driver answers. */
export const keepRequest = (request: NewTripRequest) =>
  store.dispatch(setTripField('newTripRequest', request))

/** A message that comes twice must not open a second popup: one of the two would refuse what the other accepts. */
export const isWaiting = (request: NewTripRequest): boolean =>
  keptRequests().some(kept => isEqual(kept.request, request))

/** Before a request takes the place of the newest, whose popup stays open beneath. No job is kept twice. */
export function coverRequests(next: CurrentTrip): void {
  const kept = keptRequests()
  const covered = kept.filter(({ request }) => !isSameJob(request, next))
  if (kept.length > 0) store.dispatch(setTripField('coveredRequests', covered))
}

/** Saved at once: a request that came back after its accept would run out, and refuse the driver's own job. */
export function forgetRequest(request: NewTripRequest | undefined): void {
  const { newTripRequest, coveredRequests = [] } = store.getState().trip
  const others = coveredRequests.filter(kept => kept.request !== request)
  if (request && newTripRequest === request) store.dispatch(setTripField('newTripRequest', {}))
  else if (others.length < coveredRequests.length) store.dispatch(setTripField('coveredRequests', others))
  else return
  pStore.flush()
}

/**
 * A request whose accept the server may or may not have heard waits apart, where no newer one takes its place. Saved at
 * once, as above: a new start asks the server how it stands.
 */
export function noteAccept(request: NewTripRequest | undefined, isAccepted: boolean): void {
  const { newTripRequest, coveredRequests = [] } = store.getState().trip
  const kept = keptRequests().find(each => each.request === request)
  if (!kept) return
  if (newTripRequest === request) store.dispatch(setTripField('newTripRequest', {}))
  const others = coveredRequests.filter(each => each.request !== request)
  store.dispatch(setTripField('coveredRequests', [...others, { ...kept, isAccepted }]))
  pStore.flush()
}
