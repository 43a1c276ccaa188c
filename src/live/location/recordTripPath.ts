import { isKnownPlace, type LocationFix, metresBetween } from '#/base/geo'
import { isRoadOf, type JobName } from '#/core/store/jobNames'
import { pStore, store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { dropPath, keepPaths, pathOf } from '#/live/inHand/roads'
import { phoneTime, steadyTime } from '#/platform/phoneClock'
import { fillGaps } from './fillGaps'
import { isDrivable, isVague, lengthen, lengthOf, type Point, type TimedFix } from './lengthenRoad'
import { pickupOf } from './pickupOf'

/** Milliseconds for which the last position still counts as the place at which the customer gets in. */
const STANDING = 10_000
/** The speed in metres a second that is assumed for a driver on his way from a pickup that this phone has not recorded. */
const USUAL_SPEED = 10
/** How many metres from the vendor's place a courier may have stopped to pick up his order. */
const AT_VENDOR = 150

const begin = ({ id = '', type }: JobName, ...path: Point[]): TripPathRecord => ({
  trip_id: id,
  type,
  path,
  distance: 0,
  pickUpDistance: 0,
  duration: 0,
})

let latest: { position: LocationFix; time: number } | undefined

/**
 * Notes where the driver is, also while no path is recorded. If he cannot have driven from the last position to this one,
 * neither of them counts.
 */
export function noteWhereabouts(position: LocationFix): void {
  const time = steadyTime() - (position.age ?? 0)
  const metres = latest ? metresBetween(latest.position, position) : 0
  const isJump = !!latest && metres > 0 && !isDrivable(metres, time - latest.time)
  latest = isJump ? undefined : { position, time }
}

const pickupPlace = () => {
  const place = pickupOf(store.getState().trip.trip ?? {})
  return isKnownPlace(place) ? place : undefined
}

/**
 * The path that a press of the driver has begun and that was deleted because the server has refused that press. The
 * server may have done so because an earlier press had already reached it, and then the path is needed after all.
 */
let refused: TripPathRecord | undefined

/**
 * Begins the path of the running job when the customer or his goods come aboard: when the driver presses, or when the
 * server says so. It does not wait for the server's answer, which may take long or be lost, because a page that is
 * hidden or closed meanwhile gets no positions. If there is a path already, it stays, however often the driver presses.
 */
export function startPath(job: JobName): void {
  if (pathOf(job)) return
  refused = undefined
  const time = phoneTime()
  const { position, time: read = 0 } = latest ?? {}
  const isFresh = position && !isVague(position) && steadyTime() - read < STANDING
  const place = isFresh ? position : pickupPlace()
  const road = begin(job)
  // If the place is not known, the path is empty. It is kept all the same, so that the next positions are added to it.
  keepPaths([
    ...store.getState().trip.tripPath,
    place ? lengthen(road, { ...place, time }, 'distance') : road,
  ])
  pStore.flush()
}

/** The server has refused the press that began the path. The path is deleted, and the next press begins a new one. */
export function refuseStart(job: JobName): void {
  refused = pathOf(job)
  dropPath(job)
}

/** The first point of the path if the phone learns of a job only when the customer is already aboard. It is the pickup. */
function pickupBefore(fix: TimedFix): Point[] {
  const place = pickupPlace()
  // When the driver left it is not known, so that is estimated from the distance.
  return place ? [{ ...place, time: fix.time - (metresBetween(place, fix) / USUAL_SPEED) * 1000 }] : []
}

/**
 * The phone may learn late that an order was picked up. What the courier has driven since his last stop at the vendor's
 * then belongs to the way to the customer, and is counted there.
 */
function leaveVendor(road: TripPathRecord): TripPathRecord {
  const vendor = road.distance === 0 && road.pickUpDistance > 0 ? pickupPlace() : undefined
  if (!vendor) return road
  const stop = road.path.findLast(
    (point, at) => metresBetween(point, vendor) <= AT_VENDOR && (at === 0 || !point.distanceFromLastLocation),
  )
  if (!stop) return road
  const driven = lengthOf(road.path.filter(({ time }) => time > stop.time))
  const distance = Math.min(driven, road.pickUpDistance)
  return {
    ...road,
    distance,
    pickUpDistance: road.pickUpDistance - distance,
    gaps: road.gaps?.map(gap => (gap.end > stop.time ? { ...gap, leg: 'distance' } : gap)),
  }
}

/** Adds a position to the path of the running job. */
export function recordTripPath(position: LocationFix, isPickupLeg: boolean): void {
  const fix = { ...position, time: phoneTime() - (position.age ?? 0) }
  const { currentTrip: job, tripPath: paths } = store.getState().trip
  if (job.id === undefined) return
  const known = pathOf(job)
  const resumed = refused && isRoadOf(job, refused) ? refused : undefined
  const begun = known ?? resumed ?? begin(job)
  // A courier may have picked up his order under a roof, where no path can begin.
  const isToBegin = begun.path.length === 0 && !isPickupLeg
  const road = isToBegin ? { ...begun, path: pickupBefore(fix) } : begun
  const next = isPickupLeg
    ? lengthen(road, fix, 'pickUpDistance')
    : lengthen(leaveVendor(road), fix, 'distance')
  keepPaths(known ? paths.map(record => (record === known ? next : record)) : [...paths, next])
  fillGaps(job)
}
