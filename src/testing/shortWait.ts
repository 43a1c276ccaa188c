import { onTestFinished, vi } from 'vitest'

/**
 * For tests: a driver who waits may go on at once, not only after the eight seconds that `Waiting` leaves him. Other long
 * times end at once as well.
 */
export function shortenWait(...others: number[]): void {
  const { setTimeout } = window
  vi.stubGlobal('setTimeout', (then: () => void, delay = 0, ...given: unknown[]) =>
    setTimeout(then, [8000, ...others].includes(delay) ? 0 : delay, ...given),
  )
  onTestFinished(() => {
    vi.unstubAllGlobals()
  })
}
