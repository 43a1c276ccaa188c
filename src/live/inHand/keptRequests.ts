import type { Numeric } from '#/config/codes/TripPricing'
import { isSameJob } from '#/core/store/jobNames'
import { pStore, setTripField, store } from '#/core/store/store'
import type { BookingAnswer, CurrentTrip, KeptRequest, NewTripRequest } from '#/core/store/TripSlice'
import { phoneTime } from '#/platform/phoneClock'

// The phone keeps each request until it is answered, so that its popup opens again after a reload. Requests for food
// orders lie on top of each other, and reminders lie beneath all requests. There is never more than one entry for a
// job.

/** All kept requests and reminders, the lowest first. */
export function keptRequests(): KeptRequest[] {
  const { coveredRequests = [], newTripRequest: request, newTripTimestamp: arrival } = store.getState().trip
  return request?.body ? [...coveredRequests, { request, arrival }] : coveredRequests
}

const keepCovered = (covered: KeptRequest[]) => store.dispatch(setTripField('coveredRequests', covered))

/** The request for a job, if the driver has yet to answer it. */
export const openRequestOf = (job: CurrentTrip): KeptRequest | undefined =>
  keptRequests().find(({ request, isAccepted }) => !isAccepted && isSameJob(request, job))

/** The requests that the driver has accepted and that the server has not answered yet. */
export const acceptedRequests = (): KeptRequest[] => keptRequests().filter(({ isAccepted }) => isAccepted)

/** Whether the driver has a request before him that he has yet to answer. Reminders do not count. */
export const isRinging = (): boolean =>
  keptRequests().some(({ request, isAccepted }) => !isAccepted && !request.isReminder)

/** Seconds. */
const USUAL_TIME = 30

/** How many seconds the driver has to answer, by the `request_time_out` of his request. */
export const timeToAnswer = (timeOut: Numeric | undefined): number =>
  Number.parseInt(String(timeOut || USUAL_TIME), 10) || 0

/** Whether the time to answer any request or reminder still runs. After it, a popup may be open that could not load. */
export const isTimeRunning = (): boolean =>
  keptRequests().some(({ request, arrival, isAccepted }) => {
    const { request_time_out } = Object(request.body) as { request_time_out?: Numeric }
    return !isAccepted && phoneTime() - arrival < timeToAnswer(request_time_out) * 1000
  })

/** Starts the driver's time to answer. `age` says for how many milliseconds it has been running already. */
export const noteArrivalOfJob = (age = 0) =>
  store.dispatch(setTripField('newTripTimestamp', phoneTime() - age))

/**
 * Call this before a new request takes the place of the one on top. The old one is kept beneath if it is a reminder, or
 * if the new one is for a food order (`isStacked`).
 */
export function coverRequests({ isStacked = false } = {}): void {
  const { coveredRequests = [], newTripRequest: request, newTripTimestamp: arrival } = store.getState().trip
  if (request?.body && (isStacked || request.isReminder))
    keepCovered([...coveredRequests, { request, arrival }])
}

/** Keeps a request until the driver has answered, also if the page is reloaded before that. */
export function keepRequest(request: NewTripRequest): void {
  const waits = request.isReminder && keptRequests().some(({ isAccepted }) => !isAccepted)
  if (waits)
    keepCovered([{ request, arrival: phoneTime() }, ...(store.getState().trip.coveredRequests ?? [])])
  else store.dispatch(setTripField('newTripRequest', request))
}

/**
 * The same job is offered again, maybe with other details. The newer request takes the place of the older one, and the
 * driver's time to answer runs on. If he has accepted the job and only the server's answer is missing, his time begins
 * anew.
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

/** Deletes a request. This is saved at once. Otherwise the driver could be asked again after a reload. */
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
 * Notes that the driver has accepted the request. It is kept until the server has answered, and newer requests do not take
 * its place. This is saved at once, so that the phone can ask the server after a reload what has become of it.
 */
export const keepAccept = (job: CurrentTrip, isForLater?: boolean) => markAccepted(job, true, isForLater)

/** The server has not got the driver's accept, so he has to answer the request again. */
export const reopenRequest = (job: CurrentTrip) => markAccepted(job, false)

/** Deletes the request if the driver has accepted it. From then on, no later accept waits for the answer to this one. */
export function forgetAccept(job: CurrentTrip): void {
  if (acceptedRequests().some(({ request }) => isSameJob(request, job))) forgetRequest(job)
}

/** The driver's answers to reminders that the server has not confirmed yet. */
export const unheardAnswers = (): BookingAnswer[] => store.getState().trip.bookingAnswers ?? []

export const isAnswerUnheard = (booking: CurrentTrip): boolean =>
  unheardAnswers().some(answer => isSameJob(answer, booking))

function keepAnswers(answers: BookingAnswer[]): void {
  store.dispatch(setTripField('bookingAnswers', answers))
  pStore.flush()
}

const answersToOthers = (booking: CurrentTrip) =>
  unheardAnswers().filter(answer => !isSameJob(answer, booking))

/** Keeps the driver's answer to a reminder until the server has confirmed it. The reminder does not open again. */
export function keepAnswer(answer: BookingAnswer): void {
  keepAnswers([...answersToOthers(answer), answer])
  forgetRequest(answer)
}

/** Deletes the driver's answer: the server has confirmed it, or nobody needs it any more. */
export function forgetAnswer(booking: CurrentTrip): void {
  if (isAnswerUnheard(booking)) keepAnswers(answersToOthers(booking))
}
