/*
 * Draws a polygon for each area of the active layers. Queues and zones are read from the store and
 * appear as soon as they are there, while the surge areas come from the parent. The order of
 * `layers` is also the order of drawing.
 */
import { useSelector } from 'react-redux'
import type { Coordinates } from '#/base/geo'
import type { MapLayerOption } from '#/config/edition/defaultEdition'
import type { State } from '#/core/store/store'
import { MapPolygon } from '#/ui/MyMap/MapPolygon'
import { layerColors } from './mapLayers'

type Props = { layers: readonly MapLayerOption[]; surgeAreas: Coordinates[][] }

/** The areas of the layers that are switched on. */
export function MapAreas({ layers, surgeAreas }: Props) {
  const queues = useSelector(({ session }: State) => session.queueList)
  const zones = useSelector(({ session }: State) => session.zone_models?.zone)
  // The keys are the layer types, and the `Record` makes the compiler demand an entry for each.
  // Areas without corners stay in the list as undefined and become polygons with no coordinates.
  const areas: Record<MapLayerOption['type'], (Coordinates[] | undefined)[]> = {
    1: queues?.map(({ geofence }) => geofence) ?? [],
    2: zones?.map(({ geofence_area }) => geofence_area) ?? [],
    3: surgeAreas,
  }
  return layers
    .filter(({ active }) => active)
    .flatMap(({ type }) =>
      areas[type].map((corners, index) => (
        <MapPolygon
          // biome-ignore lint/suspicious/noArrayIndexKey: an area is nothing but its place in the list
          key={`${type} ${index}`}
          coordinates={corners ?? []}
          strokeColor={layerColors[type].stroke}
          fillColor={layerColors[type].fill}
        />
      )),
    )
}
