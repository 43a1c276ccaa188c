import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    // What runs beside the page, not in it.
    include: ['{journeys,scripts}/**/*.test.ts'],
    globalSetup: 'journeys/serveBuild.ts',
    // Each journey has a phone and a platform of its own.
    sequence: { concurrent: true },
    testTimeout: 30_000,
  },
})
