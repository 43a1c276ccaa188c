import { standingIn } from '#/config/codes/services'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { store } from '#/core/store/store'

/** Whether the driver is working on a job. Trips that belong to no service do not count. */
export function isOnTrip(): boolean {
  const { type, status } = store.getState().trip.currentTrip
  return !!status && standingIn(type, status) === 'his'
}

/**
 * Whether other jobs must wait, because the driver is working on a ride, a rental or a parcel. Food orders and cargo do
 * not make them wait.
 */
export const isBusy = (): boolean =>
  isOnTrip() && !routesOfJob(store.getState().trip.currentTrip.type)?.isFromList
