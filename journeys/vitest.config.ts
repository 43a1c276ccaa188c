import { resolve } from 'node:path'
import { configDefaults, defineConfig } from 'vitest/config'

/** The working day takes as long as all the rest together, so it is run by itself, when its seed is given. */
const byItself = process.env.DAY_SEED ? [] : ['journeys/workingDay.test.ts']

export default defineConfig({
  // Journeys in other languages read their words from the tables.
  resolve: { alias: [{ find: /^#\//, replacement: `${resolve('src')}/` }] },
  test: {
    // What runs beside the page, not in it.
    include: ['{journeys,scripts}/**/*.test.ts'],
    exclude: [...configDefaults.exclude, ...byItself],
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
