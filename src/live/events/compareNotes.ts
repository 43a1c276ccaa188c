import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { isJobScreen, routesOfJob } from '#/core/navigation/jobRoutes'
import { navigationRef } from '#/core/navigation/NavigationService'
import { notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { type ActiveRide, DashboardApi } from '#/net/clients/DashboardApi'
import { onExit } from '#/platform/application'
import { isOnTrip } from '#/rules/isOnTrip'
import { dropTrip } from './dropTrip'
import { isSameJob, isTaken, unsettled } from './heldJobs'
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
  const routes = routesOfJob(ride?.type)
  if (!ride?.id || !routes || routes.isOpenedFromList) return false
  const { currentTrip, nextTrip } = store.getState().trip
  // The server names one job only. Whether the one before it is over, that job's own screen finds out.
  if (currentTrip.id && isSameJob(nextTrip, { id: ride.id, type: Number(ride.type) }))
    openJob(currentTrip.type, { id: currentTrip.id })
  else openJob(ride.type, { id: ride.id })
  return true
}

/** The server has no job to open: what the phone still keeps of one is over. True when a next one was opened. */
export function dropKeptJob(ride: ActiveRide | undefined): boolean {
  dropTrip({ keepsRoad: !!ride?.id && !!routesOfJob(ride.type) })
  // He had accepted the next trip already. Its screen leads to the rider, or frees him when it is over too.
  const { id, type } = store.getState().trip.currentTrip
  if (ride?.id || !id) return false
  openJob(type, { id })
  return true
}

/** The splash and a job's own screens ask the server themselves, and lead to the online home when they are done. */
function isLedByScreen(): boolean {
  const routes = navigationRef.isReady() ? navigationRef.getRootState()?.routes : undefined
  return !routes || routes.some(({ name }) => name === 'Splash' || isJobScreen(name))
}

function follow(ride: ActiveRide | undefined): void {
  const job = { id: ride?.id, type: Number(ride?.type) }
  // A courier may go home with orders in hand; from any other job he can only have been thrown out.
  const isLost = isSameJob(unsettled.job, job) || (isTaken(job) && job.type !== TRIP_TYPE_FOOD_DELIVERY)
  unsettled.job = undefined
  if (openActiveJob(ride)) return
  if (job.id && isLost) openJob(job.type, { id: job.id })
  else if (isOnTrip() && !routesOfJob(store.getState().trip.currentTrip.type)?.isOpenedFromList)
    dropKeptJob(ride)
}

let questions = 0
let retry: ReturnType<typeof setTimeout> | undefined
onExit(() => clearTimeout(retry))

function workingDriver() {
  const { is_logged_in, isOnline, user } = store.getState().session
  return is_logged_in && isOnline ? user?.id : undefined
}

/** Asks the server which job the driver is on, and brings him there if he is anywhere else. */
export function compareNotes(): void {
  clearTimeout(retry)
  const question = ++questions
  const driver = workingDriver()
  if (!driver || isLedByScreen() || openKeptEnd()) return
  const stillCounts = () => question === questions && workingDriver() === driver && !isLedByScreen()
  DashboardApi.checkActiveRide(
    { driver_id: driver },
    ride => {
      if (stillCounts()) follow(ride)
    },
    () => {
      if (stillCounts() && (unsettled.job || isOnTrip())) retry = setTimeout(compareNotes, PAUSE)
    },
  )
}
