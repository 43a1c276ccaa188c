import { openJob, routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { isOnTrip } from '#/rules/isOnTrip'

/** Opens the end screen that the driver has not left yet. False when there is none. */
export function openKeptEnd(): boolean {
  const { jobEnd } = store.getState().trip
  const route = routesOfJob(jobEnd?.type)?.end
  if (route) NavigationService.reset(route, { trip: jobEnd?.trip })
  return !!route
}

/** Leads the driver to what is his to do now: to collect for the last job, else the job in hand, else home. */
export function returnToWork(): void {
  if (openKeptEnd()) return
  const { currentTrip } = store.getState().trip
  const { id, type } = currentTrip
  if (id === undefined || !isOnTrip()) NavigationService.reset('Home', { screen: 'MainHome' })
  else openJob(type, { ...currentTrip, id })
}
