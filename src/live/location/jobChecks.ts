import { type Coordinates, isKnownPlace, metresBetween } from '#/base/geo'
import { isSameId } from '#/base/ids'
import { EventBus } from '#/core/EventBus'
import type { JobRecord } from '#/core/records/job'
import { store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { fetchReachability, whenReachable } from '#/platform/reachability'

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

/** Milliseconds. */
const BEFORE_RETRY = 5000

type OnFailure = (message?: string, errorCode?: number) => void

/** The job of which the server is being told that the driver is near, and how far it was. */
let told: CurrentTrip | undefined

/**
 * Tells the server that the driver has come near, in one call at a time, however many positions say so. What got no
 * answer is said again after a pause, and without a way to the server not before there is one: each failure shows.
 */
export function tellOnce(
  { id, type, status }: CurrentTrip,
  tell: (onTold: () => void, onFailure: OnFailure) => void,
  onTold: () => void,
  onRefused: (errorCode: number) => void,
): void {
  if (told && isSameId(told.id, id) && told.type === type && told.status === status) return
  const saying = { id, type, status }
  told = saying
  function finish(): void {
    if (told === saying) told = undefined
  }
  async function fail(_message?: string, errorCode?: number): Promise<void> {
    if (errorCode !== undefined) {
      finish()
      return onRefused(errorCode)
    }
    const { isInternetReachable } = await fetchReachability()
    if (isInternetReachable === false) whenReachable(finish)
    else setTimeout(finish, BEFORE_RETRY)
  }
  tell(() => {
    finish()
    onTold()
  }, fail)
}

/** The server may refuse a step because of what the phone has not heard of the job. */
export const rereadJob = () => EventBus.post('catch_up', {})
