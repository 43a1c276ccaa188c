import { vi } from 'vitest'

// For tests: replaces `locationStream` if no positions come. Code that waits for the next position would never go on.

export const repeatPosition = vi.fn(async () => {})
