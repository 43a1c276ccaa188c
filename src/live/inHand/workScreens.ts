import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import { isOnTrip } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** Opens the on-trip screen of a job of this type alone. */
export function openJob(type: Id | undefined, trip?: { id: Id }): void {
  const route = routesOfJob(type)?.onTrip
  if (!route) NavigationService.reset('Home', { screen: 'MainHome' })
  else if (trip) NavigationService.reset(route, { trip })
  else NavigationService.reset(route)
}

/** Opens the end screen that the driver has not left yet. False when there is none. */
export function openKeptEnd(): boolean {
  const { type, trip } = store.getState().trip.jobEnd ?? {}
  const route = routesOfJob(type)?.end
  if (route) NavigationService.reset(route, { trip, item: trip as FoodOrder })
  return !!route
}

/**
 * Leads the driver to what is his to do now: to collect for the last job, else the job in hand, else home. There he sees
 * the service whose list he comes from, and that list does not open again.
 */
export function openWorkOrHome(service_type?: Service): void {
  if (openKeptEnd()) return
  const { currentTrip } = store.getState().trip
  const { id, type } = currentTrip
  if (id === undefined || !isOnTrip())
    NavigationService.reset('Home', { screen: 'MainHome', params: service_type && { service_type } })
  else openJob(type, { ...currentTrip, id })
}

/** He has asked for a third job. Without a word he would take the one that opens for it. */
export function refuseThirdJob(): void {
  openWorkOrHome()
  showErrorToast(Strings.hands_full)
}

/** Closes the screen that shows: to what lies beneath, else to the driver's work. It may stand as a back handler. */
export function goBackOrToWork(fromListOf?: Service): true {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else openWorkOrHome(fromListOf)
  return true
}
