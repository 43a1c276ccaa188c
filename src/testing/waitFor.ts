import { vi } from 'vitest'

/** For tests: waits until the check passes. Vitest's own second is too short for a module to load on a busy machine. */
export const waitFor = <Result>(check: () => Result | Promise<Result>) => vi.waitFor(check, 30_000)
