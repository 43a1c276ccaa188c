import { expect, test } from 'vitest'
import { metresBetween } from './metresBetween'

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
