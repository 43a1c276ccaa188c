import { type Coordinates, isKnownPlace } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { greatCircle } from './greatCircle'
import { useDrawing } from './useDrawing'

type Props = { coordinates: readonly Partial<Coordinates>[]; strokeWidth?: number; strokeColor?: string }

/** A road on the map. */
export function MapPolyline({ coordinates, strokeWidth = 3, strokeColor = Colors.BlackColor700 }: Props) {
  const places = coordinates.filter(isKnownPlace)
  useDrawing(places.length > 1 ? { type: 'LineString', coordinates: greatCircle(places) } : undefined, [
    {
      type: 'line',
      layout: { 'line-cap': 'round', 'line-join': 'round' },
      paint: { 'line-color': strokeColor, 'line-width': strokeWidth },
    },
  ])
  return null
}
