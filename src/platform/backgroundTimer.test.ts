import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startBeat } from './backgroundTimer'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test('a page whose own timers are held back ticks all the same, and a tick may end it', async () => {
  vi.useRealTimers()
  vi.spyOn(window, 'setInterval').mockReturnValue(0 as unknown as ReturnType<typeof setInterval>)
  let left = 3
  await new Promise<void>(resolve => {
    const stop = startBeat(10, () => {
      left--
      if (left > 0) return
      stop()
      resolve()
    })
  })
  expect(left).toBe(0)
  vi.restoreAllMocks()
})

test('what the phone slept through is made up for, up to the tick that ends it', () => {
  let left = 5
  const tick = vi.fn(() => {
    left--
    if (left === 0) stop()
  })
  const stop = startBeat(1000, tick)
  const start = performance.now()
  vi.spyOn(performance, 'now').mockReturnValue(start + 60_000)
  vi.advanceTimersByTime(1000)
  expect(tick).toHaveBeenCalledTimes(5)
  vi.restoreAllMocks()
})
