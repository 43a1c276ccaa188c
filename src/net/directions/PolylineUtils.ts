import type { Coordinates } from '#/base/geo'
import { locationIndexOnEdgeOrPath } from './locationIndexOnEdgeOrPath'

/**
 * Writes a whole number in groups of five bits, the lowest first, each as a letter. The lowest bit of all is the sign.
 */
function toLetters(value: number): string {
  let rest = value < 0 ? ~(value << 1) : value << 1
  let letters = ''
  for (; rest >= 0x20; rest >>= 5) letters += String.fromCharCode((0x20 | (rest & 0x1f)) + 63)
  return letters + String.fromCharCode(rest + 63)
}

const round = (degrees = 0) => Math.round(degrees * 100_000)

/** Writes a road as a short text, in the form in which map services exchange lines. */
export const encode = (points: readonly Coordinates[] = []): string =>
  points
    .map(({ latitude, longitude }, index) => {
      const before = points[index - 1]
      return (
        toLetters(round(latitude) - round(before?.latitude)) +
        toLetters(round(longitude) - round(before?.longitude))
      )
    })
    .join('')

/** Other code may know this object by its name, so keep it. Build nothing on it. */
export const PolylineUtils = { encode, locationIndexOnEdgeOrPath }
