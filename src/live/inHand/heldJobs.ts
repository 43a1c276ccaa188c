import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import type { JobRecord } from '#/core/records/job'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { dropNotes } from '#/core/store/jobNotes'
import { forgetProof } from '#/core/store/keptProof'
import { setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { endNotice, endNotices, numberOf } from '#/live/notifications/notices'
import { isBusy, isOnTrip } from '#/rules/isOnTrip'
import { forgetAccept, forgetAnswer } from './keptRequests'
import { askedJobs, isAskedFor, noteGone, noteHis } from './lastWord'
import { dueJobs, isBegunLoad, isListed, isOrderAboard, listedJobs, listJob, unlistJob } from './listedJobs'
import { dropPath } from './roads'

// What is in hand

/** Whether a job is still the one that the phone counts the driver busy with. */
export function isInHand(type: number | undefined, id: Id | undefined): boolean {
  const { trip, currentTrip } = store.getState().trip
  return isSameId(trip?.id ?? currentTrip.id, id) && (currentTrip.type ?? type) === type
}

/** The kept record of a job; nothing when the phone keeps another. */
export function storedJob<Job extends JobRecord>(type: number, id: Id | undefined): Job | undefined {
  const { trip } = store.getState().trip
  return trip?.id !== undefined && isInHand(type, id) ? (trip as Job) : undefined
}

/** The job whose end screen the driver has not left yet. */
export function endedJob(): CurrentTrip | undefined {
  const { jobEnd } = store.getState().trip
  return jobEnd && { id: jobEnd.trip.id, type: jobEnd.type }
}

/** The end screen that he has not left, the job that runs, and the next one. */
const heldJobs = (): (CurrentTrip | undefined)[] => {
  const { currentTrip, nextTrip } = store.getState().trip
  return [endedJob(), isOnTrip() ? currentTrip : undefined, nextTrip]
}

/** Whether the job runs, waits as the next one, or has just ended. */
export const isHeld = (job: CurrentTrip): boolean => heldJobs().some(held => isSameJob(held, job))

/** The job with this id, of whatever service, that the phone knows as the driver's. */
export const findKnownJob = (id: Id): CurrentTrip | undefined =>
  [...heldJobs(), ...listedJobs()].find(job => isSameId(job?.id, id))

/**
 * All that the driver has begun and not ended, and what he has to begin by now, the most urgent first. While there is
 * any, only he himself takes himself offline.
 */
export function workInHand(): CurrentTrip[] {
  const listed = dueJobs().toSorted((one, other) => Number(isOrderAboard(other)) - Number(isOrderAboard(one)))
  // A booking for later is in hand only once its time has come.
  const asked = askedJobs().filter(job => !job.isForLater || isFromList(job))
  const jobs = [...heldJobs(), ...asked.map(({ id, type }) => ({ id, type })), ...listed].filter(
    job => job?.id !== undefined,
  ) as CurrentTrip[]
  return jobs.filter((job, place) => jobs.findIndex(each => isSameJob(each, job)) === place)
}

/** Orders and cargo, which the driver carries beside each other and beside all else. */
export const isFromList = ({ type }: CurrentTrip): boolean => !!routesOfJob(type)?.isFromList

/** Whether the job is the driver's, in hand or not. A request for it is an echo then. */
export const isHis = (job: CurrentTrip): boolean =>
  isHeld(job) ||
  isAskedFor(job) ||
  // Of a booking he is reminded.
  (isFromList(job) && isListed(job))

/**
 * Whether the driver works on another load, or has one aboard. At its end he must not find the pickup of a newer one on his
 * screen: one press there would tell the wrong sender that he has arrived.
 */
function isBehindLoad(job: CurrentTrip): boolean {
  const { currentTrip } = store.getState().trip
  const isAtWork = (load: CurrentTrip) => isSameJob(load, currentTrip) || isBegunLoad(load)
  const isLoad = ({ type }: CurrentTrip) => type === TRIP_TYPE_CARGO
  return isLoad(job) && dueJobs().some(each => isLoad(each) && isAtWork(each) && !isSameJob(each, job))
}

/** Whether this job has to wait for another. A load does so in its list. */
export const isBehindAnother = (job: CurrentTrip): boolean =>
  isBusy() ? !isSameJob(store.getState().trip.currentTrip, job) : isBehindLoad(job)

/** The accepts without an answer by which he may get a job for which others have to wait. */
export const openAccepts = () =>
  askedJobs().filter(job => job.id !== undefined && !job.isForLater && !isFromList(job) && !isHeld(job))

/** Whether he has accepted another job before this one, to which nobody has answered yet. */
export const isPromisedLater = (job: CurrentTrip): boolean =>
  openAccepts().findIndex(asked => isSameJob(asked, job)) > 0

/** The jobs for which others have to wait: the one that runs, the next one, and each whose accept has no answer yet. */
const jobsAhead = (): number =>
  Number(isBusy()) + Number(store.getState().trip.nextTrip.id !== undefined) + openAccepts().length

/** Whether a new job would be a next one: for that the company has a rule. */
export const hasJobAhead = (): boolean => jobsAhead() > 0

/** There is no room for a third. */
export const areHandsFull = (): boolean => jobsAhead() > 1

// What happens to a job

/** Beside the job that the driver works on, the phone knows all that he carries. */
function noteCarried(job: CurrentTrip): void {
  if (isFromList(job)) listJob(job)
}

/**
 * Accepted, or opened from its list: from now on the phone knows that the job is the driver's. It takes the place of
 * none but those that he finds in their list again.
 */
export function holdJob(job: CurrentTrip): void {
  if (isHeld(job)) return
  noteHis(job)
  noteCarried(job)
  if (isBehindAnother(job)) {
    const isFree = store.getState().trip.nextTrip.id === undefined
    if (!isFromList(job) && isFree) store.dispatch(setTripField('nextTrip', job))
    return
  }
  takeUp(job)
}

/** From now on the driver works on this job. */
export function takeUp(job: CurrentTrip): void {
  store.dispatch(setTripField('trip', { id: job.id }))
  store.dispatch(setTripField('currentTrip', job))
  endNotice('open')
}

/** Begun, or moved on: the phone keeps the job as its screen shows it. */
export function keepJob(type: number, job: JobRecord, status: number): void {
  store.dispatch(setTripField('trip', job))
  store.dispatch(setTripField('currentTrip', { id: job.id, status, type }))
  noteCarried({ id: job.id, status, type })
}

/** Something more is known of the job in hand. */
export function changeJob(change: Partial<JobRecord>, status?: number): void {
  const { trip, currentTrip } = store.getState().trip
  store.dispatch(setTripField('trip', { ...trip, ...change }))
  if (status !== undefined) store.dispatch(setTripField('currentTrip', { ...currentTrip, status }))
}

/** The rider has answered, or will not be asked again: this change of the job is not offered once more. */
export const noteAnswer = (change: 'vehicleTypeChangedTripId' | 'luggageChangedTripId', id: Id | undefined) =>
  store.dispatch(setTripField(change, id))

/** An order comes near its customer. */
export const noteArrivalAtDelivery = () => store.dispatch(setTripField('isArrivingAtDelivery', true))

/** No job is in hand from now on; what the phone has recorded of the last one stays. */
export const putDown = () => store.dispatch(setTripField('trip', {}))

/** Once no job is in hand that makes it wait, the one that the driver has accepted beside it is. */
export function takeNextTrip(): void {
  const { currentTrip, nextTrip } = store.getState().trip
  if ((currentTrip.id !== undefined && !isFromList(currentTrip)) || !nextTrip?.id) return
  store.dispatch(setTripField('currentTrip', nextTrip))
  store.dispatch(setTripField('nextTrip', {}))
}

/**
 * Over by the server's word, or given back, whether the job ran, waited behind another, or stood in a list. The phone
 * forgets all of it, and the next one takes its place.
 */
export function dropJob(job: JobName): void {
  noteGone(job, numberOf(job))
  endNotices(job, 'end')
  forgetAnswer(job)
  // No later accept waits for its answer, and it fills his hands no more.
  forgetAccept(job)
  unlistJob(job)
  dropPath(job)
  dropNotes(job)
  forgetProof(job)
  if (isSameJob(store.getState().trip.nextTrip, job)) store.dispatch(setTripField('nextTrip', {}))
  if (isInHand(job.type, job.id)) {
    if (store.getState().trip.isArrivingAtDelivery)
      store.dispatch(setTripField('isArrivingAtDelivery', false))
    // This empties `currentTrip` too.
    putDown()
  }
  takeNextTrip()
}
