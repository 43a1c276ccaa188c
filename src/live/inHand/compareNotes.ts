import { isSameId } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { isJobScreen, routesOfJob } from '#/core/navigation/jobRoutes'
import { navigationRef } from '#/core/navigation/NavigationService'
import { isSameJob } from '#/core/store/jobNames'
import { notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { onExit } from '#/platform/application'
import { isOnTrip } from '#/rules/isOnTrip'
import { dropTrip, isTaken, settle, takeNextTrip, unsettledJob } from './heldJobs'
import { readLists } from './readLists'
import { openJob, openKeptEnd } from './returnToWork'

/** Milliseconds until a question that failed is asked again. */
const PAUSE = 3000

/** An end whose reply was lost leaves money to collect, whatever job follows. The job's own screen finds that out. */
function openJobAskedToEnd(): boolean {
  const { id, type } = store.getState().trip.currentTrip
  if (id === undefined || !notesOf({ type, id }).isEndAskedFor) return false
  openJob(type, { id })
  return true
}

/** Opens the job on which the server has the driver. False when there is none to open. */
export function openActiveJob(ride: ActiveRide | undefined): boolean {
  if (openJobAskedToEnd()) return true
  takeNextTrip()
  const routes = routesOfJob(ride?.type)
  if (!ride?.id || !routes || routes.isOpenedFromList) return false
  const { currentTrip, nextTrip } = store.getState().trip
  // The server names one job only. Whether the one before it is over, that job's own screen finds out.
  if (currentTrip.id && isSameJob(nextTrip, { id: ride.id, type: Number(ride.type) }))
    openJob(currentTrip.type, { id: currentTrip.id })
  else openJob(ride.type, { id: ride.id })
  return true
}

const isFromList = ({ type }: CurrentTrip) => !!routesOfJob(type)?.isOpenedFromList

/**
 * The server has no job to open. Where it has none at all, what the phone keeps of one is over. A job that it names and
 * that opens from a list says nothing of the others. True when one of those was opened.
 */
export function openKeptJob(ride: ActiveRide | undefined): boolean {
  const isAtWork = !!ride?.id && !!routesOfJob(ride.type)
  const { currentTrip, nextTrip } = store.getState().trip
  const isKept = isAtWork && isOnTrip() && (!isFromList(currentTrip) || nextTrip.id !== undefined)
  if (!isKept) dropTrip({ keepsRoad: isAtWork })
  // Its screen leads to the customer, or frees the driver when the job is over too.
  const { id, type } = store.getState().trip.currentTrip
  if (id === undefined) return false
  openJob(type, { id })
  return true
}

/**
 * The splash and a job's own screens ask the server themselves, and lead to the online home when they are done. A chat
 * that a tapped notice has opened alone leads back to the driver's work.
 */
function isLedByScreen(): boolean {
  const routes = navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined
  return !routes || routes.some(({ name }) => ['Splash', 'Chat'].includes(name) || isJobScreen(name))
}

function follow(ride: ActiveRide | undefined): void {
  const job = { id: ride?.id, type: Number(ride?.type) }
  // A courier may go home with orders in hand; from any other job he can only have been thrown out.
  const isLost = isSameJob(unsettledJob(), job) || (isTaken(job) && job.type !== TRIP_TYPE_FOOD_DELIVERY)
  settle()
  if (openActiveJob(ride)) return
  const { currentTrip, nextTrip } = store.getState().trip
  if (job.id && isLost) openJob(job.type, { id: job.id })
  else if (isOnTrip() && (!isFromList(currentTrip) || (!job.id && nextTrip.id !== undefined)))
    openKeptJob(ride)
}

let questions = 0
let retry: ReturnType<typeof setTimeout> | undefined
onExit(() => clearTimeout(retry))

function workingDriver() {
  const { is_logged_in, isOnline, user } = store.getState().session
  return is_logged_in && isOnline ? user?.id : undefined
}

/** Asks the server what it has the driver on, and brings him to the job that runs if he is anywhere else. */
export function compareNotes(): void {
  readLists()
  clearTimeout(retry)
  const question = ++questions
  const driver = workingDriver()
  if (!driver || isLedByScreen() || openKeptEnd()) return
  const stillCounts = () => question === questions && isSameId(workingDriver(), driver) && !isLedByScreen()
  DashboardApi.checkActiveRide(
    { driver_id: driver },
    ride => {
      if (stillCounts()) follow(ride)
    },
    () => {
      if (stillCounts() && (unsettledJob() || isOnTrip())) retry = setTimeout(compareNotes, PAUSE)
    },
  )
}
