export type Place = { latitude: number; longitude: number }

/** Metres to the east and to the north of the town's middle. */
export type Point = readonly [east: number, north: number]

/** The middle of a made-up town on an island that no map shows. */
export const town: Place = { latitude: 30, longitude: -40 }

const METRES_A_DEGREE = 111_320
const METRES_A_DEGREE_ACROSS = METRES_A_DEGREE * Math.cos((town.latitude * Math.PI) / 180)

/** Rounds to a millionth of a degree, which is about ten centimetres. */
const rounded = (degrees: number) => Number(degrees.toFixed(6))

export const placeAt = ([east, north]: Point): Place => ({
  latitude: rounded(town.latitude + north / METRES_A_DEGREE),
  longitude: rounded(town.longitude + east / METRES_A_DEGREE_ACROSS),
})

export const pointAt = ({ latitude, longitude }: Place): Point => [
  (longitude - town.longitude) * METRES_A_DEGREE_ACROSS,
  (latitude - town.latitude) * METRES_A_DEGREE,
]

/** Across the sea, far from where the company works. */
export const abroad = placeAt([0, 40_000])

/** An area by its corners, as the server writes most areas: "lat,lng|lat,lng". */
export const asText = (area: Place[]): string =>
  area.map(({ latitude, longitude }) => `${latitude},${longitude}`).join('|')

/** A square around a place, that many metres to each side. */
export function squareAround(place: Place, metres: number): string {
  const [east, north] = pointAt(place)
  const corners: Point[] = [
    [east - metres, north - metres],
    [east + metres, north - metres],
    [east + metres, north + metres],
    [east - metres, north + metres],
  ]
  return asText(corners.map(placeAt))
}
