import type { Numeric } from '#/config/codes/TripPricing'
import { isSameJob } from '#/core/store/jobNames'
import { pStore, setTripField, store } from '#/core/store/store'
import type { BookingAnswer, CurrentTrip, KeptRequest, NewTripRequest } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'

// The phone keeps each request until it is answered, so that a new start brings its popup back. Offers of orders lie on
// top of each other, and reminders beneath all offers. A job has one entry at the most, whatever is said of it meanwhile.

/** The requests that wait for the driver, the lowest first. */
export function keptRequests(): KeptRequest[] {
  const { coveredRequests = [], newTripRequest: request, newTripTimestamp: arrival } = store.getState().trip
  return request?.body ? [...coveredRequests, { request, arrival }] : coveredRequests
}

const keepCovered = (covered: KeptRequest[]) => store.dispatch(setTripField('coveredRequests', covered))

/** The entry of a job, unless the phone only waits to hear whether its accept was heard. */
export const openRequestOf = (job: CurrentTrip): KeptRequest | undefined =>
  keptRequests().find(({ request, isAccepted }) => !isAccepted && isSameJob(request, job))

/** The requests that the driver has accepted, as long as the phone keeps them for the server's answer. */
export const acceptedRequests = (): KeptRequest[] => keptRequests().filter(({ isAccepted }) => isAccepted)

/** Whether an offer waits for the driver's answer, before his eyes. */
export const isRinging = (): boolean =>
  keptRequests().some(({ request, isAccepted }) => !isAccepted && !request.isReminder)

const USUAL_TIME = 30

/** The seconds that a driver has to answer, as his request says them. */
export const timeToAnswer = (timeOut: Numeric | undefined): number =>
  Number.parseInt(String(timeOut || USUAL_TIME), 10) || 0

/** The driver's time to answer runs from now on, or has run for these milliseconds. */
export const noteArrivalOfJob = (age = 0) =>
  store.dispatch(setTripField('newTripTimestamp', phoneTime() - age))

/** Before an offer takes the place of the newest. One of orders leaves that open beneath, and all leave a reminder. */
export function coverRequests({ isStacked = false } = {}): void {
  const { coveredRequests = [], newTripRequest: request, newTripTimestamp: arrival } = store.getState().trip
  if (request?.body && (isStacked || request.isReminder))
    keepCovered([...coveredRequests, { request, arrival }])
}

/** Offered: the request waits for its screen, as the application may start anew before the driver answers. */
export function keepRequest(request: NewTripRequest): void {
  const waits = request.isReminder && keptRequests().some(({ isAccepted }) => !isAccepted)
  if (waits)
    keepCovered([{ request, arrival: phoneTime() }, ...(store.getState().trip.coveredRequests ?? [])])
  else store.dispatch(setTripField('newTripRequest', request))
}

/**
 * The job is offered once more, with other words: its popup shows the newer ones, and the driver's time runs on. Where only
 * an accept of his is in doubt, his time begins anew.
 */
export function renewRequest(request: NewTripRequest): void {
  const { newTripRequest, coveredRequests = [] } = store.getState().trip
  if (newTripRequest && isSameJob(newTripRequest, request))
    store.dispatch(setTripField('newTripRequest', request))
  else
    keepCovered(
      coveredRequests.map(kept => {
        if (!isSameJob(kept.request, request)) return kept
        return { ...kept, request, arrival: kept.isAccepted ? phoneTime() : kept.arrival }
      }),
    )
}

/** Saved at once, or a new start would ask the driver again what he has answered. */
export function forgetRequest(job: CurrentTrip): void {
  const { newTripRequest, coveredRequests = [] } = store.getState().trip
  const others = coveredRequests.filter(({ request }) => !isSameJob(request, job))
  if (newTripRequest && isSameJob(newTripRequest, job)) store.dispatch(setTripField('newTripRequest', {}))
  else if (others.length < coveredRequests.length) keepCovered(others)
  else return
  pStore.flush()
}

function markAccepted(job: CurrentTrip, isAccepted: boolean, isForLater = false): void {
  const { newTripRequest, coveredRequests = [] } = store.getState().trip
  const kept = keptRequests().find(({ request }) => isSameJob(request, job))
  if (!kept) return
  if (newTripRequest && isSameJob(newTripRequest, job)) store.dispatch(setTripField('newTripRequest', {}))
  const others = coveredRequests.filter(({ request }) => !isSameJob(request, job))
  keepCovered([...others, { ...kept, isAccepted, isForLater }])
  pStore.flush()
}

/**
 * The driver has accepted a request: it waits apart for the server's answer, where no newer one takes its place. Saved at
 * once, as above: a new start asks the server how it stands.
 */
export const keepAccept = (job: CurrentTrip, isForLater?: boolean) => markAccepted(job, true, isForLater)

/** The server has not heard the accept, so the request waits for the driver's answer again. */
export const reopenRequest = (job: CurrentTrip) => markAccepted(job, false)

/** No later accept waits for the answer to this one any more. */
export function forgetAccept(job: CurrentTrip): void {
  if (acceptedRequests().some(({ request }) => isSameJob(request, job))) forgetRequest(job)
}

/** What the driver has answered to reminders, and the server has not heard yet. */
export const unheardAnswers = (): BookingAnswer[] => store.getState().trip.bookingAnswers ?? []

export const isAnswerUnheard = (booking: CurrentTrip): boolean =>
  unheardAnswers().some(answer => isSameJob(answer, booking))

function keepAnswers(answers: BookingAnswer[]): void {
  store.dispatch(setTripField('bookingAnswers', answers))
  pStore.flush()
}

const answersToOthers = (booking: CurrentTrip) =>
  unheardAnswers().filter(answer => !isSameJob(answer, booking))

/** Answered: the reminder does not open again, and a new start sends what the server has yet to hear. */
export function keepAnswer(answer: BookingAnswer): void {
  keepAnswers([...answersToOthers(answer), answer])
  forgetRequest(answer)
}

/** The server has heard it, or nobody waits for it any more. */
export function forgetAnswer(booking: CurrentTrip): void {
  if (isAnswerUnheard(booking)) keepAnswers(answersToOthers(booking))
}
