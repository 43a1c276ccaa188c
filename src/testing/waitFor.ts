import { vi } from 'vitest'

/**
 * For tests: waits until the check passes. Vitest itself only waits a second, in which a busy machine may not even load
 * a module.
 */
export const waitFor = <Result>(check: () => Result | Promise<Result>) => vi.waitFor(check, 30_000)
