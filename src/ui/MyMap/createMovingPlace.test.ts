/*
 * Fake timers drive a glide to its middle and to its end, so that place and heading can be checked
 * at known times.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createMovingPlace } from './createMovingPlace'

afterEach(() => {
  vi.useRealTimers()
})

test('a car gets to its new place within a second, and turns the shorter way round', () => {
  vi.useFakeTimers()
  const car = createMovingPlace({ latitude: 30, longitude: -40 })
  const drawn = vi.fn()
  car.follow(drawn)
  for (const [place, heading] of [
    [{ latitude: 30.001, longitude: -40.0001 }, -5],
    [{ latitude: 30.002, longitude: -40 }, 5],
    [{ latitude: 30.002, longitude: -39.999 }, 90],
  ] as const) {
    const [, before = 0] = drawn.mock.lastCall ?? []
    car.glideTo(place)
    vi.advanceTimersByTime(500)
    // From 0 to 355 degrees the turn is -5, not 355, so half-way the heading is -2.5.
    expect(drawn.mock.lastCall?.[1]).toBeCloseTo((before + heading) / 2, 0)
    vi.advanceTimersByTime(500)
    expect(drawn.mock.lastCall).toEqual([place, expect.closeTo(heading, 0)])
  }
})
