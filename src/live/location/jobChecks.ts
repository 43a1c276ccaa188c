import { type Coordinates, isKnownPlace, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import type { JobRecord } from '#/core/records/job'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'

/** Metres, where the company sets no radius. */
const USUAL_RADIUS = 200

/**
 * Whether the driver has come to a place of his job. Where the server does not know the place, nobody but him can tell:
 * then it must not keep him from going on.
 */
export const isNear = (position: Coordinates, place: Coordinates | undefined, radius?: number): boolean =>
  !isKnownPlace(place) || metresBetween(position, place) <= (radius || USUAL_RADIUS)

/** Of a job that has just been accepted the phone may know no more than its id. */
export const isRead = (job: JobRecord): boolean => Object.keys(job).length > 1

/** Whether a job is still the one in hand, and as far as it was. Answers may come long after the question. */
export function isStillAt({ id, type, status }: CurrentTrip): boolean {
  const now = store.getState().trip.currentTrip
  return isSameId(now.id, id) && now.type === type && (status === undefined || now.status === status)
}
