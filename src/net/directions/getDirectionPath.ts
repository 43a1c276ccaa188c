import { BuildSettings } from '#/base/BuildSettings'
import { type Coordinates, type Degrees, metresBetween, radians, type Waypoint } from '#/base/geo'
import type { Id } from '#/base/ids'
import { formatDistance } from '#/rules/distances'
import { getDirections } from './DirectionsService'
import { locationIndexOnEdgeOrPath } from './locationIndexOnEdgeOrPath'

/**
 * Metres from the road. A driver who is farther away than the last has left it. The smaller ones are tried first: in a
 * town, the street from which he has just turned is also within the last.
 */
const TOLERANCES = [20, 60, 200]

export type DirectionPathRequest = {
  /** The road that the map shows. Leave it out to ask for one. */
  path?: readonly Coordinates[]
  /** The driver's position. */
  lastLocation: Coordinates | undefined
  dropoffLat: Degrees
  dropoffLng: Degrees
  /** The length of `path` in metres. */
  distance: number
  /** The time for all of `path`, in minutes. */
  time: number
  companyId?: Id
  way_points?: readonly Waypoint[]
}

export type DirectionPathResult = {
  /** A new road. Empty if none was found. */
  path?: Coordinates[]
  /** The part of the given road that is still ahead, beginning at the driver. */
  drawPath?: Coordinates[]
  /** The same, beginning at the place on the road that is nearest to the driver. */
  ahead?: Coordinates[]
  /** Metres. */
  distance?: number
  formattedDistance?: string
  /** Minutes, 1 at least. */
  time?: number
  /** Set in place of distance and time if there is no road. */
  estDistance?: 0
  estTime?: 0
}

const lengthOf = (path: readonly Coordinates[]): number =>
  path.reduce((metres, place, index) => metres + metresBetween(path[index - 1] ?? place, place), 0)

async function findRoad(driver: Coordinates, request: DirectionPathRequest): Promise<DirectionPathResult> {
  const found = await getDirections(
    driver.latitude,
    driver.longitude,
    Number(request.dropoffLat),
    Number(request.dropoffLng),
    request.companyId || BuildSettings.COMPANY_ID,
    request.way_points,
  )
  if (!found?.path) return { path: [], estDistance: 0, estTime: 0 }
  const { path, distance, formattedDistance, duration } = found
  return { path, distance, formattedDistance, time: Math.max(duration || 0, 1) }
}

/** The index of the point where the driver's part of the road begins, or -1 if he is not on the road. */
function findStretch(driver: Coordinates, path: readonly Coordinates[]): number {
  for (const metres of TOLERANCES) {
    const index = locationIndexOnEdgeOrPath(driver, path, false, true, metres)
    if (index !== -1) return index
  }
  return -1
}

/** The index of the next point of the road that the driver will reach, or -1 if he has left the road. */
function findNext(driver: Coordinates, path: readonly Coordinates[]): number {
  const start = findStretch(driver, path)
  const [from, to] = [path[start], path[start + 1]]
  if (!from) return -1
  if (!to || start === 0) return start + 1
  // The driver may not have reached the corner yet where this part of the road begins.
  const isBefore = metresBetween(driver, to) > metresBetween(from, to)
  return isBefore ? start : start + 1
}

/** Whether the driver is not on this road, so that a new one has to be asked for. */
export const isOffRoad = (driver: Coordinates, path: readonly Coordinates[]): boolean =>
  findNext(driver, path) === -1

/**
 * The place between two points of a road that is nearest to the driver. Over so short a distance the earth counts as
 * flat.
 */
function nearestPlace(driver: Coordinates, from: Coordinates, to: Coordinates): Coordinates {
  const narrowing = Math.cos(radians(driver.latitude)) ** 2
  const [north, east] = [to.latitude - from.latitude, to.longitude - from.longitude]
  const along =
    (driver.latitude - from.latitude) * north + (driver.longitude - from.longitude) * east * narrowing
  const share = Math.min(Math.max(along / (north ** 2 + east ** 2 * narrowing) || 0, 0), 1)
  return { latitude: from.latitude + share * north, longitude: from.longitude + share * east }
}

/**
 * Keeps the road on a map up to date as the driver moves. While he is on it, it is cut off behind him. Once he has left
 * it, a new one is asked for.
 */
export async function getDirectionPath(request: DirectionPathRequest): Promise<DirectionPathResult> {
  const { path = [], lastLocation, dropoffLat, dropoffLng } = request
  const { latitude, longitude } = lastLocation ?? {}
  if (!latitude || !longitude || !Number(dropoffLat) || !Number(dropoffLng)) return Promise.reject('')
  const driver = { latitude, longitude }

  const next = findNext(driver, path)
  if (next === -1) return findRoad(driver, request)
  const [from, to] = [path[next - 1], path[next]]
  if (!from || !to) return {}
  const rest = path.slice(next)
  const drawPath = [driver, ...rest]
  const distance = lengthOf(drawPath)
  const time = (request.time * distance) / Math.max(request.distance, 1)
  return {
    drawPath,
    ahead: [nearestPlace(driver, from, to), ...rest],
    distance,
    formattedDistance: formatDistance(distance),
    time: Math.max(time || 0, 1),
  }
}
