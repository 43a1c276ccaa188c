/*
 * Checks how `encode` writes a road as text, and which part of a road `locationIndexOnEdgeOrPath`
 * finds beside a place. Places are written as pairs, latitude first, and `at` turns them into
 * coordinates. An index of -1 means that no part is near enough.
 */
import { expect, test } from 'vitest'
import { PolylineUtils } from './PolylineUtils'

type Place = [latitude: number, longitude: number]

const at = ([latitude, longitude]: Place) => ({ latitude, longitude })
const { encode, locationIndexOnEdgeOrPath } = PolylineUtils

// In the last row, 0.000006 and 0.000016 degrees round to 1 and 2 units, so both steps are 1. A
// step of 1 is written as 'A', and no step as '?'.
test.each<[text: string, path: Place[]]>([
  ['', []],
  ['_p~iF~ps|U', [[38.5, -120.2]]],
  [
    '_p~iF~ps|U_ulLnnqC_mqNvxq`@',
    [
      [38.5, -120.2],
      [40.7, -120.95],
      [43.252, -126.453],
    ],
  ],
  // The differences are between rounded values, so that errors do not add up.
  [
    'A?A?',
    [
      [0.000_006, 0],
      [0.000_016, 0],
    ],
  ],
])('"%s" is the text of a road', (text, path) => {
  expect(encode(path.map(at))).toBe(text)
})

/** The corners of a square of about 11 kilometres, clockwise from the south-west. */
const square: Place[] = [
  [0, 0],
  [0.1, 0],
  [0.1, 0.1],
  [0, 0.1],
]
/**
 * The two points are 0.2 degrees apart across the date line, not 359.8 degrees the other way
 * round.
 */
const overDateLine: Place[] = [
  [10, 179.9],
  [10, -179.9],
]

/** A thousandth of a degree is 111 metres. */
test.each<[name: string, place: Place, path: Place[], closed: boolean, index: number]>([
  ['on an empty road', [0, 0], [], false, -1],
  ['near the one point', [0.001, 0], [[0, 0]], false, 0],
  ['away from the one point', [0.002, 0], [[0, 0]], false, -1],
  ['beside the first part', [0.05, 0.001], square, false, 0],
  ['beside the last part', [0.05, 0.101], square, false, 2],
  ['too far beside it', [0.05, 0.102], square, false, -1],
  ['beyond its end', [-0.002, 0.1], square, false, -1],
  ['where only a closed road passes', [0, 0.05], square, false, -1],
  ['on the part that closes the road', [0, 0.05], square, true, 0],
  ['beyond the date line', [10, -179.95], overDateLine, false, 0],
])('a place %s', (_name, place, path, closed, index) => {
  // Parts this short hardly differ between the two kinds of line, so each row must hold for both.
  // The tolerance is 200 metres: 0.001 degrees off (111 metres) is found, 0.002 (222 metres) is
  // not.
  for (const geodesic of [true, false])
    expect(locationIndexOnEdgeOrPath(at(place), path.map(at), closed, geodesic, 200)).toBe(index)
})

test('between far places, the shortest way and the way of constant bearing differ', () => {
  // Both ends lie on latitude 50. The line of constant bearing stays there, while the shortest one
  // reaches about 53.995 halfway, at longitude 30.
  const path = [at([50, 0]), at([50, 60])]
  const find = (place: Place, geodesic: boolean) =>
    locationIndexOnEdgeOrPath(at(place), path, false, geodesic, 200)
  expect(find([50, 30], false)).toBe(0)
  expect(find([50, 30], true)).toBe(-1)
  // The shortest way bends towards the pole.
  expect(find([53.995, 30], true)).toBe(0)
})
