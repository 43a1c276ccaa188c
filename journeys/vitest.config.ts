import { resolve } from 'node:path'
import { defineConfig } from 'vitest/config'

// As the build that they walk through.
process.env.CURRENT_ENV ||= 'local'

// At midnight today's jobs become yesterday's. Phones and platform live where it is about noon, so no journey meets it.
const toNoon = 12 - new Date().getUTCHours()
process.env.TZ = `Etc/GMT${toNoon > 0 ? '-' : '+'}${Math.abs(toNoon)}`

export default defineConfig({
  // Journeys in other languages read their words from the tables.
  resolve: { alias: [{ find: /^#\//, replacement: `${resolve('src')}/` }] },
  test: {
    // What runs beside the page, not in it.
    include: ['{journeys,scripts}/**/*.test.ts'],
    // It searches for faults for as long as one likes, and has a command of its own.
    exclude: ['journeys/day/**'],
    silent: 'passed-only',
    globalSetup: 'journeys/serveBuild.ts',
    // Each journey has a phone and a platform of its own.
    sequence: { concurrent: true },
    // More pages at a time would only wait for each other.
    maxWorkers: 6,
    maxConcurrency: 2,
    // A busy machine is no fault.
    testTimeout: 900_000,
    hookTimeout: 300_000,
  },
})
