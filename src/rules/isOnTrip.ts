import { rowOf, serviceFacts } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** Whether the driver is at work on a job. Only those of the services keep him busy. */
export function isOnTrip(): boolean {
  const { type, status } = store.getState().trip.currentTrip
  const facts = rowOf(serviceFacts, type)
  return !!status && !!facts && !facts.idle.includes(status)
}
