import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import '../scripts/sampleEdition.mjs'
import { findWebKit, WEBKIT_PACKAGES } from '../scripts/webkit.mjs'

// At midnight today's jobs become yesterday's. So phones and platform are in a time zone in which it is about noon.
const toNoon = 12 - new Date().getUTCHours()
process.env.TZ = `Etc/GMT${toNoon > 0 ? '-' : '+'}${Math.abs(toNoon)}`

const hasWebKit = !!findWebKit()
if (!hasWebKit)
  console.warn(`The journeys on an iPhone are left out: they need Debian's packages ${WEBKIT_PACKAGES}.`)

/** Files that repeat their journeys for each service, or draw the maps, run for long. */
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
  // Journeys in other languages read the texts from the application's tables.
  resolve: { alias: [{ find: /^#\//, replacement: `${resolve('src')}/` }] },
  test: {
    // All tests that run beside a page, not in it.
    include: ['{journeys,scripts}/**/*.test.ts'],
    // The random days have a command of their own, and can run for as long as somebody likes.
    exclude: ['journeys/day/**', ...(hasWebKit ? [] : ['journeys/webkit/**'])],
    silent: 'passed-only',
    globalSetup: 'journeys/serveBuild.ts',
    runner: 'journeys/journeyRunner.ts',
    // Each journey has a phone and a platform of its own.
    sequence: { concurrent: true, sequencer: LongestFirst },
    // More pages at a time would only wait for each other.
    maxWorkers: '100%',
    maxConcurrency: 2,
    // High, since a busy machine is no fault. A journey that is stuck is given up long before.
    testTimeout: 2_700_000,
    hookTimeout: 300_000,
    expect: { poll: { timeout: 120_000 } },
  },
})
