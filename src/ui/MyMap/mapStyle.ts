import type { LayerSpecification, StyleSpecification } from 'maplibre-gl'

/**
 * Sets the colour of something on the map, or hides it. The rule also applies to all that belongs to it: one for "road"
 * applies to "road.highway" too.
 */
export type StyleRule = {
  featureType: string
  /** The part of it, such as its labels. If absent, the rule applies to all parts. */
  elementType?: string
  stylers: { color?: string; visibility?: 'on' | 'off'; weight?: number }[]
}

/** Calm colours for land and roads, so that the driver's route and the marked areas stand out. */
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

/**
 * Applies the rules to one layer of the map. Its name, such as "road.highway:geometry.fill", tells which rules are for
 * it.
 */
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
