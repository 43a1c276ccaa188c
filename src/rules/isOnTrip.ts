import { standingIn } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** Whether the driver is working on a job. Trips that belong to no service do not count. */
export function isOnTrip(): boolean {
  const { type, status } = store.getState().trip.currentTrip
  return !!status && standingIn(type, status) === 'his'
}
