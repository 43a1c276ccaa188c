import type { Coordinates } from '#/app/store/SessionRecord'

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** In which direction a place lies, in degrees from the north. */
export function headingTo(from: Coordinates, to: Coordinates): number {
  const across = radians(to.longitude - from.longitude)
  const [start, end] = [radians(from.latitude), radians(to.latitude)]
  const east = Math.sin(across) * Math.cos(end)
  const north = Math.cos(start) * Math.sin(end) - Math.sin(start) * Math.cos(end) * Math.cos(across)
  return ((Math.atan2(east, north) * 180) / Math.PI + 360) % 360
}
