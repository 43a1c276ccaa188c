import { type Coordinates, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'

/** Metres, where the company sets no radius. */
const USUAL_RADIUS = 200

/** Whether the driver has come to a place of his job. */
export const isNear = (position: Coordinates, place: Coordinates | undefined, radius?: number): boolean =>
  !!place && metresBetween(position, place) <= (radius || USUAL_RADIUS)

/** Whether a job is still the one in hand, and as far as it was. Answers may come long after the question. */
export function isStillAt({ id, type, status }: CurrentTrip): boolean {
  const now = store.getState().trip.currentTrip
  return isSameId(now.id, id) && now.type === type && (status === undefined || now.status === status)
}
