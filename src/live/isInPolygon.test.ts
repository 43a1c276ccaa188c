/*
 * Runs isInPolygon on table rows that cover convex, concave and degenerate areas.
 */
import { expect, test } from 'vitest'
import { isInPolygon } from './isInPolygon'

const at = (latitude: number, longitude: number) => ({ latitude, longitude })
const square = [at(0, 0), at(0, 10), at(10, 10), at(10, 0)]
// Open to the north: its notch reaches down to the middle.
const notched = [at(0, 0), at(10, 0), at(5, 5), at(10, 10), at(0, 10)]

// At (8, 5) the notch's edge lies at latitude 5, so no edge north of the place is crossed and it
// is outside; at (8, 1) the edge at latitude 9 is crossed once, which puts it inside.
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
