import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { backgroundTimer } from './backgroundTimer'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  backgroundTimer.stop()
  vi.useRealTimers()
})

test('one timer runs: a late release of the one before leaves it alone', () => {
  const first = vi.fn()
  const second = vi.fn()
  const releaseFirst = backgroundTimer.start(1000, first)
  vi.advanceTimersByTime(3000)
  const releaseSecond = backgroundTimer.start(500, second)
  releaseFirst()
  vi.advanceTimersByTime(1000)
  expect(first).toHaveBeenCalledTimes(3)
  expect(second).toHaveBeenCalledTimes(2)

  releaseSecond()
  vi.advanceTimersByTime(1000)
  expect(second).toHaveBeenCalledTimes(2)
})

test('a page whose own timers are held back ticks all the same, and a tick may end it', async () => {
  vi.useRealTimers()
  vi.spyOn(window, 'setInterval').mockReturnValue(0 as unknown as ReturnType<typeof setInterval>)
  let left = 3
  await new Promise<void>(resolve =>
    backgroundTimer.start(10, () => {
      left--
      if (left > 0) return
      backgroundTimer.stop()
      resolve()
    }),
  )
  expect(left).toBe(0)
  vi.restoreAllMocks()
})

test('what the phone slept through is made up for, up to the tick that ends it', () => {
  let left = 5
  const tick = vi.fn(() => {
    left--
    if (left === 0) backgroundTimer.stop()
  })
  backgroundTimer.start(1000, tick)
  const start = performance.now()
  vi.spyOn(performance, 'now').mockReturnValue(start + 60_000)
  vi.advanceTimersByTime(1000)
  expect(tick).toHaveBeenCalledTimes(5)
  vi.restoreAllMocks()
})
