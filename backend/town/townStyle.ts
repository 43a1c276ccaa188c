import type { StreetKind } from './streets.ts'

type Layer = Record<string, unknown> & { id: string }

/** The width in pixels for a width in metres. It doubles with each zoom level, and is never less than a hairline. */
const metres = (width: number, least = 0.5) => [
  'interpolate',
  ['exponential', 2],
  ['zoom'],
  10,
  least,
  13,
  Math.max(least, width / 8.3),
  20,
  width * 15.5,
]

const only = (feature: string) => ['==', ['get', 'feature'], feature]

const drawn = (type: string, feature: string, element: string, rest: object): Layer => ({
  // The application's own map rules find a layer by this name.
  id: `${feature}:${element}`,
  source: 'town',
  filter: only(feature),
  type,
  ...rest,
})

const area = (feature: string, colour: string) =>
  drawn('fill', feature, 'geometry.fill', { paint: { 'fill-color': colour } })

const roads: Record<StreetKind, { width: number; fill: string; stroke: string }> = {
  local: { width: 9, fill: '#ffffff', stroke: '#d9dce1' },
  arterial: { width: 14, fill: '#ffffff', stroke: '#cfd3da' },
  highway: { width: 17, fill: '#fbdf9d', stroke: '#e6bd62' },
}
const kinds = Object.keys(roads) as StreetKind[]

const roadLine = (kind: StreetKind, element: 'geometry.stroke' | 'geometry.fill') =>
  drawn('line', `road.${kind}`, element, {
    layout: { 'line-cap': 'round', 'line-join': 'round' },
    paint: {
      'line-color': element === 'geometry.fill' ? roads[kind].fill : roads[kind].stroke,
      'line-width': metres(roads[kind].width + (element === 'geometry.fill' ? 0 : 3)),
    },
  })

const text = { 'text-field': ['get', 'name'], 'text-font': ['sans-serif'] }
const legible = { 'text-color': '#4d5662', 'text-halo-color': '#ffffff', 'text-halo-width': 1.5 }

const roadName = (kind: StreetKind) =>
  drawn('symbol', `road.${kind}`, 'labels.text', {
    minzoom: kind === 'local' ? 14.5 : 13,
    layout: { ...text, 'symbol-placement': 'line', 'text-size': 12 },
    paint: legible,
  })

const placeName = (feature: string, colour: string) =>
  drawn('symbol', feature, 'labels.text', {
    minzoom: 13,
    layout: { ...text, 'text-size': 12, 'text-max-width': 7 },
    paint: { ...legible, 'text-color': colour },
  })

/** How the map of the town looks by day. */
export const townStyle = {
  version: 8,
  sources: { town: { type: 'geojson', data: '/api/map/town.json' } },
  layers: [
    // Land as a background, so that the town does not seem to be under water before its map has loaded.
    { id: 'landscape:geometry', type: 'background', paint: { 'background-color': '#f2f1ed' } },
    area('poi.park', '#c8e6c0'),
    area('landscape.runway', '#d3d6dc'),
    area('building', 'rgba(52, 60, 76, 0.05)'),
    area('water', '#a9d3ec'),
    ...kinds.map(kind => roadLine(kind, 'geometry.stroke')),
    ...kinds.map(kind => roadLine(kind, 'geometry.fill')),
    ...kinds.map(roadName),
    placeName('poi.business', '#8a5a14'),
    placeName('poi.attraction', '#2f6b3a'),
    placeName('poi.medical', '#b3363b'),
    placeName('transit.station', '#2b5fae'),
  ],
}
