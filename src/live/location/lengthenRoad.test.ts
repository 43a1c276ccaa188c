import { expect, test } from 'vitest'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { companyUnit } from '#/rules/distances'
import { lengthen, type TimedFix } from './lengthenRoad'

const LENGTH = 4000
const METRES_A_DEGREE = 110_852.45

/** Where the car truly is so many metres after the start: round blocks of 400 m, as in a town. */
function placeAt(metres: number): [east: number, north: number] {
  const [block, rest] = [Math.floor(metres / 400), metres % 400]
  const corner = Math.floor(block / 2) * 400
  return block % 2 === 0 ? [corner + rest, corner] : [corner + 400, corner + rest]
}

type Fault = { east?: number; north?: number; accuracy?: number }

/** How much of the road is counted on a drive with a position every two seconds, each as `tell` says; nothing where it says so. */
function drive(tell: (second: number) => Fault | undefined, speed = (_second: number) => 12): number {
  let record: TripPathRecord = { trip_id: 1, path: [], distance: 0, pickUpDistance: 0, duration: 0 }
  let metres = 0
  for (let second = 0; metres < LENGTH; second += 2) {
    const fault = tell(second)
    const [east, north] = placeAt(metres)
    const fix: TimedFix = {
      latitude: (north + (fault?.north ?? 0)) / METRES_A_DEGREE,
      longitude: (east + (fault?.east ?? 0)) / 111_319.49,
      accuracy: fault?.accuracy ?? 5,
      time: 1_800_000_000_000 + second * 1000,
    }
    if (fault) record = lengthen(record, fix, 'distance')
    metres += 2 * speed(second)
  }
  return (record.distance * companyUnit().metres) / metres
}

const right: Fault = {}
const between = (from: number, second: number, to: number) => from <= second && second < to

test.each<[name: string, tell: (second: number) => Fault | undefined]>([
  ['right positions', () => right],
  ['a wrong first one', second => (second === 0 ? { north: -700 } : right)],
  ['two wrong ones at the start', second => (second < 4 ? { north: -700 } : right)],
  ['a wrong one on the way', second => (second === 60 ? { east: 600 } : right)],
  ['three wrong ones in a row', second => (between(60, second, 66) ? { east: 600 } : right)],
  [
    'a wrong one after 24 seconds without any',
    second => (between(68, second, 92) ? undefined : second === 92 ? { north: 600 } : right),
  ],
  ['vague ones in a tunnel', second => (between(40, second, 60) ? { east: -300, accuracy: 900 } : right)],
  [
    'positions that wander by 4 m',
    second => ({ east: 4 * Math.sin(second * 7), north: 4 * Math.cos(second * 5), accuracy: 8 }),
  ],
])('a road is right within 3 %%: %s', (_, tell) => {
  const share = drive(tell)
  expect(share).toBeGreaterThan(0.97)
  expect(share).toBeLessThan(1.03)
})

test('a slow car loses nothing, and ten minutes in a jam add nothing', () => {
  const wandering = (second: number): Fault => ({
    east: 2 * Math.sin(second * 7),
    north: 2 * Math.cos(second * 5),
    accuracy: 8,
  })
  const share = drive(wandering, second => (between(60, second, 660) ? 0 : second < 300 ? 12 : 2))
  expect(share).toBeGreaterThan(0.97)
  expect(share).toBeLessThan(1.03)
})
