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
import { hearActive, hearAnswer, isAskedFor, isGone, STREET_PICKUP } from './lastWord'
import { dueJobs, isBegunLoad, isListed, isOrderAboard, isRead } from './listedJobs'
import { tellIfGiven } from './missedNews'
import { readLists } from './readLists'
import { openJob, openKeptEnd } from './workScreens'

const LISTED_TYPES = SERVICES.filter(type => isFromList({ type }))

/** An end whose reply was lost leaves money to collect, whatever job follows. The job's own screen finds that out. */
const isEndInDoubt = () => isEndAskedFor(store.getState().trip.currentTrip)

/** The job that the server names, if any. */
export const nameOf = (ride: ActiveRide | undefined) => ({ id: ride?.id, type: Number(ride?.type) })

/** The job on which the server has the driver, if that makes others wait. */
function jobToOpen(ride: ActiveRide | undefined): { id: Id; type: number } | undefined {
  const { id, type } = nameOf(ride)
  if (!id || isGone({ id, type }) || !routesOfJob(type) || isFromList({ type })) return undefined
  return { id, type }
}

/** Whether a job or its end waits for the driver, beside what stands in his lists. */
export const isCalledToWork = (ride: ActiveRide | undefined): boolean =>
  isEndInDoubt() || !!endedJob() || !!jobToOpen(ride)

/** Opens the job on which the server has the driver. False when there is none to open. */
function openActiveJob(ride: ActiveRide | undefined): boolean {
  const { currentTrip, nextTrip } = store.getState().trip
  const job = jobToOpen(ride)
  hearActive(nameOf(ride))
  // The server names one job only. Whether the one before it is over, that job's own screen finds out.
  const isStillKept = isEndInDoubt() || (!!job && isSameJob(nextTrip, job))
  if (isStillKept && currentTrip.id !== undefined) openJob(currentTrip.type, { id: currentTrip.id })
  else if (job) openJob(job.type, { id: job.id })
  else return false
  return true
}

/**
 * Whether this load still waits at its sender's while the driver has an order aboard. It stays in its list then: if its
 * screen opened at the customer's door, one press there would tell the sender that the driver has arrived.
 */
export const isBehindOrder = (job: CurrentTrip): boolean =>
  job.type === TRIP_TYPE_CARGO &&
  !dueJobs().some(each => isSameJob(each, job) && isBegunLoad(each)) &&
  dueJobs().some(isOrderAboard)

/**
 * Opens the cargo that the driver worked on last, or that the server names. Its own screen finds out whether it is over.
 * False when there is none, or a job that makes others wait.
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

/** What the phone has in hand beside a job that makes others wait: he finds it in its list, or it is done. */
function clearHands(): void {
  const { currentTrip } = store.getState().trip
  if (isFromList(currentTrip)) putDown()
  else if (!isBusy()) dropJob(currentTrip)
  takeNextTrip()
}

/** The server has no job to open for a driver who is offline. Of the one that the phone has, its own record tells. */
export async function putRight(ride: ActiveRide | undefined): Promise<void> {
  hearActive(nameOf(ride))
  clearHands()
  if (isBusy()) await followUp(store.getState().trip.currentTrip)
}

/** Opens what is left in hand. Its screen leads to the customer, or frees the driver when the job is over. */
function openKeptJob(): boolean {
  clearHands()
  const { id, type } = store.getState().trip.currentTrip
  if (id === undefined) return false
  openJob(type, { id })
  return true
}

/** Leads a driver who comes back to what is his to do. False when all of it waits in his lists, or there is none. */
export function openActiveOrKeptJob(ride: ActiveRide | undefined): boolean {
  takeNextTrip()
  return openKeptEnd() || openActiveJob(ride) || openCargo(ride) || openKeptJob()
}

/**
 * The splash and a job's own screens ask the server themselves, and lead to the online home when they are done. While
 * there is work, only what a tapped notice has opened lies above no home: it stays until the driver closes it, and that
 * leads him to his work.
 */
function isLedByScreen(): boolean {
  const routes = navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined
  if (!routes || routes.some(({ name }) => name === 'Splash' || isJobScreen(name))) return true
  return (isOnTrip() || !!endedJob()) && !routes.some(({ name }) => name === 'Home')
}

/** An order or a load has his screen, which a ride takes: he may have accepted it, or been given it, without a word. */
const isAtListedJob = () => {
  const name = navigationRef.isReady() ? navigationRef.getRootState()?.routes.at(-1)?.name : undefined
  return LISTED_TYPES.some(type => routesOfJob(type)?.onTrip === name)
}

function follow(ride: ActiveRide | undefined): void {
  if (isLedByScreen()) {
    const job = jobToOpen(ride)
    if (job && !isEndInDoubt()) openJob(job.type, { id: job.id })
    return
  }
  takeNextTrip()
  if (openActiveJob(ride)) return
  if (isBusy()) openKeptJob()
  // What he has put down himself he finds in his list.
  else openCargo(isHis(nameOf(ride)) ? undefined : ride)
}

let questions = 0
/** How often in a row the question was repeated in vain. */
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
    if (stillCounts() && (isAskedFor(STREET_PICKUP) || isOnTrip()))
      stopWaiting = tryLater(findJob, pauseBefore(repeats++))
  }
  DashboardApi.checkActiveRide(
    { driver_id: driver },
    ride => {
      const job = nameOf(ride)
      if (isGone(job)) {
        // As long as the server names the job before, it says nothing of a trip whose start got no reply.
        if (isAskedFor(STREET_PICKUP)) return askAgain()
        askIfGivenBack(job, findJob)
      }
      repeats = 0
      if (!stillCounts()) return
      // Where the start of a trip got no reply, the active job may be that trip.
      const isOwnStart = hearAnswer(STREET_PICKUP, false)
      if (job.id !== undefined && isRead(job.type) && !isListed(job) && !isGone(job) && !isOwnStart) {
        tellIfGiven(job)
        // A load that is not booked for later stands in no list of the server's.
        if (isFromList(job)) readLists({ active: job })
      }
      follow(ride)
    },
    askAgain,
  )
}

/**
 * Asks the server what it has the driver on, and brings him to the job that runs if he is anywhere else. Resolves once his
 * lists have been read.
 */
export async function compareNotes(): Promise<void> {
  const lists = readLists()
  findJob()
  await lists
  // They may tell that a load is delivered, for which he has yet to collect.
  if (!isLedByScreen()) openKeptEnd()
}
