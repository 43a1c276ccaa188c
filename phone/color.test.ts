import { expect, test } from 'vitest'
import color from './color'

test.each([
  ['#1a56c4', 1, 'rgba(26, 86, 196, 0.5)'],
  ['transparent', 0, 'rgba(0, 0, 0, 0.5)'],
  ['rgba(255, 0, 10, 0.2)', 0.2, 'rgba(255, 0, 10, 0.5)'],
])('%s is known by its transparency, and can be given another', (text, share, half) => {
  expect(color(text).alpha()).toBeCloseTo(share)
  expect(color(text).alpha(0.5).rgb().string()).toBe(half)
})
