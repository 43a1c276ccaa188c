import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { isOpenFor, isRouteOpen } from '#/core/navigation/NavigationService'
import type { JobRecord } from '#/core/records/job'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { dropNotes, isAtHandover, note } from '#/core/store/jobNotes'
import { forgetProof } from '#/core/store/keptProof'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { endJobNotices, endTopic, numberOf } from '#/live/notifications/notices'
import { isBusy, isOnTrip } from '#/rules/isOnTrip'
import { forgetAccept, forgetAnswer } from './keptRequests'
import { askedJobs, isAskedFor, noteGone, noteHis } from './lastWord'
import { dueJobs, isBegun, isListed, isLoad, listedJobs, listJob, unlistJob } from './listedJobs'
import { dropPath } from './roads'

// What is in hand

/** Whether this is the job that the driver is working on. */
export function isRunningJob(type: number | undefined, id: Id | undefined): boolean {
  const { trip, currentTrip } = store.getState().trip
  return isSameId(trip?.id ?? currentTrip.id, id) && (currentTrip.type ?? type) === type
}

/** The record of a job, if it is the one that the driver is working on. The phone keeps no other. */
export function storedJob<Job extends JobRecord>(type: number, id: Id | undefined): Job | undefined {
  const { trip } = store.getState().trip
  return trip?.id !== undefined && isRunningJob(type, id) ? (trip as Job) : undefined
}

/** The finished job whose end screen the driver has not left yet. */
export function endedJob(): CurrentTrip | undefined {
  const { jobEnd } = store.getState().trip
  return jobEnd && { id: jobEnd.trip.id, type: jobEnd.type }
}

/** The rides, rentals and parcels that follow the running job, in the order in which they became the driver's. */
export const waitingTrips = (): CurrentTrip[] => {
  const { nextTrip, furtherTrips = [] } = store.getState().trip
  return [nextTrip, ...furtherTrips].filter(trip => trip?.id !== undefined)
}

function keepWaitingTrips([next = {}, ...further]: CurrentTrip[]): void {
  store.dispatch(setTripField('nextTrip', next))
  store.dispatch(setTripField('furtherTrips', further))
}

/** Whether the job is a ride, rental or parcel that follows the running job. */
export const waitsForTurn = (job: CurrentTrip): boolean => waitingTrips().some(trip => isSameJob(trip, job))

/** The finished job whose end screen is still open, the running job, and those that follow it. */
const heldJobs = (): (CurrentTrip | undefined)[] => {
  const { currentTrip } = store.getState().trip
  return [endedJob(), isOnTrip() ? currentTrip : undefined, ...waitingTrips()]
}

/** Whether the job is running, waits as the next one, or has ended and its end screen is still open. */
export const isHeld = (job: CurrentTrip): boolean => heldJobs().some(held => isSameJob(held, job))

/** The driver's job with this id, of any service. */
export const findKnownJob = (id: Id): CurrentTrip | undefined =>
  [...heldJobs(), ...listedJobs()].find(job => isSameId(job?.id, id))

/**
 * All jobs that the driver has begun and not ended, and those that he should have begun by now, the most urgent first.
 * While there are any, only the driver himself can take himself offline.
 */
export function workInHand(): CurrentTrip[] {
  const [ended, running, ...waiting] = heldJobs()
  // A booking that the driver has accepted for later is not in hand yet.
  const asked = askedJobs()
    .filter(({ isForLater }) => !isForLater)
    .map(({ id, type }) => ({ id, type }))
  const jobs = [ended, running, ...begunJobs(), ...waiting, ...asked, ...dueJobs()].filter(
    job => job?.id !== undefined,
  ) as CurrentTrip[]
  return jobs.filter((job, place) => jobs.findIndex(each => isSameJob(each, job)) === place)
}

/**
 * Whether the job is a food order or cargo. The driver can carry several of these, also beside other jobs. Bookings are
 * in a list as well, but do not count here: see `isListed`.
 */
export const isFromList = ({ type }: CurrentTrip): boolean => !!routesOfJob(type)?.isFromList

/** Whether the driver has this job or has accepted it. A request for it then brings nothing new. */
export const isHis = (job: CurrentTrip): boolean =>
  isHeld(job) ||
  isAskedFor(job) ||
  // A listed booking does not count, because the driver still gets a reminder of it.
  (isFromList(job) && isListed(job))

/** The orders and loads that the driver has begun. */
function begunJobs(): CurrentTrip[] {
  const { currentTrip } = store.getState().trip
  const others = dueJobs().filter(job => !isSameJob(job, currentTrip))
  return (isOnTrip() ? [currentTrip, ...others] : others).filter(isBegun)
}

/** Whether the driver is on the screen of an order or a load that he has not put down. Requests may cover it. */
const isOnScreen = (job: CurrentTrip): boolean =>
  isFromList(job) && isOnTrip() && isRouteOpen(routesOfJob(job.type)?.onTrip)

/**
 * Whether this is the order in hand, and no screen asks how it stands. Its courier has gone back to his home, or the
 * application has started with a request or a tapped notice.
 */
export const isWithoutScreen = (order: CurrentTrip): boolean =>
  order.type === TRIP_TYPE_FOOD_DELIVERY && isRunningJob(order.type, order.id) && !isOnScreen(order)

/** Whether its courier has gone back to his home. The order stays in hand, and its road goes on. */
export const isLeftForHome = (order: CurrentTrip): boolean => isWithoutScreen(order) && isRouteOpen('Home')

/** Whether a job fills the driver's screen. A courier who has gone back to his home is free for other work. */
export const isAtJob = (): boolean => isOnTrip() && !isLeftForHome(store.getState().trip.currentTrip)

/**
 * Whether the driver proves a handover of this load. The proof may stay open for long without a touch: he waits for whoever
 * is to sign.
 */
const isProving = ({ id }: CurrentTrip): boolean => isOpenFor('ParcelSelectImage', id)

/**
 * Whether the driver has to finish another job before this one opens by itself. Until then, an order or a load waits in
 * its list, and a ride, rental or parcel waits as the next job.
 *
 * What he has begun keeps his screen: one press there must reach the customer before whom he stands. A ride, rental or
 * parcel counts as begun once it is his, an order or a load once he has arrived where he fetches it. Only a load makes
 * way, and only for a ride, a rental or a parcel, because no rider can wait for a long haul. While he takes the load or
 * hands it over it does not, and then he first has to see what to collect.
 */
export function isBehindAnother(job: CurrentTrip): boolean {
  const { currentTrip } = store.getState().trip
  if (isBusy()) return !isSameJob(currentTrip, job)
  const begun = begunJobs()
  // Among those he chooses himself, in their lists.
  if (begun.some(each => isSameJob(each, job))) return false
  if (isFromList(job)) return begun.length > 0 || (isOnScreen(currentTrip) && !isSameJob(currentTrip, job))
  return begun.some(each => !isLoad(each.type) || isAtHandover(each) || isProving(each))
}

/** Whether the driver works on this job, or has begun it and put it down. */
export const isUnderWay = (job: CurrentTrip): boolean =>
  isRunningJob(job.type, job.id) || begunJobs().some(each => isSameJob(each, job))

/**
 * Whether the driver may open any order or load from its list. He may not while a ride, a rental or a parcel runs, or
 * before he has left the end screen of another job.
 */
export const mayChoose = (): boolean => !isBusy() && !endedJob()

/**
 * The job that fills the driver's screen, at the start, after another job has ended, and whenever he goes back to his
 * work: the one on which he works, also if he has opened it in his lists while another is aboard. He may stand before its
 * customer, and the phone may have ended the page behind his navigation. Nothing if he has none, or if he chooses one in
 * his lists.
 */
export function jobInFront(): CurrentTrip | undefined {
  const { currentTrip } = store.getState().trip
  if (isOnTrip()) return currentTrip
  const [begun, ...others] = begunJobs()
  return others.length > 0 ? undefined : begun
}

/** The accepted jobs that the server has not confirmed yet, as far as they would keep the driver from other jobs. */
export const openAccepts = () =>
  askedJobs().filter(job => job.id !== undefined && !job.isForLater && !isFromList(job) && !isHeld(job))

/** Whether the driver has accepted another job before this one, and the server has not answered that accept yet. */
export const isPromisedLater = (job: CurrentTrip): boolean =>
  openAccepts().findIndex(asked => isSameJob(asked, job)) > 0

/**
 * The number of jobs that a new ride would wait for: the one in front, those after it, and those accepted without an answer.
 * A load does not count, because a ride waits for its handover at most.
 */
function jobsAhead(): number {
  const isTaken = isBusy() || begunJobs().some(({ type }) => !isLoad(type))
  return Number(isTaken) + waitingTrips().length + openAccepts().length
}

/** Whether a new ride would have to wait. The company may not allow drivers to take such a next job. */
export const hasJobAhead = (): boolean => jobsAhead() > 0

/** Whether the driver has two jobs already. He can take no third one. */
export const areHandsFull = (): boolean => jobsAhead() > 1

// What happens to a job

/** Adds an order or a load to the list of the driver's jobs, which the phone keeps beside the running job. */
function noteCarried(job: CurrentTrip): void {
  if (isFromList(job)) listJob(job)
}

/**
 * Notes that the job is the driver's: he has accepted it, or opened it from its list. It becomes the running job, or
 * the next one if he has to finish another first. It may only replace a running order or load, which he finds in its
 * list again.
 */
export function holdJob(job: CurrentTrip): void {
  if (isHeld(job)) return
  noteHis(job)
  noteCarried(job)
  if (isBehindAnother(job)) {
    if (!isFromList(job)) keepWaitingTrips([...waitingTrips(), job])
    return
  }
  takeUp(job)
}

/** Makes this the job that the driver is working on. */
export function takeUp(job: CurrentTrip): void {
  store.dispatch(setTripField('trip', { id: job.id }))
  store.dispatch(setTripField('currentTrip', job))
  endTopic('open')
}

/**
 * The driver has begun this trip without a request. Its passenger is in the car already, so a ride, rental or parcel
 * that he has accepted in the meantime comes next. An order or a load is put down, because he finds it in its list.
 */
export function beginNow(trip: CurrentTrip): void {
  const running = isBusy() ? [store.getState().trip.currentTrip] : []
  keepWaitingTrips([...running, ...waitingTrips()].filter(each => !isSameJob(each, trip)))
  takeUp(trip)
}

/** Keeps the job as its screen shows it. Call this when it has begun or come to its next step. */
export function keepJob(type: number, job: JobRecord, status: number): void {
  store.dispatch(setTripField('trip', job))
  store.dispatch(setTripField('currentTrip', { id: job.id, status, type }))
  noteCarried({ id: job.id, status, type })
}

/**
 * Call this when a job's screen comes to the front. If it shows an order or a load, the driver goes on with that: he has
 * only looked at another job, or the company gave him one and took it back before he had opened it.
 */
export function goOnWith(type: number, job: JobRecord, status: number): void {
  const name = { type, id: job.id }
  if (isFromList(name) && !isRunningJob(type, job.id) && isListed(name) && mayChoose())
    keepJob(type, job, status)
}

/** Changes single fields of the running job, and its status if given. */
export function changeJob(change: Partial<JobRecord>, status?: number): void {
  const { trip, currentTrip } = store.getState().trip
  store.dispatch(setTripField('trip', { ...trip, ...change }))
  if (status !== undefined) store.dispatch(setTripField('currentTrip', { ...currentTrip, status }))
}

/**
 * Notes that a change which the driver has proposed is settled: the rider has answered, or the driver has withdrawn it.
 * The phone does not offer him that change for this job again.
 */
export const noteAnswer = (change: 'vehicleTypeChangedTripId' | 'luggageChangedTripId', id: Id | undefined) =>
  store.dispatch(setTripField(change, id))

/** The courier has come near the customer with an order. */
export const noteArrivalAtDelivery = () => store.dispatch(setTripField('isArrivingAtDelivery', true))

/**
 * The driver has gone from an order to his lists. It goes on as his job in hand, unless he has only looked at it with
 * another one aboard.
 */
export function putDownIfOnlySeen(): void {
  if (!isBegun(store.getState().trip.currentTrip) && begunJobs().length > 0) putDown()
}

/** The driver has given up the proof of a handover. A ride that he has accepted meanwhile may begin. */
export function endProving(job: JobName): void {
  note(job, { provingAt: undefined })
  takeNextTrip()
}

/** From now on the driver is working on no job. The phone keeps the notes and the path of the one he worked on last. */
export const putDown = () => store.dispatch(setTripField('trip', {}))

/** Makes the next job the running one, unless it still has to wait for another job. */
export function takeNextTrip(): void {
  const { currentTrip } = store.getState().trip
  const [next, ...further] = waitingTrips()
  const isTaken = currentTrip.id !== undefined && !isFromList(currentTrip)
  if (!next || isTaken || isBehindAnother(next)) return
  keepWaitingTrips(further)
  takeUp(next)
}

/**
 * The server says that the job is over, or the driver has given it back. The phone forgets all about it, whether it was
 * running, waiting as the next one, or in a list. If it was running, the next job takes its place.
 */
export function dropJob(job: JobName): void {
  noteGone(job, numberOf(job))
  endJobNotices(job, 'end')
  forgetAnswer(job)
  // From now on, no later accept waits for the answer to this one, and the job keeps the driver from no other.
  forgetAccept(job)
  unlistJob(job)
  dropPath(job)
  dropNotes(job)
  forgetProof(job)
  if (waitsForTurn(job)) keepWaitingTrips(waitingTrips().filter(trip => !isSameJob(trip, job)))
  if (isRunningJob(job.type, job.id)) {
    if (store.getState().trip.isArrivingAtDelivery)
      store.dispatch(setTripField('isArrivingAtDelivery', false))
    // This also empties `currentTrip`.
    putDown()
  }
  takeNextTrip()
}
