import { store } from '#/app/core/store/store'
import type { CurrentTrip } from '#/app/core/store/TripSlice'

/** Whether a job is still the one in hand, and as far as it was. Answers may come long after the question. */
export function isStillAt({ id, type, status }: CurrentTrip): boolean {
  const now = store.getState().trip.currentTrip
  return String(now.id) === String(id) && now.type === type && (status === undefined || now.status === status)
}
