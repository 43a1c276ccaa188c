import isEqual from 'fast-deep-equal'
import type {
  FillLayerSpecification,
  GeoJSONSource,
  LineLayerSpecification,
  Map as MapLibre,
} from 'maplibre-gl'
import { useId, useLayoutEffect, useState } from 'react'
import { useMap } from './mapContext'

type Position = [longitude: number, latitude: number]

type Geometry =
  { type: 'LineString'; coordinates: Position[] } | { type: 'Polygon'; coordinates: Position[][] }

type Layer =
  Pick<LineLayerSpecification, 'type' | 'layout' | 'paint'> | Pick<FillLayerSpecification, 'type' | 'paint'>

const nothing = { type: 'FeatureCollection', features: [] } as const

/** The same object while nothing in it differs, so that a screen drawn anew does not make the map work. */
function useSame<Value>(value: Value): Value {
  const [kept, keep] = useState(value)
  if (isEqual(kept, value)) return kept
  keep(value)
  return value
}

const TOP = 'top'

/** Above everything else lies what the driver must not lose from sight: the names make way for it. */
export const lowestOnTop = (map: MapLibre) => map.getLayersOrder().find(id => id.startsWith(TOP))

const lowestName = (map: MapLibre) => map.getLayersOrder().find(id => map.getLayer(id)?.type === 'symbol')

/** Draws a line or an area between the streets and their names, or on top. */
export function useDrawing(geometry: Geometry | undefined, layers: Layer[], { isOnTop = false } = {}): void {
  const { map } = useMap()
  const id = (isOnTop ? TOP : '') + useId()
  const shape = useSame(geometry)
  const looks = useSame(layers)

  // Layout effects end before the map itself goes.
  useLayoutEffect(() => {
    map.addSource(id, { type: 'geojson', data: nothing })
    const ids = looks.map((layer, index) => {
      const layerId = `${id}${index}`
      const above = isOnTop ? undefined : (lowestName(map) ?? lowestOnTop(map))
      map.addLayer({ ...layer, id: layerId, source: id }, above)
      return layerId
    })
    return () => {
      for (const layerId of ids) map.removeLayer(layerId)
      map.removeSource(id)
    }
  }, [map, id, looks, isOnTop])

  // biome-ignore lint/correctness/useExhaustiveDependencies: with other looks the source is a new one
  useLayoutEffect(() => {
    map.getSource<GeoJSONSource>(id)?.setData(shape ?? nothing)
  }, [map, id, shape, looks])
}
