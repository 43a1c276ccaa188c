import { type Coordinates, isKnownPlace } from '#/base/geo'
import { useDrawing } from './useDrawing'

type Props = {
  /** The corners; the last is joined to the first. Incomplete ones are left out. */
  coordinates: readonly Partial<Coordinates>[]
  strokeWidth?: number
  strokeColor: string
  fillColor: string
}

/** An area on the map. */
export function MapPolygon({ coordinates, strokeWidth = 2, strokeColor, fillColor }: Props) {
  const corners = coordinates
    .filter(isKnownPlace)
    .map(({ latitude, longitude }): [number, number] => [longitude, latitude])
  const ring = [...corners, ...corners.slice(0, 1)]
  useDrawing(corners.length > 2 ? { type: 'Polygon', coordinates: [ring] } : undefined, [
    { type: 'fill', paint: { 'fill-color': fillColor, 'fill-antialias': false } },
    {
      type: 'line',
      layout: { 'line-cap': 'round', 'line-join': 'round' },
      paint: { 'line-color': strokeColor, 'line-width': strokeWidth },
    },
  ])
  return null
}
