import { vi } from 'vitest'

/** Call this before `passTime`. Otherwise the page takes the jumps of the time for a changed clock. */
export function hidePage(isHidden = true): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

/** For tests with a fake clock: lets time pass as for a hidden page, which the browser wakes only once a minute. */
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
