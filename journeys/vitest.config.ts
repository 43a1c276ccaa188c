import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

// As the build that they walk through.
process.env.CURRENT_ENV ||= 'local'

// At midnight today's jobs become yesterday's. Phones and platform live where it is about noon, so no journey meets it.
const toNoon = 12 - new Date().getUTCHours()
process.env.TZ = `Etc/GMT${toNoon > 0 ? '-' : '+'}${Math.abs(toNoon)}`

/** What repeats its journeys for each service, or draws them, is short to read but long to run. */
const isLong = ({ moduleId }: TestSpecification) =>
  /'\.\/services'|'isDrawn'/.test(readFileSync(moduleId, 'utf8'))

/** Begins with the longest files, so that none is left to run alone. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    return sorted.sort((one, other) => Number(isLong(other)) - Number(isLong(one)))
  }
}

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
    runner: 'journeys/journeyRunner.ts',
    // Each journey has a phone and a platform of its own.
    sequence: { concurrent: true, sequencer: LongestFirst },
    // More pages at a time would only wait for each other.
    maxWorkers: '100%',
    maxConcurrency: 2,
    // A busy machine is no fault. What does not move any more is given up long before.
    testTimeout: 2_700_000,
    hookTimeout: 300_000,
  },
})
