import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { FoodOrder } from '#/core/records/food'
import { store } from '#/core/store/store'
import { isOnTrip } from '#/rules/isOnTrip'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** Opens the on-trip screen for a job of this type and closes all other screens. */
export function openJob(type: Id | undefined, trip?: { id: Id }): void {
  const route = routesOfJob(type)?.onTrip
  if (!route) NavigationService.reset('Home', { screen: 'MainHome' })
  else if (trip) NavigationService.reset(route, { trip })
  else NavigationService.reset(route)
}

/** Opens the end screen that the driver has not left yet. Returns false if there is none. */
export function openKeptEnd(): boolean {
  const { type, trip } = store.getState().trip.jobEnd ?? {}
  const route = routesOfJob(type)?.end
  if (route) NavigationService.reset(route, { trip, item: trip as FoodOrder })
  return !!route
}

/**
 * Opens what the driver has to do next: the end screen that he has not left yet, else the running job. If there is
 * neither, opens his home with the lists of `service_type`.
 */
export function openWorkOrHome(service_type?: Service): void {
  if (openKeptEnd()) return
  const { currentTrip } = store.getState().trip
  const { id, type } = currentTrip
  if (id === undefined || !isOnTrip())
    NavigationService.reset('Home', { screen: 'MainHome', params: service_type && { service_type } })
  else openJob(type, { ...currentTrip, id })
}

/**
 * The driver has tried to take a third job. His running job opens instead, and he is told why. Without that he would think
 * that this is the new job.
 */
export function refuseThirdJob(): void {
  openWorkOrHome()
  showErrorToast(Strings.hands_full)
}

/** Goes back to the screen beneath, or to the driver's work if there is none. Can be used as a back handler. */
export function goBackOrToWork(fromListOf?: Service): true {
  if (navigationRef.isReady() && navigationRef.canGoBack()) NavigationService.goBack()
  else openWorkOrHome(fromListOf)
  return true
}
