import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startBackgroundTimer } from './backgroundTimer'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

test('it ticks even if the timers of the page do not run, and `tick` itself may stop it', async () => {
  vi.useRealTimers()
  vi.spyOn(window, 'setInterval').mockReturnValue(0 as unknown as ReturnType<typeof setInterval>)
  let left = 3
  await new Promise<void>(resolve => {
    const stop = startBackgroundTimer(10, () => {
      left--
      if (left > 0) return
      stop()
      resolve()
    })
  })
  expect(left).toBe(0)
  vi.restoreAllMocks()
})

test('ticks missed while the page was held up are made up for, until one of them stops it', () => {
  let left = 5
  const tick = vi.fn(() => {
    left--
    if (left === 0) stop()
  })
  const stop = startBackgroundTimer(1000, tick)
  const start = performance.now()
  vi.spyOn(performance, 'now').mockReturnValue(start + 60_000)
  vi.advanceTimersByTime(1000)
  expect(tick).toHaveBeenCalledTimes(5)
  vi.restoreAllMocks()
})
