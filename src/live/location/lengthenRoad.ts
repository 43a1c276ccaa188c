import { type LocationFix, metresBetween } from '#/base/geo'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { companyUnit } from '#/rules/distances'

export type Point = TripPathRecord['path'][number]
export type TimedFix = LocationFix & { time: number }

/** Metres a second. No driver is faster. If he seems to be, one of the two positions is wrong. */
const FASTEST = 40
/**
 * After so many milliseconds without a position and so many metres, the driver may have turned a corner, and a straight
 * line would be too short. So the real road is looked up later.
 */
const SHORTEST_GAP = 8000
export const NARROWEST_GAP = 50
/** Positions that may be wrong by more than so many metres hardly tell anything. A tunnel gives no better ones. */
const VAGUEST = 200
/** Positions that may be wrong by no more than so many metres are good. They count more than vaguer ones. */
const VAGUEST_GOOD = 50
/**
 * Metres a second. From this speed on, the phone is surely moving. A phone that lies still also seems to move, but
 * slower.
 */
const DRIVING = 5
/** The way round a corner may be so many times as long as the straight line. At a right angle, it is 1.4 times at most. */
const LONGEST_CORNER = 1.6

export const isVague = ({ accuracy = 0 }: LocationFix) => accuracy > VAGUEST_GOOD

/** Whether a position is exact enough to be of any use. */
export const isTelling = ({ accuracy = 0 }: LocationFix) => accuracy <= VAGUEST

export const isDrivable = (metres: number, elapsed: number) =>
  elapsed > 0 && metres / (elapsed / 1000) <= FASTEST

const isReachable = (from: Point | undefined, to: Point) =>
  !!from && isDrivable(metresBetween(from, to), to.time - from.time)

const isDriving = (from: Point, to: Point) =>
  metresBetween(from, to) / ((to.time - from.time) / 1000) >= DRIVING

/**
 * Whether the driver was really at this point. The points in a filled gap were only looked up. The first point counts
 * as real.
 */
export const isSeen = ({ accuracy }: Point, at: number) => at === 0 || accuracy !== undefined

function append(
  record: TripPathRecord,
  { latitude, longitude, accuracy, time }: Point,
  leg: PathGap['leg'],
  isLate = false,
): TripPathRecord {
  const [start, last] = [record.path[0], record.path.at(-1)]
  const place = { latitude, longitude, time, accuracy }
  if (!start || !last) return { ...record, path: [place] }
  const metres = metresBetween(last, place)
  const step = metres / companyUnit().metres
  const point = { ...place, distanceFromLastLocation: step }
  RemoteLogger.i('TRIP_PATH', point)
  return {
    ...record,
    path: [...record.path, point],
    duration: time - start.time,
    [leg]: record[leg] + step,
    ...(isLate && metres >= NARROWEST_GAP && { gaps: [...(record.gaps ?? []), { end: time, leg }] }),
  }
}

export const lengthOf = (points: readonly Point[]): number =>
  points.reduce((sum, { distanceFromLastLocation = 0 }) => sum + distanceFromLastLocation, 0)

/** Replaces the way from one point of a path to another, by their indexes. The last of the new points is the other one. */
export function replaceWay(
  record: TripPathRecord,
  [from, to]: readonly [from: number, to: number],
  points: readonly Point[],
  leg: PathGap['leg'],
): TripPathRecord {
  const replaced = record.path.slice(from + 1, to + 1)
  return {
    ...record,
    path: record.path.toSpliced(from + 1, to - from, ...points),
    [leg]: record[leg] + lengthOf(points) - lengthOf(replaced),
    gaps: record.gaps?.filter(({ end }) => !replaced.some(({ time }) => time === end)),
  }
}

/** Removes all points after this one, and their distance. */
function cutAfter(record: TripPathRecord, at: number, leg: PathGap['leg']): TripPathRecord {
  const path = record.path.slice(0, at + 1)
  const cut = lengthOf(record.path.slice(at + 1))
  // The last part of the path belongs to the present leg, and only the rest to the leg before.
  const onLeg = Math.min(cut, record[leg])
  const other = leg === 'distance' ? 'pickUpDistance' : 'distance'
  const end = path.at(-1)?.time ?? 0
  return {
    ...record,
    path,
    [leg]: record[leg] - onLeg,
    [other]: record[other] - (cut - onLeg),
    gaps: record.gaps?.filter(gap => gap.end <= end),
  }
}

/**
 * The near positions from which the driver has surely been driving to this one. Vaguer ones would only add their
 * errors.
 */
const drivenFrom = (near: readonly Point[], fix: Point): Point[] =>
  near.filter(point => isDriving(point, fix) && (point.accuracy ?? 0) <= (fix.accuracy ?? 0))

/**
 * The position at which the driver has turned a corner, if he has: the one that makes the way longest. If he was
 * standing before, there is none, because he may still be standing while his position jumps. A position that makes the
 * way much longer than any corner is such a jump, too.
 */
function cornerOf(path: readonly Point[], way: readonly Point[], to: Point): Point | undefined {
  const [first] = way
  const from = first && path.findLast(({ time }) => time < first.time)
  if (!from || from.distanceFromLastLocation === 0) return undefined
  const metresBy = (corner: Point) => metresBetween(from, corner) + metresBetween(corner, to)
  return way
    .filter(corner => metresBy(corner) <= LONGEST_CORNER * metresBetween(from, to))
    .toSorted((one, other) => metresBy(other) - metresBy(one))[0]
}

/**
 * Adds a position to a path.
 *
 * If the driver cannot have driven there in the time, the position is kept aside in `strays`. Either it is wrong, or
 * the last points of the path are. The next positions decide: the side with more positions stays.
 *
 * If the driver can have driven from the last good position to a new good one, the new one wins at once, however many
 * vague ones came between them. In a tunnel, many phones go on reporting the entrance.
 */
export function lengthen(record: TripPathRecord, fix: TimedFix, leg: PathGap['leg']): TripPathRecord {
  const { accuracy } = fix
  const { strays = [], near = [], ...road } = record
  const { path } = road
  const last = path.at(-1)
  if (!last) return isTelling(fix) ? append(road, fix, leg) : record
  if (fix.time <= last.time) return record
  const before = near.at(-1) ?? last
  const way = drivenFrom(near, fix)
  const isLate = fix.time - before.time >= SHORTEST_GAP
  if (accuracy === undefined) return isReachable(last, fix) ? append(road, fix, leg, isLate) : record

  if (metresBetween(last, fix) <= accuracy) {
    if (accuracy > VAGUEST) return record
    // The driver may not have moved. The next position is measured from the same place, so that no distance is lost if he
    // drives slowly.
    const { latitude, longitude } = last
    const next = append(road, { ...fix, latitude, longitude }, leg)
    return { ...next, near: [...way, fix] }
  }
  if (isReachable(before, fix)) {
    const corner = cornerOf(path, way, fix)
    const known = corner
      ? append({ ...road, path: path.filter(({ time }) => time < corner.time) }, corner, leg)
      : road
    return append(known, fix, leg, isLate)
  }

  const others = isReachable(strays.at(-1), fix) ? [...strays, fix] : [fix]
  const [first = fix] = others
  const fork = path.findLastIndex((point, at) => isSeen(point, at) && isReachable(point, first))
  const doubtful = path.filter((point, at) => at > fork && isSeen(point, at))
  const good = path.findLast((point, at) => isSeen(point, at) && !isVague(point))
  const hasDrivenOn = !isVague(fix) && !!good && isReachable(good, first) && isDriving(good, first)
  if (!hasDrivenOn && others.length <= doubtful.length) return { ...record, strays: others }
  // If the driver seemed to stand still before, those points are removed, too. He may already have been driving.
  const left = path.findLastIndex((point, at) => at <= fork && point.distanceFromLastLocation !== 0)
  return others.reduce((next, other) => lengthen(next, other, leg), cutAfter(road, left, leg))
}
