import type { LayerSpecification, StyleSpecification } from 'maplibre-gl'

/** Colours or hides what the map shows of a feature, and of what belongs to it. */
export type StyleRule = {
  featureType: string
  /** All of them when absent. */
  elementType?: string
  stylers: { color?: string; visibility?: 'on' | 'off'; weight?: number }[]
}

/** Quiet land and roads, so that the driver sees his route and his areas. */
export const defaultMapStyle: StyleRule[] = [
  { featureType: 'landscape', stylers: [{ color: '#e1e1e1' }, { weight: 1 }] },
  { featureType: 'poi.business', stylers: [{ visibility: 'off' }] },
  { featureType: 'poi.park', elementType: 'labels.text', stylers: [{ visibility: 'off' }] },
  { featureType: 'road.highway', stylers: [{ color: '#dbdbdb' }, { visibility: 'on' }] },
  { featureType: 'road.highway', elementType: 'geometry.fill', stylers: [{ color: '#b9b9b9' }] },
  ...['geometry.stroke', 'labels.icon', 'labels.text', 'labels.text.fill', 'labels.text.stroke'].map(
    (elementType): StyleRule => ({
      featureType: 'road.highway',
      elementType,
      stylers: [{ visibility: 'off' }],
    }),
  ),
]

const colourOf: Partial<Record<LayerSpecification['type'], string>> = {
  background: 'background-color',
  fill: 'fill-color',
  line: 'line-color',
  symbol: 'text-color',
}

const belongsTo = (name: string, group = 'all') =>
  group === 'all' || name === group || name.startsWith(`${group}.`)

/** A layer says by its name, such as "road.highway:geometry.fill", which rules are meant for it. */
function dressLayer(layer: LayerSpecification, rules: readonly StyleRule[]): LayerSpecification {
  const [feature = '', element = ''] = layer.id.split(':')
  const stylers = rules
    .filter(rule => belongsTo(feature, rule.featureType) && belongsTo(element, rule.elementType))
    .flatMap(rule => rule.stylers)
  const { color, visibility } = Object.assign({}, ...stylers) as StyleRule['stylers'][number]
  const property = colourOf[layer.type]
  return {
    ...layer,
    layout: { ...layer.layout, ...(visibility && { visibility: visibility === 'on' ? 'visible' : 'none' }) },
    paint: { ...layer.paint, ...(color && property && { [property]: color }) },
  } as LayerSpecification
}

export const dressStyle = (style: StyleSpecification, rules: readonly StyleRule[]): StyleSpecification => ({
  ...style,
  layers: style.layers.map(layer => dressLayer(layer, rules)),
})
