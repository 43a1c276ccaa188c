import type { LineLayerSpecification } from 'maplibre-gl'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { greatCircle } from './greatCircle'
import { useDrawing } from './useDrawing'

type Props = { coordinates: readonly Partial<Coordinates>[]; strokeWidth?: number; strokeColor?: string }

/** A line on the map, such as the driver's route. */
export function MapPolyline({ coordinates, strokeWidth = 3, strokeColor = Colors.BlackColor700 }: Props) {
  const places = coordinates.filter(isKnownPlace)
  const line = (paint: LineLayerSpecification['paint']) =>
    ({ type: 'line', layout: { 'line-cap': 'round', 'line-join': 'round' }, paint }) as const
  useDrawing(
    places.length > 1 ? { type: 'LineString', coordinates: greatCircle(places) } : undefined,
    [
      // A wide pale line beneath the thin one, which alone would be hard to see among the streets, above all in the sun.
      line({ 'line-color': Colors.PrimaryColor700, 'line-width': strokeWidth * 4, 'line-opacity': 0.4 }),
      line({ 'line-color': strokeColor, 'line-width': strokeWidth }),
    ],
    { isOnTop: true },
  )
  return null
}
