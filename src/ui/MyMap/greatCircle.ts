import type { Coordinates } from '#/base/geo'

type Vector = [x: number, y: number, z: number]

/** Radians. A piece of this length looks straight on the map. */
const LONGEST_PIECE = 0.002

const RADIAN = 180 / Math.PI

function toVector({ latitude, longitude }: Coordinates): Vector {
  const [up, across] = [latitude / RADIAN, longitude / RADIAN]
  return [Math.cos(up) * Math.cos(across), Math.cos(up) * Math.sin(across), Math.sin(up)]
}

const toPosition = ([x, y, z]: Vector): [longitude: number, latitude: number] => [
  Math.atan2(y, x) * RADIAN,
  Math.atan2(z, Math.hypot(x, y)) * RADIAN,
]

/** The points of a line that goes from place to place by the shortest way over the globe. */
export function greatCircle(places: readonly Coordinates[]): [longitude: number, latitude: number][] {
  const vectors = places.map(toVector)
  return vectors.flatMap((to, index) => {
    const from = vectors[index - 1] ?? to
    const pieces =
      Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1], to[2] - from[2]) / LONGEST_PIECE) || 1
    return Array.from({ length: pieces }, (_, piece) => {
      const share = (piece + 1) / pieces
      const at = (axis: 0 | 1 | 2) => from[axis] + share * (to[axis] - from[axis])
      return toPosition([at(0), at(1), at(2)])
    })
  })
}
