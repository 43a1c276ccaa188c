import { resolve } from 'node:path'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  // Journeys in other languages read their words from the tables.
  resolve: { alias: [{ find: /^#\//, replacement: `${resolve('src')}/` }] },
  test: {
    // What runs beside the page, not in it.
    include: ['{journeys,scripts}/**/*.test.ts'],
    globalSetup: 'journeys/serveBuild.ts',
    // Each journey has a phone and a platform of its own.
    sequence: { concurrent: true },
    // More pages at a time would only wait for each other.
    maxWorkers: 3,
    maxConcurrency: 3,
    // A busy machine is no fault.
    testTimeout: 900_000,
    hookTimeout: 300_000,
  },
})
