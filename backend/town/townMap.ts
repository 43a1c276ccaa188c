import { coastAt, corner, park, REACH, riverAt, streets } from './streets.ts'
import { type Point, placeAt } from './town.ts'
import { townPlaces } from './townPlaces.ts'

type Position = [longitude: number, latitude: number]

type Geometry =
  | { type: 'Point'; coordinates: Position }
  | { type: 'MultiLineString'; coordinates: Position[][] }
  | { type: 'Polygon'; coordinates: Position[][] }

type Feature = { type: 'Feature'; properties: Record<string, string>; geometry: Geometry }

function position(point: Point): Position {
  const { latitude, longitude } = placeAt(point)
  return [longitude, latitude]
}

const area = (feature: string, ...rings: Point[][]): Feature => ({
  type: 'Feature',
  properties: { feature },
  geometry: { type: 'Polygon', coordinates: rings.map(ring => [...ring, ...ring.slice(0, 1)].map(position)) },
})

/** In metres. The sea is drawn this far from the town, where nobody looks any more. */
const HORIZON = 300_000

const sea = area(
  'water',
  [
    [-HORIZON, -HORIZON],
    [HORIZON, -HORIZON],
    [HORIZON, HORIZON],
    [-HORIZON, HORIZON],
  ],
  Array.from({ length: 120 }, (_, index) => coastAt(index * 3)),
)

/** The river, which gets wider on its way from the north to the sea. */
function river(): Feature {
  const rows = Array.from({ length: 100 }, (_, index) => 9.5 - index * 0.3)
  const bank = (side: number) =>
    rows.map((row, index): Point => {
      const [east, north] = riverAt(row)
      return [east + side * (4 + Math.min(index, 80) * 0.5), north]
    })
  return area('water', [...bank(-1), ...bank(1).reverse()])
}

/** The outline of a block, moved inwards on all sides by a share of its width. */
function block(column: number, row: number, inset: number): Point[] {
  const [near, far] = [inset, 1 - inset]
  return [
    corner(column + near, row + near),
    corner(column + far, row + near),
    corner(column + far, row + far),
    corner(column + near, row + far),
  ]
}

const parkland = area('poi.park', [
  corner(park.west + 0.08, park.south + 0.08),
  corner(park.east - 0.08, park.south + 0.08),
  corner(park.east - 0.08, park.north - 0.08),
  corner(park.west + 0.08, park.north - 0.08),
])

const isBuiltOn = (column: number, row: number) =>
  column !== 2 && !(column >= park.west && column < park.east && row >= park.south && row < park.north)

const blocks = Array.from({ length: 2 * REACH }, (_, index) => index - REACH)

/** The houses of each block, built around a yard. */
const houses = blocks.flatMap(column =>
  blocks
    .filter(row => isBuiltOn(column, row))
    .map(row => area('building', block(column, row, 0.1), block(column, row, 0.24))),
)

const runway = area('landscape.runway', [
  [1210, 1180],
  [1240, 1135],
  [1960, 1555],
  [1930, 1600],
])

/** Everything that the map of the town shows. */
export const townMap = {
  type: 'FeatureCollection',
  features: [
    sea,
    parkland,
    runway,
    ...houses,
    river(),
    ...streets.map(
      ({ name, kind, runs }): Feature => ({
        type: 'Feature',
        properties: { feature: `road.${kind}`, name },
        geometry: { type: 'MultiLineString', coordinates: runs.map(run => run.map(position)) },
      }),
    ),
    ...townPlaces.map(
      ({ name, feature, latitude, longitude }): Feature => ({
        type: 'Feature',
        properties: { feature, name },
        geometry: { type: 'Point', coordinates: [longitude, latitude] },
      }),
    ),
  ],
}
