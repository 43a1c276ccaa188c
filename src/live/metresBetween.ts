import type { Coordinates } from '#/app/store/SessionRecord'

/** The earth's half axis in metres, and how far it is from a sphere. */
const EQUATOR = 6_378_137
const FLATNESS = 0.006_694_38

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Whole metres from one place to another; exact where both lie in one region. */
export function metresBetween(from: Coordinates, to: Coordinates): number {
  const middle = radians((from.latitude + to.latitude) / 2)
  const curve = 1 - FLATNESS * Math.sin(middle) ** 2
  const across = ((to.longitude - from.longitude + 540) % 360) - 180
  const north = ((EQUATOR * (1 - FLATNESS)) / curve ** 1.5) * radians(to.latitude - from.latitude)
  const east = (EQUATOR / Math.sqrt(curve)) * Math.cos(middle) * radians(across)
  return Math.round(Math.hypot(north, east))
}
