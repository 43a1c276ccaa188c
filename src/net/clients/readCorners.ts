import type { Coordinates } from '#/base/geo'

/** The corners of an area that the server writes as "latitude,longitude|latitude,longitude". */
export function readCorners(geofence: string): Coordinates[] {
  const corners = geofence.split('|').map(corner => corner.split(','))
  return corners.flatMap(([latitude, longitude]) =>
    latitude && longitude
      ? { latitude: Number.parseFloat(latitude), longitude: Number.parseFloat(longitude) }
      : [],
  )
}
