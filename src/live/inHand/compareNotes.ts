import { type Id, isSameId } from '#/base/ids'
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { SERVICES } from '#/config/codes/services'
import { isJobScreen, routesOfJob } from '#/core/navigation/jobRoutes'
import { navigationRef } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { isEndAskedFor } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { onExit } from '#/platform/application'
import { pauseBefore, tryLater } from '#/platform/reachability'
import { isBusy, isOnTrip } from '#/rules/isOnTrip'
import { askIfGivenBack, followUp } from './followUp'
import { dropJob, endedJob, isFromList, isHis, putDown, takeNextTrip } from './heldJobs'
import { askedJobs, hearActive, hearAnswer, isAskedFor, isGone, STREET_PICKUP } from './lastWord'
import { dueJobs, isBegunLoad, isListed, isListKnown, isOrderAboard } from './listedJobs'
import { tellIfGiven } from './missedNews'
import { readLists } from './readLists'
import { openJob, openKeptEnd } from './workScreens'

const LISTED_TYPES = SERVICES.filter(type => isFromList({ type }))

/**
 * Whether the driver has ended the running job, but the reply may have been lost. Then he must still see what to collect,
 * even if another job follows. The job's own screen finds that out.
 */
const isEndInDoubt = () => isEndAskedFor(store.getState().trip.currentTrip)

/** The id and type of the job that the server names as active, if any. */
export const nameOf = (ride: ActiveRide | undefined) => ({ id: ride?.id, type: Number(ride?.type) })

/** The job that the server names as active. Orders and loads are left out, because they make no other job wait. */
function jobToOpen(ride: ActiveRide | undefined): { id: Id; type: number } | undefined {
  const { id, type } = nameOf(ride)
  if (!id || isGone({ id, type }) || !routesOfJob(type) || isFromList({ type })) return undefined
  return { id, type }
}

/** Whether a running job or an end screen waits for the driver. The jobs in his lists do not count. */
export const isCalledToWork = (ride: ActiveRide | undefined): boolean =>
  isEndInDoubt() || !!endedJob() || !!jobToOpen(ride)

/** Opens the job that the server names as active. Returns false if there is none to open. */
function openActiveJob(ride: ActiveRide | undefined): boolean {
  const { currentTrip, nextTrip } = store.getState().trip
  const job = jobToOpen(ride)
  hearActive(nameOf(ride))
  // The server only names one job. If the phone has another one before it, that job's own screen finds out whether it
  // is over.
  const isStillKept = isEndInDoubt() || (!!job && isSameJob(nextTrip, job))
  if (isStillKept && currentTrip.id !== undefined) openJob(currentTrip.type, { id: currentTrip.id })
  else if (job) openJob(job.type, { id: job.id })
  else return false
  return true
}

/**
 * Whether this is a load that the driver has yet to pick up while he has a food order aboard. Such a load stays in its
 * list. If its screen opened at the customer's door, one press there would tell the sender that the driver has arrived.
 */
export const isBehindOrder = (job: CurrentTrip): boolean =>
  job.type === TRIP_TYPE_CARGO &&
  !dueJobs().some(each => isSameJob(each, job) && isBegunLoad(each)) &&
  dueJobs().some(isOrderAboard)

/**
 * Opens the load that the driver worked on last, else the one that the server names. Its own screen finds out whether
 * it is over. Returns false if there is none, or if another job comes first.
 */
function openCargo(ride: ActiveRide | undefined): boolean {
  const { currentTrip } = store.getState().trip
  if (isBusy()) return false
  const isKept = isOnTrip() && currentTrip.type === TRIP_TYPE_CARGO
  const { id, type } = isKept ? currentTrip : nameOf(ride)
  if (!id || type !== TRIP_TYPE_CARGO || (!isKept && isGone({ id, type }))) return false
  if (isBehindOrder({ id, type })) return false
  openJob(type, { id })
  return true
}

/**
 * Makes room for the next job. A running order or load is put down, because the driver finds it in its list. A job that is
 * done is dropped.
 */
function clearHands(): void {
  const { currentTrip } = store.getState().trip
  if (isFromList(currentTrip)) putDown()
  else if (!isBusy()) dropJob(currentTrip)
  takeNextTrip()
}

/**
 * Call this if the server names no job to open for a driver who is offline. If the phone still has a running job, its
 * record tells whether it is over.
 */
export async function putRight(ride: ActiveRide | undefined): Promise<void> {
  hearActive(nameOf(ride))
  clearHands()
  if (isBusy()) await followUp(store.getState().trip.currentTrip)
}

/** Opens the job that the phone still has in hand. If it is over, its own screen finds that out and closes. */
function openKeptJob(): boolean {
  clearHands()
  const { id, type } = store.getState().trip.currentTrip
  if (id === undefined) return false
  openJob(type, { id })
  return true
}

/**
 * Opens what the driver has to do next, by the server's answer (`ride`) and by what the phone has kept. Returns false
 * if he has no work, or if all of it waits in his lists.
 */
export function openActiveOrKeptJob(ride: ActiveRide | undefined): boolean {
  takeNextTrip()
  return openKeptEnd() || openActiveJob(ride) || openCargo(ride) || openKeptJob()
}

/**
 * Whether the open screens lead the driver to his work themselves, so that no other screen should open by itself. That
 * is so for the splash and the screens of jobs, which ask the server on their own. It is also so for a screen that the
 * driver has opened by a tap on a notice. If he has work, such a screen has no home beneath it, and leads to his work
 * when he closes it.
 */
function isLedByScreen(): boolean {
  const routes = navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined
  if (!routes || routes.some(({ name }) => name === 'Splash' || isJobScreen(name))) return true
  return (isOnTrip() || !!endedJob()) && !routes.some(({ name }) => name === 'Home')
}

/**
 * Whether the screen of an order or a load is open. A ride may take its place: the driver may have accepted a ride, or
 * been given one, without the phone knowing of it.
 */
const isAtListedJob = () => {
  const name = navigationRef.isReady() ? navigationRef.getRootState()?.routes.at(-1)?.name : undefined
  return LISTED_TYPES.some(type => routesOfJob(type)?.onTrip === name)
}

function follow(ride: ActiveRide | undefined): void {
  if (isLedByScreen()) {
    // The screen of an order or a load is open. Only a ride, a rental or a parcel takes its place.
    const job = jobToOpen(ride)
    if (job && !isEndInDoubt()) openJob(job.type, { id: job.id })
    return
  }
  takeNextTrip()
  if (openActiveJob(ride)) return
  if (isBusy()) openKeptJob()
  // If the driver has put this load down himself, it is not opened again. He finds it in his list.
  else openCargo(isHis(nameOf(ride)) ? undefined : ride)
}

let questions = 0
/** How often in a row the server was asked in vain. */
let repeats = 0
let stopWaiting = () => {}
onExit(() => stopWaiting())

function workingDriver() {
  const { is_logged_in, isOnline, user } = store.getState().session
  return is_logged_in && isOnline ? user?.id : undefined
}

function findJob(): void {
  stopWaiting()
  const question = ++questions
  const driver = workingDriver()
  const isFree = () => !isLedByScreen() || isAtListedJob()
  if (!driver || !isFree() || (!isLedByScreen() && openKeptEnd())) return
  const stillCounts = () => question === questions && isSameId(workingDriver(), driver) && isFree()
  const askAgain = () => {
    if (stillCounts() && (askedJobs().length > 0 || isOnTrip()))
      stopWaiting = tryLater(findJob, pauseBefore(repeats++))
  }
  DashboardApi.checkActiveRide(
    { driver_id: driver },
    ride => {
      const job = nameOf(ride)
      if (isGone(job)) {
        // As long as the server still names an old job, it says nothing of a trip whose start got no reply.
        if (isAskedFor(STREET_PICKUP)) return askAgain()
        askIfGivenBack(job, findJob)
      }
      repeats = 0
      if (!stillCounts()) return
      // If the driver's start of a street pickup got no reply, the active job may be that trip.
      const isOwnStart = hearAnswer(STREET_PICKUP, false)
      if (job.id !== undefined && isListKnown(job.type) && !isListed(job) && !isGone(job) && !isOwnStart) {
        tellIfGiven(job)
        // The server's list of cargo only holds bookings, so the phone adds the active load itself.
        if (isFromList(job)) readLists({ active: job })
      }
      follow(ride)
    },
    askAgain,
  )
}

/**
 * Asks the server for the driver's active job and his lists, and opens the running job if he is anywhere else. Resolves
 * when the lists have been read.
 */
export async function compareNotes(): Promise<void> {
  const lists = readLists()
  findJob()
  await lists
  // The lists may have told that a load is delivered, and the driver has yet to see what to collect.
  if (!isLedByScreen()) openKeptEnd()
}
