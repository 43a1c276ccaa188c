/*
 * Drives a simulated car along a staircase of blocks, hands its distorted positions to
 * `recordTripPath` and compares the recorded distance with the metres really driven. Each test
 * describes the errors as a function of the second; `drive` turns them into positions, moves the
 * fake clock on by two seconds at a time and returns the recorded share. The path lies in the
 * shared store, so it must be empty before each drive. Calls of the mocked map service are counted
 * as well, because a road should only be looked up where the positions leave a real gap.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setTripField, store } from '#/core/store/store'
import { AwsUtils } from '#/platform/AwsUtils'
import { companyUnit } from '#/rules/distances'
import { recordTripPath } from './recordTripPath'

// Vitest lifts this call above the imports, so whatever loads the stream gets the replacement.
vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))

const LENGTH = 4000
const METRES_A_DEGREE = 110_852.45

/** Where the car truly is so many metres after the start: round blocks, as in a town. */
function placeAt(metres: number, block = 400): [east: number, north: number] {
  // For 1000 m with blocks of 400 m, `at` is 2 and `rest` is 200: one block east and one north are
  // done, so the car is 600 m east and 400 m north.
  const [at, rest] = [Math.floor(metres / block), metres % block]
  const corner = Math.floor(at / 2) * block
  return at % 2 === 0 ? [corner + rest, corner] : [corner + block, corner + rest]
}

type Fault = { east?: number; north?: number; accuracy?: number }

// A map service with streets everywhere, which lead to the east and to the north.
const getDirections = vi
  .spyOn(AwsUtils, 'getDirections')
  .mockImplementation(async (latitude, _from, _to, longitude) => ({
    path: JSON.stringify([{ latitude, longitude }]),
    distance: 0,
    duration: 0,
  }))

beforeEach(() => {
  // Forgets the calls but keeps the answer, so each case counts its own look-ups.
  getDirections.mockClear()
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  store.dispatch(setTripField('currentTrip', { type: 1, id: 7 }))
  store.dispatch(setTripField('tripPath', []))
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * Drives with a position every two seconds. `tell` returns the error of each, or nothing if there is no position.
 * Returns the recorded share of the distance.
 */
async function drive(
  tell: (second: number) => Fault | undefined,
  { speed = (_second: number): number => 12, block = 400 } = {},
): Promise<number> {
  let metres = 0
  // At 12 m a second the last position is told at 3984 m, but `metres` ends at 4008, so even exact
  // positions give a share of 0.994 at most. A `speed` that stays at 0 would never end the loop.
  for (let second = 0; metres < LENGTH; second += 2) {
    const fault = tell(second)
    const [east, north] = placeAt(metres, block)
    const position = {
      latitude: (north + (fault?.north ?? 0)) / METRES_A_DEGREE,
      longitude: (east + (fault?.east ?? 0)) / 111_319.49,
      accuracy: fault?.accuracy ?? 5,
    }
    if (fault) recordTripPath(position, false)
    vi.advanceTimersByTime(2000)
    metres += 2 * speed(second)
  }
  // Lets the promises of the mocked look-ups settle before the distance is read.
  await vi.advanceTimersByTimeAsync(0)
  return ((store.getState().trip.tripPath[0]?.distance ?? 0) * companyUnit().metres) / metres
}

const right: Fault = {}
/**
 * `to` is excluded: from 60 to 66 means the seconds 60, 62 and 64, thus three positions.
 */
const between = (from: number, second: number, to: number) => from <= second && second < to

/** Positions that may be off by `accuracy`. The error only changes slowly from one to the next. */
const coarse = (accuracy: number) => (second: number) => ({
  east: (accuracy / 3) * Math.sin(second / 25),
  north: (accuracy / 3) * Math.cos(second / 19),
  accuracy,
})

/**
 * Positions in a tunnel. The phone goes on reporting the entrance, or creeps on from there at `pace`, while the car
 * drives 12 m a second.
 */
const mouth =
  (start: number, accuracy: number, pace = 0) =>
  (second: number) => {
    const [east, north] = placeAt(12 * second)
    const [toldEast, toldNorth] = placeAt(12 * start + pace * (second - start))
    // `drive` adds this to the true place again. For `mouth(50, 51)` at second 60, the car is at
    // 720 m and the phone tells 600 m, so `north` is -120. That only fits a drive at 12 m a second
    // with blocks of 400 m.
    return { east: toldEast - east, north: toldNorth - north, accuracy }
  }

// The tunnel from second 50 to 90 shows why some cases need a look-up: between the positions at
// 576 m and 1080 m, the straight line is about 359 m instead of 504, and the lost 145 m alone are
// more than 3 %.
test.each<[name: string, tell: (second: number) => Fault | undefined, lookUps?: number]>([
  ['right positions', () => right],
  ['a wrong first position', second => (second === 0 ? { north: -700 } : right)],
  ['two wrong positions at the start', second => (second < 4 ? { north: -700 } : right)],
  ['a wrong position on the way', second => (second === 60 ? { east: 600 } : right)],
  ['three wrong positions in a row', second => (between(60, second, 66) ? { east: 600 } : right), 1],
  [
    'a wrong position after 24 seconds without any',
    second => (between(68, second, 92) ? undefined : second === 92 ? { north: 600 } : right),
    2,
  ],
  ['no positions in a tunnel with a bend', second => (between(50, second, 90) ? undefined : right), 1],
  [
    'vague positions in a tunnel with a bend',
    second => (between(50, second, 90) ? { east: -300, accuracy: 900 } : right),
    1,
  ],
  [
    'positions that wander by 4 m',
    second => ({ east: 4 * Math.sin(second * 7), north: 4 * Math.cos(second * 5), accuracy: 8 }),
  ],
  ['inexact positions for minutes', second => (between(60, second, 240) ? coarse(80)(second) : right)],
  [
    'only the entrance of a tunnel with a bend',
    second => (between(50, second, 90) ? mouth(50, 51)(second) : right),
    1,
  ],
  [
    'only the entrance of a long tunnel',
    second => (between(50, second, 200) ? mouth(50, 200)(second) : right),
    1,
  ],
  [
    'positions that are too slow in a tunnel',
    second => (between(50, second, 200) ? mouth(50, 60, 3)(second) : right),
    1,
  ],
  [
    'only the entrance of a tunnel, and inexact positions after it',
    second => (between(50, second, 200) ? mouth(50, 150) : second < 50 ? () => right : coarse(80))(second),
    1,
  ],
  [
    'only the entrance of a tunnel shortly before the end',
    second => (between(180, second, 330) ? mouth(180, 100)(second) : right),
    1,
  ],
])('the recorded distance is right within 3 %%, with %s', async (_, tell, lookUps = 0) => {
  const share = await drive(tell)
  expect(share).toBeGreaterThan(0.97)
  expect(share).toBeLessThan(1.03)
  expect(getDirections).toHaveBeenCalledTimes(lookUps)
})

test.each([20, 30, 45, 80])(
  'positions that may be off by %i m do not shorten the way round corners',
  async accuracy => {
    const town = { block: 160 }
    // Exact positions 24 m apart cut corners too, so the vague ones are measured against this
    // share and not against the true way.
    const rightly = await drive(() => right, town)
    // Otherwise the second drive would go on with the path of the first.
    store.dispatch(setTripField('tripPath', []))
    const share = (await drive(coarse(accuracy), town)) / rightly
    expect(share).toBeGreaterThan(0.99)
    expect(share).toBeLessThan(1.02)
    expect(getDirections).not.toHaveBeenCalled()
  },
)

test('a slow car loses no distance, and ten minutes in a traffic jam add none', async () => {
  const wandering = (second: number): Fault => ({
    east: 2 * Math.sin(second * 7),
    north: 2 * Math.cos(second * 5),
    accuracy: 8,
  })
  // 12 m a second for a minute, then ten minutes of standing, then 2. At that pace a step is 4 m,
  // less than the accuracy of 8, so distance is only added about every third position.
  const speed = (second: number) => (between(60, second, 660) ? 0 : second < 300 ? 12 : 2)
  const share = await drive(wandering, { speed })
  expect(share).toBeGreaterThan(0.97)
  expect(share).toBeLessThan(1.03)
})

test('a wrong position adds no distance while the driver waits and the other positions are inexact', async () => {
  // The last good position is that of second 58. To be 600 m away at second 200 means about 4 m a
  // second, less than `DRIVING`, so the wrong position does not win at once although it claims to
  // be exact.
  const tell = (second: number) =>
    second === 200 ? { east: 600 } : between(60, second, 360) ? coarse(80)(second) : right
  const share = await drive(tell, { speed: second => (between(60, second, 360) ? 0 : 12) })
  expect(share).toBeGreaterThan(0.97)
  expect(share).toBeLessThan(1.03)
  expect(getDirections).not.toHaveBeenCalled()
})

/** Positions beside high buildings. For some seconds they are wrong, but not marked as less exact. */
const jumping = (second: number): Fault => ({ east: second % 30 < 8 ? 55 : 0, accuracy: 80 })

test.each([
  ['creeps along in a traffic jam', 1.4],
  ['drives as slowly as a bicycle', 4.5],
])(
  'positions that jump to and fro within their accuracy add hardly any distance while the driver %s',
  async (_, pace) => {
    // In 30 seconds at 1.4 m a second the car drives 42 m, while one jump of 55 m and back would
    // add up to 110 m.
    const share = await drive(jumping, { speed: () => pace })
    expect(share).toBeLessThan(1.15)
  },
)
