import { vi } from 'vitest'

/** Before `passTime`: without this the page takes each of its pauses for a clock that was set. */
export function hidePage(isHidden = true): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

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
