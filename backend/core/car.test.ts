import { expect, test } from 'vitest'
import { placeAt, pointAt } from '../town/town'
import { positionOf } from './car'

/** Drives a hundred metres east, then a hundred north, at ten metres a second. */
const car = {
  path: (
    [
      [0, 0],
      [100, 0],
      [100, 100],
    ] as const
  ).map(placeAt),
  speed: 10,
  left: 1000,
}

test.each([
  [0, [0, 0], 10],
  [5, [50, 0], 10],
  [13, [100, 30], 10],
  [20, [100, 100], 0],
  [3600, [100, 100], 0],
])('after %i seconds the car is at %j and drives at %i', (seconds, point, speed) => {
  const position = positionOf(car, 1000 + seconds * 1000)
  expect(pointAt(position).map(Math.round)).toEqual(point)
  expect(position.speed).toBe(speed)
})
