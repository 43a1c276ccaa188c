/*
 * Tests the router on the town's real streets. Each road is driven between two places, and its
 * path, length and speed are compared with what the street grid allows. Places may lie off the
 * streets, so the expected ends are first moved to the nearest spot, as the router does.
 */
import { expect, test } from 'vitest'
import { drive, nearestSpot, routeBetween } from './directions.ts'
import { corner } from './streets.ts'
import { type Place, placeAt, pointAt, town } from './town.ts'

const metresBetween = (a: Place, b: Place) => {
  const [from, to] = [pointAt(a), pointAt(b)]
  return Math.hypot(to[0] - from[0], to[1] - from[1])
}

const at = (column: number, row: number) => placeAt(corner(column, row))

const roads: [string, Place, Place][] = [
  ['across the river', at(2, 2), at(3, 2)],
  ['around the park', at(-3, 3), at(-2, 1)],
  ['out of town', at(-5.4, -3.3), { latitude: 30.019, longitude: -40.01 }],
  ['from one end of a street to its middle', at(0, 0), at(0.4, 0)],
]

test.each(roads)('a road %s follows the streets without a long detour', (_, from, to) => {
  const { path, distance, duration } = drive(from, to)
  expect(metresBetween(path[0] ?? town, nearestPlace(from))).toBeLessThan(1)
  expect(metresBetween(path.at(-1) ?? town, nearestPlace(to))).toBeLessThan(1)
  for (const [index, place] of path.slice(1).entries()) {
    const before = path[index] ?? place
    const middle = {
      latitude: (before.latitude + place.latitude) / 2,
      longitude: (before.longitude + place.longitude) / 2,
    }
    // A path that cut across a block would have its middle away from any street, even with both
    // ends on one.
    expect(nearestSpot(middle).metresAway).toBeLessThan(1)
  }
  const straight = metresBetween(nearestPlace(from), nearestPlace(to))
  expect(distance).toBeGreaterThan(straight - 2)
  // The constant leaves room for short trips: across the river, about 180 metres apart, the road
  // runs two blocks to a bridge and two back, roughly 730 metres.
  expect(distance).toBeLessThan(2 * straight + 700)
  // The factor turns metres a second into kilometres an hour; street speeds of 8 to 19 give 28.8
  // to 68.4.
  expect((distance / duration) * 3.6).toBeGreaterThan(25)
  expect((distance / duration) * 3.6).toBeLessThan(75)
})

const nearestPlace = (place: Place) => placeAt(nearestSpot(place).point)

test('a road leads through the places between, in their order', () => {
  const [first, second] = [at(4, -3), at(-4, 5)]
  const path = routeBetween(at(0, 0), at(1, 0), [first, second])
  const isAt = (stop: Place) => (place: Place) => metresBetween(place, stop) < 1
  // A stop that the path misses gives -1, which fails the checks below.
  const stops = [first, second].map(stop => path.findIndex(isAt(stop)))
  expect(stops[0]).toBeGreaterThan(0)
  expect(stops[1]).toBeGreaterThan(stops[0] ?? 0)
})

test('the way to the place where the car already is has no length', () => {
  // The town's middle is the crossing at corner (0, 0), so moving it to a street changes nothing.
  expect(drive(town, town)).toMatchObject({ path: [town], distance: 0, duration: 0 })
})
