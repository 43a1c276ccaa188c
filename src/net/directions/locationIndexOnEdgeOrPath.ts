import type { Coordinates } from '#/base/geo'

/** Metres. */
const EARTH_RADIUS = 6_371_009

/**
 * Longer segments, from about 118.7 degrees on, need more than the simple test. This is the haversine of that angle.
 */
const LONG_SEGMENT = 0.74

const { PI, sin, cos, tan, sqrt, log, exp, atan } = Math

/** In radians. */
type Point = { lat: number; lng: number }

const toPoint = ({ latitude, longitude }: Coordinates): Point => ({
  lat: (latitude * PI) / 180,
  lng: (longitude * PI) / 180,
})

const hav = (angle: number) => sin(angle / 2) ** 2
const distance = (lat1: number, lat2: number, across: number) =>
  hav(lat1 - lat2) + hav(across) * cos(lat1) * cos(lat2)
const havBetween = (one: Point, other: Point) => distance(one.lat, other.lat, one.lng - other.lng)

const sinFromHav = (h: number) => 2 * sqrt(h * (1 - h))
const havFromSin = (x: number) => x ** 2 / (2 * (1 + sqrt(1 - x ** 2)))

function sinSumFromHav(x: number, y: number): number {
  const a = sqrt(x * (1 - x))
  const b = sqrt(y * (1 - y))
  return 2 * (a + b - 2 * (a * y + b * x))
}

const mercator = (lat: number) => log(tan(lat / 2 + PI / 4))
const inverseMercator = (y: number) => 2 * atan(exp(y)) - PI / 2

/** Brings a difference of longitudes between half a turn west and half a turn east. */
const wrap = (angle: number) => ((((angle + PI) % (2 * PI)) + 2 * PI) % (2 * PI)) - PI

/** The sine of the angle at `from` between the directions to `to` and to `point`. */
function sinOfTurn(from: Point, to: Point, point: Point): number {
  const towards = ({ lat, lng }: Point) => [
    sin(lng - from.lng) * cos(lat),
    sin(lat - from.lat) + 2 * sin(from.lat) * cos(lat) * hav(lng - from.lng),
  ]
  const [a = 0, b = 0] = towards(point)
  const [c = 0, d = 0] = towards(to)
  const lengths = (a ** 2 + b ** 2) * (c ** 2 + d ** 2)
  return lengths <= 0 ? 1 : (a * d - b * c) / sqrt(lengths)
}

type IsOnSegment = (from: Point, to: Point, point: Point, tolerance: number) => boolean

const isOnGreatCircle: IsOnSegment = (from, to, point, tolerance) => {
  const limit = hav(tolerance)
  const toStart = havBetween(from, point)
  const toEnd = havBetween(to, point)
  if (toStart <= limit || toEnd <= limit) return true
  const aside = havFromSin(sinFromHav(toStart) * sinOfTurn(from, to, point))
  if (aside > limit) return false
  const length = havBetween(from, to)
  const reach = length + aside * (1 - 2 * length)
  if (toStart > reach || toEnd > reach) return false
  if (length < LONG_SEGMENT) return true
  const share = 1 - 2 * aside
  return sinSumFromHav((toStart - aside) / share, (toEnd - aside) / share) > 0
}

const isOnRhumbLine: IsOnSegment = (from, to, point, tolerance) => {
  const [south, north] = [Math.min(from.lat, to.lat), Math.max(from.lat, to.lat)]
  if (north < point.lat - tolerance || south > point.lat + tolerance) return false
  const start = mercator(from.lat)
  const [east, up] = [wrap(to.lng - from.lng), mercator(to.lat) - start]
  const length = east ** 2 + up ** 2
  const across = wrap(point.lng - from.lng)
  return [across, across + 2 * PI, across - 2 * PI].some(x => {
    const along = length <= 0 ? 0 : (x * east + (mercator(point.lat) - start) * up) / length
    const share = Math.min(Math.max(along, 0), 1)
    const nearest = inverseMercator(start + share * up)
    return distance(point.lat, nearest, x - share * east) < hav(tolerance)
  })
}

/**
 * Finds the part of a road on which a place lies. Returns the index of the point where the first part begins that
 * passes the place within the tolerance, or -1. A closed path also has a part from its last point back to its first.
 * For that part the result is 0.
 */
export function locationIndexOnEdgeOrPath(
  place: Coordinates,
  path: readonly Coordinates[],
  closed: boolean,
  geodesic: boolean,
  toleranceMetres: number,
): number {
  const point = toPoint(place)
  const points = path.map(toPoint)
  const isOnSegment = geodesic ? isOnGreatCircle : isOnRhumbLine
  const tolerance = toleranceMetres / EARTH_RADIUS
  const found = points.findIndex((to, index) => {
    const from = points[index - 1] ?? (closed ? points.at(-1) : to)
    return isOnSegment(from ?? to, to, point, tolerance)
  })
  return found > 0 ? found - 1 : found
}
