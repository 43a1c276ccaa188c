import { vi } from 'vitest'

// For tests: takes the place of `locationStream` where none runs. Whoever waits for the next position would wait in vain.

export const repeatPosition = vi.fn(async () => {})
