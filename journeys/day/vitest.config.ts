import { defineConfig } from 'vitest/config'
import journeys from '../vitest.config.ts'

// One day leaves the machine nearly idle, so several run side by side.
export default defineConfig({
  ...journeys,
  test: { ...journeys.test, include: ['journeys/day/*.test.ts'], exclude: [], maxConcurrency: 7 },
})
