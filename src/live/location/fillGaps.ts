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
