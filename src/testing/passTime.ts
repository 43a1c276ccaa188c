import { vi } from 'vitest'

/** For tests with a fake clock: time passes as for a hidden page, which is woken only now and then. */
export function passTime(until: number): void {
  const left = until - Date.now()
  if (left <= 60_000) {
    vi.advanceTimersByTime(left)
    return
  }
  vi.setSystemTime(Date.now() + 59_000)
  vi.advanceTimersByTime(1000)
  passTime(until)
}
