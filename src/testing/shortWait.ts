import { onTestFinished, vi } from 'vitest'

/**
 * For tests: while a driver waits for a reply, the button to go on without it shows at once, not only after eight
 * seconds. Other times can be shortened as well.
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
