import { afterEach, expect, test, vi } from 'vitest'
import { startSession } from '#/testing/session'
import { surePlace } from './surePlace'

/** So many metres north of the equator. */
const at = (metres: number, accuracy?: number) => ({ latitude: metres / 110_574, longitude: 0, accuracy })
const HOUR = 3_600_000

afterEach(() => vi.useRealTimers())

test.each<[name: string, hours: number, fixes: ReturnType<typeof at>[], metres: number]>([
  ['has driven on', 0, [at(0, 5), at(1000, 50)], 1000],
  ['stands under a roof', 1, [at(0, 5), at(1000, 800), at(900, 800)], 0],
  ['has a better position again', 0, [at(0, 5), at(1000, 800), at(500, 20)], 500],
  ['is farther away than a vague position may be off', 0, [at(0, 5), at(2000, 800)], 2000],
  ['has a phone that knows no better', 0, [at(0, 800), at(1000, 800)], 1000],
  ['has one that has known no better for long', 2, [at(0, 5), at(1000, 800)], 1000],
  ['has one that does not say how good it is', 0, [at(0, 5), at(1000)], 1000],
])('a driver who %s', (_, hours, fixes, metres) => {
  vi.useFakeTimers()
  startSession()
  const places = fixes.map((fix, index) => {
    if (index === 1) vi.advanceTimersByTime(hours * HOUR)
    return surePlace(fix)
  })
  expect(places.at(-1)).toMatchObject({ latitude: at(metres).latitude })
})
