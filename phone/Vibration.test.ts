import { Vibration } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllGlobals()
})

test.each([
  ['that the driver has not touched yet does not vibrate', false, []],
  ['that the driver has touched vibrates, and stops', true, [[1000], [0]]],
])('a page %s', (_, hasBeenActive, calls) => {
  const vibrate = vi.fn()
  const phone = { vibrate: { value: vibrate }, userActivation: { value: { hasBeenActive } } }
  vi.stubGlobal('navigator', Object.create(navigator, phone))
  Vibration.vibrate(1000)
  Vibration.cancel()
  expect(vibrate.mock.calls).toEqual(calls)
})
