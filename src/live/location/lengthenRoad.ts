import { type LocationFix, metresBetween } from '#/base/geo'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { companyUnit } from '#/rules/distances'

export type Point = TripPathRecord['path'][number]
export type TimedFix = LocationFix & { time: number }

/** Metres a second. Nobody drives faster: one of the two positions is wrong. */
const FASTEST = 40
/** Milliseconds without a position, and metres come meanwhile, from which a straight line may have cut corners. */
const SHORTEST_GAP = 8000
const NARROWEST_GAP = 50
/** Metres by which a position may be off that still tells where the phone is. In a tunnel only vaguer ones come. */
const VAGUEST = 200
/** The same of one that is believed against vaguer ones. */
const VAGUEST_GOOD = 50
/** Metres a second from which a phone surely moves. One that lies still seems to wander, but not so fast. */
const DRIVING = 5
/** How many times as long as the straight line a way round a corner may be. By a right angle it is 1.4 times at most. */
const LONGEST_CORNER = 1.6

export const isVague = ({ accuracy = 0 }: LocationFix) => accuracy > VAGUEST_GOOD

/** Whether a position tells where the phone is, be it vaguely. */
export const isTelling = ({ accuracy = 0 }: LocationFix) => accuracy <= VAGUEST

export const isDrivable = (metres: number, elapsed: number) =>
  elapsed > 0 && metres / (elapsed / 1000) <= FASTEST

const isReachable = (from: Point | undefined, to: Point) =>
  !!from && isDrivable(metresBetween(from, to), to.time - from.time)

const isDriving = (from: Point, to: Point) =>
  metresBetween(from, to) / ((to.time - from.time) / 1000) >= DRIVING

/** The points of a gap's road were looked up. Where the road begins, the driver has been. */
const isSeen = ({ accuracy }: Point, at: number) => at === 0 || accuracy !== undefined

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

/** Takes back all that came after a point, with its distance. */
function cutAfter(record: TripPathRecord, at: number, leg: PathGap['leg']): TripPathRecord {
  const path = record.path.slice(0, at + 1)
  const cut = record.path
    .slice(at + 1)
    .reduce((sum, { distanceFromLastLocation = 0 }) => sum + distanceFromLastLocation, 0)
  // What was driven last belongs to the leg in hand, and only the rest to the one before.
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

/** The positions from which he has surely been driving until this one. Vaguer ones would only add their error. */
const drivenFrom = (near: readonly Point[], fix: Point): Point[] =>
  near.filter(point => isDriving(point, fix) && (point.accuracy ?? 0) <= (fix.accuracy ?? 0))

/**
 * Where he has turned a corner, if anywhere: at the position by which the way is longest. Who has stood before may stand
 * still, with a position that jumps, and what lies much farther round than any corner is such a jump too.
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
 * Adds a position to a road. One that nobody could have driven to is kept aside: either it is wrong, or the last points
 * are, and the positions that follow show which. Whichever has more of them on its side stays. Vague ones have no voice
 * against a good one to which he may have driven since the last good one: in a tunnel many a phone goes on naming its mouth.
 */
export function lengthen(record: TripPathRecord, fix: TimedFix, leg: PathGap['leg']): TripPathRecord {
  const { accuracy } = fix
  const { strays = [], near = [], ...road } = record
  const { path } = road
  const last = path.at(-1)
  if (!last) return append(road, fix, leg)
  if (fix.time <= last.time) return record
  const before = near.at(-1) ?? last
  const way = drivenFrom(near, fix)
  const isLate = fix.time - before.time >= SHORTEST_GAP
  if (accuracy === undefined) return isReachable(last, fix) ? append(road, fix, leg, isLate) : record

  if (metresBetween(last, fix) <= accuracy) {
    if (accuracy > VAGUEST) return record
    // He may not have moved. The next position is measured from the same place, so that a slow car loses nothing.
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
  // Where he seemed to stand, he may have driven on at once.
  const left = path.findLastIndex((point, at) => at <= fork && point.distanceFromLastLocation !== 0)
  return others.reduce((next, other) => lengthen(next, other, leg), cutAfter(road, left, leg))
}
