import { onTestFinished, vi } from 'vitest'

/** For tests: a driver who waits may go on at once, not only after the eight seconds that `Waiting` leaves him. */
export function shortenWait(): void {
  const { setTimeout } = window
  vi.stubGlobal('setTimeout', (then: () => void, delay = 0) => setTimeout(then, delay === 8000 ? 0 : delay))
  onTestFinished(() => {
    vi.unstubAllGlobals()
  })
}
