import type { Coordinates } from '#/app/store/SessionRecord'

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
