import { type Id, isSameId } from '#/base/ids'
import { STATUS_ACCEPTED, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { isJobScreen, routesOfJob } from '#/core/navigation/jobRoutes'
import { navigationRef } from '#/core/navigation/NavigationService'
import { isSameJob, type JobName } from '#/core/store/jobNames'
import { isEndAskedFor, isHandedOver } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { onExit } from '#/platform/application'
import { pauseBefore, tryLater } from '#/platform/reachability'
import { isBusy, isOnTrip } from '#/rules/isOnTrip'
import { askIfGivenBack, CATCHING_UP, followUp } from './followUp'
import { dropJob, endedJob, holdJob, isFromList, isHis, putDown, takeNextTrip } from './heldJobs'
import { goneFor, hearActive, hearAnswer, isAskedFor, isGone, STREET_PICKUP } from './lastWord'
import { isListed, isListKnown } from './listedJobs'
import { tellIfGiven } from './missedNews'
import { readLists } from './readLists'
import { isAtListedJob, openJob, openKeptEnd, openWork } from './workScreens'

/**
 * Whether the driver has ended the running job, but the reply may have been lost. Then he must still see what to collect,
 * even if another job follows. The job's own screen finds that out.
 */
const isEndInDoubt = () => isEndAskedFor(store.getState().trip.currentTrip)

/** The id and type of the job that the server names as active, if any. */
export const nameOf = (ride: ActiveRide | undefined) => ({ id: ride?.id, type: Number(ride?.type) })

/**
 * The job that the server names as active, unless the driver has parted with it. Orders are left out, because the list of
 * the driver's orders tells more of them.
 */
function activeJob(ride: ActiveRide | undefined): { id: Id; type: number } | undefined {
  const { id, type } = nameOf(ride)
  if (!id || isGone({ id, type }) || !routesOfJob(type) || type === TRIP_TYPE_FOOD_DELIVERY) return undefined
  return { id, type }
}

/** Whether a running job or an end screen waits for the driver. The jobs in his lists do not count. */
export function isCalledToWork(ride: ActiveRide | undefined): boolean {
  const active = activeJob(ride)
  return isEndInDoubt() || !!endedJob() || (!!active && !isFromList(active))
}

/** Notes that the job which the server names as active is the driver's: the phone may have missed how he got it. */
function takeActive(ride: ActiveRide | undefined): void {
  const job = activeJob(ride)
  hearActive(nameOf(ride))
  if (job && !isHis(job)) holdJob({ ...job, status: STATUS_ACCEPTED })
}

/** Drops a job that is done, and makes room for the next one. */
function clearHands(): void {
  const { currentTrip } = store.getState().trip
  if (!isOnTrip()) {
    if (isFromList(currentTrip)) putDown()
    else dropJob(currentTrip)
  }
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

/**
 * Opens what the driver has to do next, by what the phone has kept. If that job is over, its own screen finds that out and
 * closes. Returns false if he has no work, or if all of it waits in his lists.
 */
export function openKeptWork(): boolean {
  clearHands()
  return openWork()
}

/** The same, after the server has named the active job (`ride`). */
export function openActiveOrKeptWork(ride: ActiveRide | undefined): boolean {
  takeActive(ride)
  return openKeptWork()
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

/** Opens the running job, or a load of which the phone has not heard. What he has put down himself stays in his lists. */
function follow(ride: ActiveRide | undefined): void {
  const active = activeJob(ride)
  const isNew = !!active && !isHis(active)
  takeActive(ride)
  takeNextTrip()
  const { currentTrip } = store.getState().trip
  const { id, type } = currentTrip
  // Another screen, as that of a maintenance, may have closed the screen of a load. Back from an order leads to its list.
  const isClosed = !isLedByScreen() && isOnTrip() && type !== TRIP_TYPE_FOOD_DELIVERY
  const isNewInHand = isNew && isSameJob(active, currentTrip)
  if (id !== undefined && (isClosed || isNewInHand)) openJob(type, { id })
}

/**
 * Whether the server has closed the load or order on the screen and names a new one, though the phone still waits for the
 * answer to the end. Now the new one would only get into its list. The home asks again, and opens it.
 */
const isForHome = (job: JobName): boolean =>
  isAtListedJob() && isHandedOver(store.getState().trip.currentTrip) && isFromList(job) && !isHis(job)

/**
 * The driver whose active job the server has told before. A job that it names later is news, even if the phone could not
 * read his lists yet.
 */
let heardOf: Id | undefined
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
  // The phone may have no other way to hear of a job, as of a load that the driver has accepted on another phone.
  const askAgain = () => {
    if (stillCounts()) stopWaiting = tryLater(findJob, pauseBefore(repeats++))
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
      if (!stillCounts() || isForHome(job)) return
      // If the driver's start of a street pickup got no reply, the active job may be that trip.
      const isOwnStart = hearAnswer(STREET_PICKUP, false)
      const mayBeNews = isSameId(heardOf, driver) || isListKnown(job.type)
      heardOf = driver
      if (job.id !== undefined && mayBeNews && !isListed(job) && !isGone(job) && !isOwnStart) {
        tellIfGiven(job)
        // The server's list of cargo only holds bookings, so the phone adds the active load itself.
        if (isFromList(job)) readLists({ active: job })
      }
      follow(ride)
      // Until the server has heard that the old job is over, it does not name the one that comes next.
      if (isGone(job) && goneFor(job) < CATCHING_UP) askAgain()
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
