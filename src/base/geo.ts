export type Coordinates = { latitude: number; longitude: number }

/** A position as the phone reports it, `age` milliseconds after it was read. */
export type LocationFix = Coordinates & {
  speed?: number
  accuracy?: number
  isMock?: boolean
  age?: number
}

/** A coordinate as the server writes it: some come as text, and what was not chosen is left out. */
export type Degrees = number | string | undefined

/** A stop on the way, as the server writes it. */
export type Waypoint = { latitude: Degrees; longitude: Degrees }

export const radians = (degrees: number) => (degrees * Math.PI) / 180

/** The earth's radius at the equator in metres, and the square of its eccentricity, which tells how flat it is. */
const EQUATOR = 6_378_137
const FLATNESS = 0.006_694_38

/** Whole metres from one place to another. Exact only for places in the same region. */
export function metresBetween(from: Coordinates, to: Coordinates): number {
  const middle = radians((from.latitude + to.latitude) / 2)
  const curve = 1 - FLATNESS * Math.sin(middle) ** 2
  const across = ((to.longitude - from.longitude + 540) % 360) - 180
  const north = ((EQUATOR * (1 - FLATNESS)) / curve ** 1.5) * radians(to.latitude - from.latitude)
  const east = (EQUATOR / Math.sqrt(curve)) * Math.cos(middle) * radians(across)
  return Math.round(Math.hypot(north, east))
}

/** In which direction a place lies, in degrees from the north. */
export function headingTo(from: Coordinates, to: Coordinates): number {
  const across = radians(to.longitude - from.longitude)
  const [start, end] = [radians(from.latitude), radians(to.latitude)]
  const east = Math.sin(across) * Math.cos(end)
  const north = Math.cos(start) * Math.sin(end) - Math.sin(start) * Math.cos(end) * Math.cos(across)
  return ((Math.atan2(east, north) * 180) / Math.PI + 360) % 360
}

/** Whether a place lies inside an area. Areas are small enough to be taken as flat. */
export function isInPolygon({ latitude, longitude }: Coordinates, polygon: readonly Coordinates[]): boolean {
  let inside = false
  let previous = polygon.at(-1)
  for (const vertex of polygon) {
    if (previous && vertex.longitude > longitude !== previous.longitude > longitude) {
      const slope = (previous.latitude - vertex.latitude) / (previous.longitude - vertex.longitude)
      const crossing = slope * (longitude - vertex.longitude) + vertex.latitude
      if (latitude < crossing) inside = !inside
    }
    previous = vertex
  }
  return inside
}

/** A place as "latitude,longitude": map services take it so, and the driver reads it where no address is known. */
export const inFigures = ({ latitude, longitude }: { latitude: Degrees; longitude: Degrees }): string =>
  `${latitude},${longitude}`

const isKnown = (degrees: Degrees) => degrees !== undefined && degrees !== null && degrees !== ''

/** The place at these coordinates; nothing if either is missing, because then nobody has chosen a place. */
export const placeOf = (latitude: Degrees, longitude: Degrees): Coordinates | undefined =>
  isKnown(latitude) && isKnown(longitude)
    ? { latitude: Number(latitude), longitude: Number(longitude) }
    : undefined

const isWithin = (most: number, degrees: number | undefined) => !!degrees && Math.abs(degrees) <= most

/**
 * Whether both coordinates are known and lie on the globe, because the map throws if not. A coordinate counts as
 * unknown if it is 0, absent or not a number.
 */
export const isKnownPlace = (place: Partial<Coordinates> | undefined): place is Coordinates =>
  !!place && isWithin(90, place.latitude) && isWithin(180, place.longitude)
