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

/**
 * Returns the earlier object as long as the new one is equal. So the map does not redraw a shape each time that the
 * screen is rendered.
 */
function useSame<Value>(value: Value): Value {
  const [kept, keep] = useState(value)
  if (isEqual(kept, value)) return kept
  keep(value)
  return value
}

const TOP = 'top'

/**
 * The lowest of the layers that lie on top of everything, even of the names. They show what the driver must always see,
 * such as his route.
 */
export const lowestOnTop = (map: MapLibre) => map.getLayersOrder().find(id => id.startsWith(TOP))

const lowestName = (map: MapLibre) => map.getLayersOrder().find(id => map.getLayer(id)?.type === 'symbol')

/** Draws a line or an area on the map: above the streets but beneath their names, or on top of everything. */
export function useDrawing(geometry: Geometry | undefined, layers: Layer[], { isOnTop = false } = {}): void {
  const { map } = useMap()
  const id = (isOnTop ? TOP : '') + useId()
  const shape = useSame(geometry)
  const looks = useSame(layers)

  // A layout effect, because it is cleaned up before the map itself is removed.
  useLayoutEffect(() => {
    map.addSource(id, { type: 'geojson', data: nothing })
    const ids = looks.map((layer, index) => {
      const layerId = `${id}${index}`
      const above = isOnTop ? undefined : (lowestName(map) ?? lowestOnTop(map))
      map.addLayer({ ...layer, id: layerId, source: id }, above)
      return layerId
    })
    return () => {
      // A map that has lost its drawing context has already lost these.
      if (!map.style) return
      for (const layerId of ids) map.removeLayer(layerId)
      map.removeSource(id)
    }
  }, [map, id, looks, isOnTop])

  // biome-ignore lint/correctness/useExhaustiveDependencies: with other looks the source is a new one
  useLayoutEffect(() => {
    map.getSource<GeoJSONSource>(id)?.setData(shape ?? nothing)
  }, [map, id, shape, looks])
}
