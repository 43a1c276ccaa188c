import { isKnownPlace, type LocationFix, metresBetween } from '#/base/geo'
import type { JobName } from '#/core/store/jobNames'
import { pStore, store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { dropPath, isRoadOf, keepPaths, pathOf } from '#/live/inHand/roads'
import { phoneTime, steadyTime } from '#/platform/phoneClock'
import { fillGaps } from './fillGaps'
import { isDrivable, isVague, lengthen, type Point, type TimedFix } from './lengthenRoad'
import { pickupOf } from './pickupOf'

/** Milliseconds for which a position tells where the driver stands while his customer gets in. */
const STANDING = 10_000
/** Metres a second at which a driver is taken to have come from a pickup that this phone has not seen. */
const USUAL_SPEED = 10
/** Metres from the vendor's place at which a courier may have stood to take his order. */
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

/** Notes where the driver is, also while nothing is recorded. Of two positions that do not go together neither counts. */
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

/** The road of a press that the server has refused. It may refuse one since an earlier one went through unheard. */
let refused: TripPathRecord | undefined

/**
 * Begins the road of the job in hand as its customer or his goods come aboard, at the press or once they are proved to have.
 * The server's answer may take long or be lost, and a page that is hidden or killed meanwhile is told no position. So a
 * road that stands stays, however often the driver presses.
 */
export function startPath(job: JobName): void {
  if (pathOf(job)) return
  refused = undefined
  const time = phoneTime()
  const { position, time: read = 0 } = latest ?? {}
  const isFresh = position && !isVague(position) && steadyTime() - read < STANDING
  const place = isFresh ? position : pickupPlace()
  const road = begin(job)
  // Nobody may know where he is. From now on his positions count all the same.
  keepPaths([
    ...store.getState().trip.tripPath,
    place ? lengthen(road, { ...place, time }, 'distance') : road,
  ])
  pStore.flush()
}

/** The server has refused what began a road: the next press begins it anew. */
export function refuseStart(job: JobName): void {
  refused = pathOf(job)
  dropPath(job)
}

/** Where the road begins of a job that this phone takes over, or sees again, with the customer aboard. */
function pickupBefore(fix: TimedFix): Point[] {
  const place = pickupPlace()
  // Nobody tells when he left it.
  return place ? [{ ...place, time: fix.time - (metresBetween(place, fix) / USUAL_SPEED) * 1000 }] : []
}

/**
 * The server may tell late that an order is picked up. What the courier has driven since he stood at the vendor's last
 * belongs to the way to his customer.
 */
function leaveVendor(road: TripPathRecord): TripPathRecord {
  const vendor = road.distance === 0 && road.pickUpDistance > 0 ? pickupPlace() : undefined
  if (!vendor) return road
  const stop = road.path.findLast(
    (point, at) => metresBetween(point, vendor) <= AT_VENDOR && (at === 0 || !point.distanceFromLastLocation),
  )
  if (!stop) return road
  const driven = road.path
    .filter(({ time }) => time > stop.time)
    .reduce((sum, { distanceFromLastLocation = 0 }) => sum + distanceFromLastLocation, 0)
  const distance = Math.min(driven, road.pickUpDistance)
  return {
    ...road,
    distance,
    pickUpDistance: road.pickUpDistance - distance,
    gaps: road.gaps?.map(gap => (gap.end > stop.time ? { ...gap, leg: 'distance' } : gap)),
  }
}

/** Adds a position to the road driven for the job in hand. */
export function recordTripPath(position: LocationFix, isPickupLeg: boolean): void {
  const fix = { ...position, time: phoneTime() - (position.age ?? 0) }
  const { currentTrip: job, tripPath: paths } = store.getState().trip
  if (job.id === undefined) return
  const known = pathOf(job)
  const resumed = refused && isRoadOf(job, refused) ? refused : undefined
  const road = known ?? resumed ?? begin(job, ...(isPickupLeg ? [] : pickupBefore(fix)))
  const next = isPickupLeg
    ? lengthen(road, fix, 'pickUpDistance')
    : lengthen(leaveVendor(road), fix, 'distance')
  keepPaths(known ? paths.map(record => (record === known ? next : record)) : [...paths, next])
  fillGaps(job)
}
