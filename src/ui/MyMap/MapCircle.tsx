/*
 * Turns a centre and a radius into 72 corners, one every 5 degrees, and leaves the drawing to
 * `MapPolygon`.
 */
import type { ComponentProps } from 'react'
import { type Coordinates, radians } from '#/base/geo'
import { MapPolygon } from './MapPolygon'

type Props = Omit<ComponentProps<typeof MapPolygon>, 'coordinates'> & {
  center: Coordinates
  /** Metres. */
  radius: number
}

const CORNERS = 72
const METRES_OF_A_DEGREE = 111_195

/** A circle on the map. It is drawn as a polygon. */
export function MapCircle({ center: { latitude, longitude }, radius, ...look }: Props) {
  const degrees = radius / METRES_OF_A_DEGREE
  // Degrees of longitude get shorter away from the equator, hence the division by the cosine: at
  // latitude 60 it doubles the east-west part.
  const coordinates = Array.from({ length: CORNERS }, (_, corner) => {
    const angle = (2 * Math.PI * corner) / CORNERS
    return {
      latitude: latitude + degrees * Math.cos(angle),
      longitude: longitude + (degrees * Math.sin(angle)) / Math.cos(radians(latitude)),
    }
  })
  return <MapPolygon coordinates={coordinates} {...look} />
}
