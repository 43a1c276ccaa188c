import { standingIn } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** Whether the driver is at work on a job. Only those of the services keep him busy. */
export function isOnTrip(): boolean {
  const { type, status } = store.getState().trip.currentTrip
  return !!status && standingIn(type, status) === 'his'
}
