import { type Street, type StreetKind, streets } from './streets.ts'
import { type Place, type Point, placeAt, pointAt } from './town.ts'

/** In metres a second. */
const speeds: Record<StreetKind, number> = { highway: 19, arterial: 12, local: 8 }

type Crossing = { point: Point; links: Link[] }
type Link = { to: Crossing; seconds: number }

/** The piece of a street between two of its points. */
export type Stretch = {
  street: Street
  /** Its number along the street, counted from 1. */
  block: number
  ends: [Crossing, Crossing]
}

/** A place on a street. */
export type Spot = { stretch: Stretch; share: number; point: Point; metresAway: number }

const metresBetween = (a: Point, b: Point) => Math.hypot(b[0] - a[0], b[1] - a[1])

const link = ({ street }: Stretch, from: Point, to: Crossing): Link => ({
  to,
  seconds: metresBetween(from, to.point) / speeds[street.kind],
})

const crossings = new Map<string, Crossing>()

function crossingAt(point: Point): Crossing {
  const name = point.join()
  const crossing = crossings.get(name) ?? { point, links: [] }
  crossings.set(name, crossing)
  return crossing
}

const endsOf = ({ runs }: Street) =>
  runs.flatMap(run =>
    run.slice(1).map((point, index): Stretch['ends'] => [crossingAt(run[index] ?? point), crossingAt(point)]),
  )

export const stretches: Stretch[] = streets.flatMap(street =>
  endsOf(street).map((ends, index) => ({ street, block: index + 1, ends })),
)

for (const stretch of stretches) {
  const [from, to] = stretch.ends
  from.links.push(link(stretch, from.point, to))
  to.links.push(link(stretch, to.point, from))
}

/** The point at this share of the stretch, from 0 to 1. */
export const pointOn = ({ ends: [from, to] }: Stretch, share: number): Point => [
  from.point[0] + share * (to.point[0] - from.point[0]),
  from.point[1] + share * (to.point[1] - from.point[1]),
]

/** The share of the stretch at which it comes nearest to a point. */
function shareNearest({ ends: [from, to] }: Stretch, [east, north]: Point): number {
  const [x, y] = from.point
  const [width, height] = [to.point[0] - x, to.point[1] - y]
  const share = ((east - x) * width + (north - y) * height) / (width ** 2 + height ** 2)
  return Math.min(Math.max(share, 0), 1)
}

/** The nearest spot on a street, where a car can stop. */
export function nearestSpot(place: Place): Spot {
  const from = pointAt(place)
  const spots = stretches.map(stretch => {
    const share = shareNearest(stretch, from)
    const point = pointOn(stretch, share)
    return { stretch, share, point, metresAway: metresBetween(from, point) }
  })
  return spots.reduce((best, spot) => (spot.metresAway < best.metresAway ? spot : best))
}

type Way = { points: Point[]; seconds: number }
type Reached = { seconds: number; before?: Crossing }

/** The fastest way along the streets. */
function wayBetween(from: Spot, to: Spot): Way {
  const start: Crossing = { point: from.point, links: [] }
  const goal: Crossing = { point: to.point, links: [] }
  start.links = from.stretch.ends.map(end => link(from.stretch, start.point, end))
  if (from.stretch === to.stretch) start.links.push(link(to.stretch, start.point, goal))
  const linksOf = (crossing: Crossing) =>
    to.stretch.ends.includes(crossing)
      ? [...crossing.links, link(to.stretch, crossing.point, goal)]
      : crossing.links

  const reached = new Map<Crossing, Reached>([[start, { seconds: 0 }]])
  const secondsTo = (crossing: Crossing) => reached.get(crossing)?.seconds ?? Number.POSITIVE_INFINITY
  const open = new Set([start])
  while (open.size > 0) {
    const next = [...open].reduce((best, one) => (secondsTo(one) < secondsTo(best) ? one : best))
    if (next === goal) break
    open.delete(next)
    for (const { to: end, seconds } of linksOf(next)) {
      const total = secondsTo(next) + seconds
      if (total >= secondsTo(end)) continue
      reached.set(end, { seconds: total, before: next })
      open.add(end)
    }
  }

  const points: Point[] = []
  for (let at: Crossing | undefined = goal; at; at = reached.get(at)?.before) points.unshift(at.point)
  return { points, seconds: secondsTo(goal) }
}

/**
 * The road from one place to another through the waypoints: its points, its length in metres and its time in seconds.
 */
export function drive(from: Place, to: Place, waypoints: readonly Place[] = []) {
  const stops = [from, ...waypoints, to].map(nearestSpot)
  const ways = stops.slice(1).map((stop, index) => wayBetween(stops[index] ?? stop, stop))
  const points = ways
    .flatMap(way => way.points)
    .filter((point, index, all) => index === 0 || metresBetween(point, all[index - 1] ?? point) > 1)
  return {
    path: points.map(placeAt),
    distance: Math.round(
      points.reduce((sum, point, index) => sum + metresBetween(points[index - 1] ?? point, point), 0),
    ),
    duration: Math.round(ways.reduce((sum, way) => sum + way.seconds, 0)),
  }
}

/** The road of `drive` as points only. It begins and ends on the streets, where a car can stop. */
export const routeBetween = (from: Place, to: Place, waypoints?: readonly Place[]): Place[] =>
  drive(from, to, waypoints).path
