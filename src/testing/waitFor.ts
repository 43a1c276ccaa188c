import { vi } from 'vitest'

/**
 * For tests: waits until the check passes. Vitest itself only waits a second, in which a busy machine may not even load
 * a module.
 */
export const waitFor = <Result>(check: () => Result | Promise<Result>) => vi.waitFor(check, 30_000)

/** Waits until the browser has drawn so often. After two frames the screen shows whatever has changed before. */
export async function frames(count = 2): Promise<void> {
  for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
}
