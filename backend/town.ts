type Place = { latitude: number; longitude: number }

/** A made-up town on an island that no map shows. */
export const town: Place = { latitude: 30, longitude: -40 }

const METRES_A_DEGREE = 111_320

/** The corner points of a square around a place, as the server writes areas: "lat,lng|lat,lng". */
export function squareAround({ latitude, longitude }: Place, metres: number): string {
  const up = metres / METRES_A_DEGREE
  const across = up / Math.cos((latitude * Math.PI) / 180)
  const corners = [
    [latitude - up, longitude - across],
    [latitude - up, longitude + across],
    [latitude + up, longitude + across],
    [latitude + up, longitude - across],
  ]
  return corners.map(corner => corner.map(degrees => degrees.toFixed(6)).join(',')).join('|')
}
