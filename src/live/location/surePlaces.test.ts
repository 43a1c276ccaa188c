import { afterEach, expect, test, vi } from 'vitest'
import { startSession } from '#/testing/session'
import { surePlaces } from './surePlaces'

/** A position so many metres north of the equator. */
const at = (metres: number, accuracy?: number) => ({ latitude: metres / 110_574, longitude: 0, accuracy })
const HOUR = 3_600_000

afterEach(() => vi.useRealTimers())

test.each<[name: string, hours: number, fixes: ReturnType<typeof at>[], metres: number[]]>([
  ['has driven on', 0, [at(0, 5), at(1000, 50)], [1000]],
  ['waits under a roof all night', 1.5, [at(0, 5), at(1000, 800), at(900, 800), at(1100, 800)], [0]],
  ['has driven under a roof', 0, [at(0, 5), at(100, 80)], [0, 100]],
  ['has a better position again', 0, [at(0, 5), at(1000, 800), at(500, 20)], [500]],
  ['is farther away than the error of a vague position can explain', 0, [at(0, 5), at(2000, 800)], [2000]],
  ['has a phone that only gives vague positions', 0, [at(0, 800), at(1000, 800)], [1000]],
  ['comes back after hours', 2, [at(0, 5), at(1000, 800)], [1000]],
  ['has a phone that does not say how exact its positions are', 0, [at(0, 5), at(1000)], [1000]],
])('where a driver counts as being who %s', (_, hours, fixes, metres) => {
  vi.useFakeTimers()
  startSession()
  const places = fixes.map(fix => {
    const found = surePlaces(fix)
    vi.advanceTimersByTime(hours * HOUR)
    return found
  })
  expect(places.at(-1)?.map(({ latitude }) => latitude)).toEqual(metres.map(far => at(far).latitude))
})
