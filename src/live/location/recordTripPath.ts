import { BuildSettings } from '#/base/BuildSettings'
import { type Coordinates, type LocationFix, metresBetween } from '#/base/geo'
import type { JobName } from '#/core/store/jobNames'
import { pStore, store } from '#/core/store/store'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { dropPath, keepPaths, pathOf } from '#/live/inHand/roads'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { AwsUtils } from '#/platform/AwsUtils'
import { phoneTime, steadyTime } from '#/platform/phoneClock'
import { fetchReachability } from '#/platform/reachability'
import { companyUnit } from '#/rules/distances'

type Point = TripPathRecord['path'][number]
type TimedFix = LocationFix & { time: number }

/** Metres a second. Nobody drives faster: the position jumped. */
const FASTEST = 40
/** Milliseconds without a position, and metres come meanwhile, from which a straight line may have cut corners. */
const SHORTEST_GAP = 8000
const NARROWEST_GAP = 50
/** Milliseconds for which a position tells where the driver stands while his customer gets in. */
const STANDING = 10_000

const isDrivable = (metres: number, elapsed: number) => elapsed > 0 && metres / (elapsed / 1000) <= FASTEST

function lengthen(record: TripPathRecord, fix: TimedFix, isPickupLeg: boolean): TripPathRecord {
  const { latitude, longitude, accuracy, time } = fix
  const last = record.path.at(-1)
  if (!last) return record
  const metres = metresBetween(last, fix)
  const elapsed = time - last.time
  if (!isDrivable(metres, elapsed)) return record

  const step = metres / companyUnit().metres
  const point = { latitude, longitude, distanceFromLastLocation: step, time, accuracy }
  RemoteLogger.i('TRIP_PATH', point)
  const leg = isPickupLeg ? 'pickUpDistance' : 'distance'
  const isGap = elapsed >= SHORTEST_GAP && metres >= NARROWEST_GAP
  return {
    ...record,
    path: [...record.path, point],
    duration: record.duration + elapsed,
    [leg]: record[leg] + step,
    ...(isGap && { gaps: [...(record.gaps ?? []), { end: time, leg }] }),
  }
}

function begin({ id = '', type }: JobName, fix: TimedFix): TripPathRecord {
  const { latitude, longitude, accuracy, time } = fix
  const start = { latitude, longitude, time, accuracy }
  return { trip_id: id, type, path: [start], distance: 0, pickUpDistance: 0, duration: 0 }
}

let latest: { position: LocationFix; time: number } | undefined

/** Notes where the driver is, also while nothing is recorded. Of two positions that do not go together neither counts. */
export function noteWhereabouts(position: LocationFix): void {
  const time = steadyTime()
  const metres = latest ? metresBetween(latest.position, position) : 0
  const isJump = !!latest && metres > 0 && !isDrivable(metres, time - latest.time)
  latest = isJump ? undefined : { position, time }
}

/**
 * Begins a job's road at the press that takes the customer or his goods aboard. The server's answer may take long or be
 * lost, and a page that is hidden or killed meanwhile is told no position. What an earlier press began was in vain.
 */
export function startPath(job: JobName): void {
  const time = phoneTime()
  dropPath(job)
  if (latest && steadyTime() - latest.time < STANDING)
    keepPaths([...store.getState().trip.tripPath, begin(job, { ...latest.position, time })])
  pStore.flush()
}

// A gap counts as a straight line at once, and stays noted until its road is known: a page may end at any moment.

/** The points after `from`, driven along a road at an even speed; nothing when the time was too short for that road. */
function timeRoad(from: Point, road: readonly Coordinates[], to: Point): Point[] | undefined {
  const steps = [...road, to].map((place, at) => ({
    place,
    metres: metresBetween(road[at - 1] ?? from, place),
  }))
  const length = steps.reduce((sum, { metres }) => sum + metres, 0)
  const elapsed = to.time - from.time
  if (!isDrivable(length, elapsed)) return undefined
  let driven = 0
  return steps
    .filter(({ place, metres }) => metres > 0 || place === to)
    .map(({ place, metres }) => {
      driven += metres
      const time = from.time + Math.round((elapsed * driven) / length)
      return { ...place, time, distanceFromLastLocation: metres / companyUnit().metres }
    })
}

const indexOfEnd = ({ path }: TripPathRecord, { end }: PathGap) =>
  path.findLastIndex(({ time }) => time === end)

/** Puts the points in the place of the gap's straight line. */
function close(record: TripPathRecord, gap: PathGap, points: readonly Point[]): TripPathRecord {
  const at = indexOfEnd(record, gap)
  const length = points.reduce((sum, point) => sum + (point.distanceFromLastLocation ?? 0), 0)
  return {
    ...record,
    path: record.path.toSpliced(at, 1, ...points),
    [gap.leg]: record[gap.leg] + length - (record.path[at]?.distanceFromLastLocation ?? 0),
    gaps: record.gaps?.filter(other => other !== gap),
  }
}

async function fill(record: TripPathRecord, gap: PathGap): Promise<void> {
  const at = indexOfEnd(record, gap)
  const [from, to] = [record.path[at - 1], record.path[at]]
  if (!from || !to) return
  const company = String(store.getState().session.company?.company_id || BuildSettings.COMPANY_ID)
  const places = [from.latitude, from.longitude, to.latitude, to.longitude] as const
  // Without the traffic, which tells only of the road that would be best now.
  const { path } = await AwsUtils.getDirections(...places, company, true, [])
  const points = timeRoad(from, JSON.parse(path), to) ?? [to]
  const paths = store.getState().trip.tripPath
  const next = paths.map(now => (now.gaps?.includes(gap) ? close(now, gap, points) : now))
  keepPaths(next)
}

const lookUps = new WeakMap<PathGap, Promise<void>>()

/** Looks up the roads of a job's open gaps. One that was asked for before is asked for again only on demand. */
export async function fillGaps(job: JobName, { again = false } = {}): Promise<void> {
  const record = pathOf(job)
  if (!record?.gaps?.length || !(await fetchReachability()).isConnected) return
  const lookUp = (gap: PathGap) => {
    if (again || !lookUps.has(gap))
      lookUps.set(
        gap,
        fill(record, gap).catch(error => console.log('No road for a gap', error)),
      )
    return lookUps.get(gap)
  }
  await Promise.all(record.gaps.map(lookUp))
}

/** Adds a position to the road driven for the job in hand. */
export function recordTripPath(position: LocationFix, isPickupLeg: boolean): void {
  const fix = { ...position, time: phoneTime() }
  const { currentTrip: job, tripPath: paths } = store.getState().trip
  if (job.id === undefined) return
  const known = pathOf(job)
  const next = known
    ? paths.map(record => (record === known ? lengthen(record, fix, isPickupLeg) : record))
    : [...paths, begin(job, fix)]
  keepPaths(next)
  fillGaps(job)
}
