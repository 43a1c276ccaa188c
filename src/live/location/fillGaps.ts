import { type Coordinates, metresBetween } from '#/base/geo'
import type { JobName } from '#/core/store/jobNames'
import { store } from '#/core/store/store'
import type { PathGap, TripPathRecord } from '#/core/store/TripSlice'
import { keepPaths, pathOf } from '#/live/inHand/roads'
import { companyId } from '#/net/clients/fields'
import { AwsUtils } from '#/platform/AwsUtils'
import { fetchReachability } from '#/platform/reachability'
import { companyUnit } from '#/rules/distances'
import { isDrivable, type Point, replaceWay } from './lengthenRoad'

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
      const time = place === to ? to.time : from.time + Math.round((elapsed * driven) / length)
      return { ...place, time, distanceFromLastLocation: metres / companyUnit().metres }
    })
}

/** Looks up the road between two points of a path. Returns nothing if there is none, or none that he can have driven. */
export async function findRoad(from: Point, to: Point): Promise<Point[] | undefined> {
  const company = String(companyId())
  const places = [from.latitude, from.longitude, to.latitude, to.longitude] as const
  // The traffic is left out. It only says which road would be best now, not which one the driver has taken.
  const { path } = await AwsUtils.getDirections(...places, company, true, [])
  const road: Coordinates[] = JSON.parse(path)
  return road.length > 0 ? timeRoad(from, road, to) : undefined
}

const indexOfEnd = ({ path }: TripPathRecord, { end }: PathGap) =>
  path.findLastIndex(({ time }) => time === end)

async function fill(record: TripPathRecord, gap: PathGap): Promise<void> {
  const at = indexOfEnd(record, gap)
  const [from, to] = [record.path[at - 1], record.path[at]]
  if (!from || !to) return
  const points = (await findRoad(from, to)) ?? [to]
  const close = (now: TripPathRecord) => {
    const end = indexOfEnd(now, gap)
    return replaceWay(now, [end - 1, end], points, gap.leg)
  }
  const paths = store.getState().trip.tripPath
  keepPaths(paths.map(now => (now.gaps?.includes(gap) ? close(now) : now)))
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
