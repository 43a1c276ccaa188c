import { BuildSettings } from '#/base/BuildSettings'
import { type Coordinates, metresBetween } from '#/base/geo'
import type { JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { keepPaths, pathOf } from '#/live/inHand/roads'
import { AwsUtils } from '#/platform/AwsUtils'
import { fetchReachability } from '#/platform/reachability'
import { companyUnit } from '#/rules/distances'
import { isDrivable, type Point } from './lengthenRoad'

// A gap in a path first counts as a straight line. It is kept with the path until the real road is known, so that it
// can also be filled after a reload.

/**
 * The points of a road after `from`, with times as if the driver had kept an even speed. Returns nothing if he cannot have
 * driven that road in the time.
 */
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

/** Replaces the straight line of a gap by these points. */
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
  // The traffic is left out. It only says which road would be best now, not which one the driver has taken.
  const { path } = await AwsUtils.getDirections(...places, company, true, [])
  const points = timeRoad(from, JSON.parse(path), to) ?? [to]
  const paths = store.getState().trip.tripPath
  const next = paths.map(now => (now.gaps?.includes(gap) ? close(now, gap, points) : now))
  keepPaths(next)
}

const lookUps = new WeakMap<PathGap, Promise<void>>()

/** Looks up the roads for the open gaps in a job's path. A gap is only looked up a second time if `again` is set. */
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
