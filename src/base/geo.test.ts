import { expect, test } from 'vitest'
import { isInPolygon, metresBetween } from './geo'

test.each([
  ['a degree north from the equator', [0, 0], [1, 0], 110_574],
  ['a degree along the equator', [0, 0], [0, 1], 111_319],
  ['across a town', [52.52, 13.405], [52.5, 13.45], 3780],
  ['over the date line', [10, 179.999], [10, -179.999], 219],
  ['across a far northern region', [60, 10], [60.3, 11], 64_827],
  ['nowhere', [30, -40], [30, -40], 0],
])('%s', (_name, [latitude = 0, longitude = 0], [toLatitude = 0, toLongitude = 0], metres) => {
  const there = { latitude: toLatitude, longitude: toLongitude }
  const found = metresBetween({ latitude, longitude }, there)
  expect(Math.abs(found - metres)).toBeLessThanOrEqual(metres / 5000)
})

const at = (latitude: number, longitude: number) => ({ latitude, longitude })
const square = [at(0, 0), at(0, 10), at(10, 10), at(10, 0)]
// Open to the north: its notch reaches down to the middle.
const notched = [at(0, 0), at(10, 0), at(5, 5), at(10, 10), at(0, 10)]

test.each([
  ['in a square', square, at(5, 5), true],
  ['north of it', square, at(15, 5), false],
  ['south of it', square, at(-5, 5), false],
  ['east of it', square, at(5, 15), false],
  ['in a square whose first corner is repeated', [...square, at(0, 0)], at(5, 5), true],
  ['in a notch', notched, at(8, 5), false],
  ['beside a notch', notched, at(8, 1), true],
  ['at a single point', [at(5, 5)], at(5, 5), false],
  ['in no area', [], at(5, 5), false],
])('%s', (_name, polygon, position, inside) => {
  expect(isInPolygon(position, polygon)).toBe(inside)
})
