import { metresBetween } from '#/base/geo'
import { within } from '#/base/within'
import { isRoadOf, type JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { isFromList } from '#/live/inHand/heldJobs'
import { keepPaths, pathOf } from '#/live/inHand/roads'
import { companyUnit } from '#/rules/distances'
import { findRoad } from './fillGaps'
import { isSeen, lengthOf, NARROWEST_GAP, type Point, replaceWay } from './lengthenRoad'

// An order or a load may wait while the driver works on another job. Its customer pays for the road from where it was left
// to where it goes, and not for what the driver has driven for others, nor for his way back.

/** Milliseconds to wait for that road. */
const FOR_ROAD = 5000

type Leg = PathGap['leg']

/** A part of a path in which the job has waited. */
type Detour = { from: Point; to: Point; leg: Leg }

const indexAt = (path: readonly Point[], until: number): number =>
  Math.max(
    path.findLastIndex(({ time }) => time <= until),
    0,
  )

/** The index of the point at which the order or the load came aboard. */
function indexOfPickup({ path, pickUpDistance }: TripPathRecord): number {
  let rest = pickUpDistance
  const after = path.findIndex(({ distanceFromLastLocation = 0 }) => {
    rest -= distanceFromLastLocation
    // Sums of the same steps may differ in the last digit.
    return rest < -1e-6
  })
  return after === -1 ? path.length - 1 : after - 1
}

/** Each leg has one detour at most: from where the job was first left to the end of the leg. */
function detoursOf(job: JobName, record: TripPathRecord, until = Number.POSITIVE_INFINITY): Detour[] {
  const { path, waits } = record
  // The way of a passenger is what he wishes, even if another job was open for a moment.
  if (!waits || !isFromList(job)) return []
  const pickup = indexOfPickup(record)
  const legs: [Leg, start: number, end: number][] = [
    ['pickUpDistance', 0, pickup],
    ['distance', pickup, indexAt(path, until)],
  ]
  /** Whether the driver took the job up again somewhere else. */
  function hasMoved(left: number): boolean {
    const [from, back] = [path[left], path.find((point, at) => at > left && isSeen(point, at))]
    return !!from && !!back && metresBetween(from, back) >= NARROWEST_GAP
  }
  return legs.flatMap(([leg, start, end]) => {
    const left = waits.map(time => indexAt(path, time)).find(at => at >= start && at < end && hasMoved(at))
    const [from, to] = [path[left ?? -1], path[end]]
    return from && to ? [{ from, to, leg }] : []
  })
}

/**
 * Without the road, the way on begins where the driver came nearest to the place at which he had left the job. From there
 * on, nothing is lost that he has driven with it.
 */
function leaveOutWayBack(record: TripPathRecord, start: number, end: number, leg: Leg): TripPathRecord {
  const from = record.path[start]
  if (!from) return record
  const way = record.path.flatMap((point, at) =>
    at > start && at <= end && isSeen(point, at) ? [{ point, at, metres: metresBetween(from, point) }] : [],
  )
  const [nearest] = way.toSorted((one, other) => one.metres - other.metres)
  if (!nearest || nearest === way[0]) return record
  const { point, at, metres } = nearest
  const step = { ...point, distanceFromLastLocation: metres / companyUnit().metres }
  const next = replaceWay(record, [start, at], [step], leg)
  return { ...next, gaps: [...(next.gaps ?? []), { end: point.time, leg }] }
}

function leaveOut(record: TripPathRecord, { from, to, leg }: Detour, road?: Point[]): TripPathRecord {
  const [start, end] = [indexAt(record.path, from.time), indexAt(record.path, to.time)]
  if (!road) return leaveOutWayBack(record, start, end, leg)
  const isShorter = lengthOf(road) < lengthOf(record.path.slice(start + 1, end + 1))
  return isShorter ? replaceWay(record, [start, end], road, leg) : record
}

/** The path up to now, as far as it can be told without looking up a road. */
export const withoutDetours = (job: JobName, record: TripPathRecord): TripPathRecord =>
  detoursOf(job, record).reduce((next, detour) => leaveOut(next, detour), record)

/** To be called when a job is ended. `until` is the time at which the driver pressed. */
export async function leaveOutDetours(job: JobName, until: number): Promise<void> {
  const record = pathOf(job)
  if (!record) return
  await Promise.all(
    detoursOf(job, record, until).map(async detour => {
      const road = await within(FOR_ROAD, findRoad(detour.from, detour.to))
      const paths = store.getState().trip.tripPath
      keepPaths(paths.map(now => (isRoadOf(job, now) ? leaveOut(now, detour, road) : now)))
    }),
  )
}
