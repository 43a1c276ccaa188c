import { defineConfig } from 'vitest/config'
import journeys from '../vitest.config.ts'

// A day leaves the machine nearly idle, so several go side by side.
export default defineConfig({
  ...journeys,
  test: { ...journeys.test, include: ['journeys/day/*.test.ts'], exclude: [], maxConcurrency: 7 },
})
