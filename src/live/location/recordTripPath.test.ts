/*
 * Simulates drives along one meridian and checks the distance, duration and points that the store
 * then holds. Positions go in through `recordTripPath`, or through `noteWhereabouts` and
 * `startPath` where a press begins the path, on a fake clock that moves only when a test advances
 * it. The store is reset before each test, but the variables inside the recording module are not,
 * so a test must not rely on them being empty. Road lookups stay unanswered unless a test gives
 * them an answer, so gaps otherwise count as straight lines.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readCompanyConfig } from '#/config/company/readCompanyConfig'
import type { JobRecord } from '#/core/records/job'
import { RESTORE_SLICES } from '#/core/store/actions'
import { pStore, type State, setTripField, store } from '#/core/store/store'
import { AwsUtils } from '#/platform/AwsUtils'
import { catchUpPath } from './catchUpPath'
import { noteWhereabouts, recordTripPath, refuseStart, startPath } from './recordTripPath'

vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))

const MILES = 2
/**
 * Taken before any test has run, so that `setUp` can put back a trip without paths.
 */
const first = store.getState()
const job = { type: 1, id: 7 }

function setUp(distanceUnit = 1): void {
  const company_config = readCompanyConfig()
  company_config.format_config.distance_unit = distanceUnit
  const payload: Partial<State> = { session: { ...first.session, company_config }, trip: first.trip }
  store.dispatch({ type: RESTORE_SLICES, payload })
  store.dispatch(setTripField('currentTrip', job))
}

/**
 * At latitude 30, a degree of latitude is about 110,852 m long. As the longitude never changes,
 * the distance between two positions is simply the difference of their metres.
 */
const northOf = (metres: number) => ({ latitude: 30 + metres / 110_852.45, longitude: -40, accuracy: 5 })

/** Reports a position so many metres north of the start, so many seconds after the last one. */
function drive(metres: number, seconds: number, isPickupLeg = false): void {
  // The time passes first, and then the position is reported. `seconds` is therefore the time for
  // the leg that ends here, and both together give the speed that decides whether the position is
  // believed.
  vi.advanceTimersByTime(seconds * 1000)
  recordTripPath(northOf(metres), isPickupLeg)
}

const driven = () => store.getState().trip.tripPath[0]

const getDirections = vi.spyOn(AwsUtils, 'getDirections')

beforeEach(() => {
  // The promise never settles, as if the network were silent. The reset also clears the call
  // counts and the answers left over from the test before, on which the checks of the number of
  // lookups depend.
  getDirections.mockReset().mockReturnValue(new Promise(() => {}))
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  setUp()
})
afterEach(() => {
  vi.useRealTimers()
})

// The fastest leg that counts here is 40 m in 1 s, while 50 m in 1 s is refused. In the case of
// the wrong first position, 900 m in 5 s is impossible, but 1000 m and 1100 m fit to 900 m. So the
// start is given up instead, and 200 m in 5 + 20 = 25 s remain.
test.each<
  [name: string, drive: [metres: number, seconds: number][], metres: number, points: number, seconds: number]
>([
  ['a single position', [[0, 0]], 0, 1, 0],
  [
    'a road',
    [
      [0, 0],
      [100, 5],
      [150, 5],
    ],
    150,
    3,
    10,
  ],
  [
    'a drive there and back',
    [
      [0, 0],
      [100, 5],
      [0, 5],
    ],
    200,
    3,
    10,
  ],
  [
    'a driver who stands still',
    [
      [0, 0],
      [0, 5],
      [0, 5],
    ],
    0,
    3,
    10,
  ],
  [
    'the highest possible speed',
    [
      [0, 0],
      [40, 1],
    ],
    40,
    2,
    1,
  ],
  [
    'two positions at the same time',
    [
      [0, 0],
      [10, 0],
    ],
    0,
    1,
    0,
  ],
  [
    'a position too far away',
    [
      [0, 0],
      [50, 1],
    ],
    0,
    1,
    0,
  ],
  [
    'a position too far away, and then right ones again',
    [
      [0, 0],
      [5000, 5],
      [100, 5],
    ],
    100,
    2,
    10,
  ],
  [
    'a wrong first position',
    [
      [0, 0],
      [900, 5],
      [1000, 5],
      [1100, 20],
    ],
    200,
    3,
    25,
  ],
])('the path of %s', (_name, steps, metres, points, seconds) => {
  for (const step of steps) drive(...step)
  const [record] = store.getState().trip.tripPath
  expect(record).toMatchObject({ trip_id: 7, pickUpDistance: 0, duration: seconds * 1000 })
  expect(record?.distance).toBeCloseTo(metres / 1000, 9)
  expect(record?.path).toHaveLength(points)
})

test.each([
  ['back', -3.5],
  ['forward', 30],
])('a clock that is set %s during the trip changes neither distance nor duration', (_, minutes) => {
  drive(0, 0)
  drive(100, 5)
  // Moves the date without letting any time pass. If durations came from the date, the next leg
  // would seem to last minutes, or to end before it began.
  vi.setSystemTime(Date.now() + minutes * 60_000)
  drive(150, 5)
  drive(200, 5)
  const [record] = store.getState().trip.tripPath
  expect(record).toMatchObject({ distance: expect.closeTo(0.2, 9), duration: 15_000 })
  // The points recorded before the change must have been moved to the new clock too, or their ages
  // would be wrong by the whole shift.
  expect(record?.path.map(({ time }) => Date.now() - time)).toEqual([15_000, 10_000, 5000, 0])
})

const atStart = { latitude: 30, longitude: -40 }
const ride = { pickup_latitude: '30', pickup_longitude: '-40' }

// `metres` is the distance from the expected beginning to the position at 600 m. From the last
// position at 100 m that is 500, and from the pickup at 0 m it is 600. If the path can only begin
// at 600 m itself, it is 0. The ages of 9 and 11 s lie on either side of the 10 s for which a
// position counts as fresh.
test.each<
  [
    name: string,
    before: [metres: number, seconds: number][],
    secondsAgo: number,
    trip: JobRecord,
    metres: number,
  ]
>([
  ['the last position', [[100, 60]], 9, ride, 500],
  ['the pickup, as the last position is old', [[-500, 60]], 11, ride, 600],
  ['the next position, as the last one is old and the pickup is not known', [[-500, 60]], 11, { id: 7 }, 0],
  [
    'the next position, as the last one was wrong and the pickup is not known',
    [
      [0, 60],
      [5000, 2],
    ],
    1,
    { id: 7 },
    0,
  ],
])('the path with a rider aboard begins at %s', (_, before, secondsAgo, trip, metres) => {
  store.dispatch(setTripField('trip', trip))
  let saved: unknown
  // Looks at the store at the moment of the flush, which shows that the path was put there before
  // and not after it.
  vi.spyOn(pStore, 'flush').mockImplementation(async () => {
    saved = driven()
  })
  // An earlier press has begun a path, but the server has refused it.
  noteWhereabouts(northOf(-900))
  startPath(job)
  // If the refused path stayed, the next `startPath` would find it and return at once, and the
  // distance would count from the wrong beginning.
  refuseStart(job)
  for (const [place, seconds] of before) {
    vi.advanceTimersByTime(seconds * 1000)
    noteWhereabouts(northOf(place))
  }
  vi.advanceTimersByTime(secondsAgo * 1000)
  startPath(job)
  // The page may be killed before the server answers.
  expect(saved).toBe(driven())
  vi.advanceTimersByTime(60_000)
  noteWhereabouts(northOf(300))
  // The driver presses again, because the first press has not reached the server.
  startPath(job)
  drive(600, 240)
  drive(610, 2)
  expect(driven()?.distance).toBeCloseTo((metres + 10) / 1000, 9)
})

test('a position counts from the time at which it was read, so one reported late loses no distance', () => {
  drive(0, 0)
  vi.advanceTimersByTime(2000)
  // Read at 1050 ms, and the next one at 2050 ms, so the driver made 17 m in 1 s. By the times of
  // arrival, the second leg would be 17 m in 0.1 s, which is too fast to be believed.
  recordTripPath({ ...northOf(17), age: 950 }, false)
  vi.advanceTimersByTime(100)
  recordTripPath({ ...northOf(34), age: 50 }, false)
  expect(driven()).toMatchObject({ distance: expect.closeTo(0.034, 9), duration: 2050 })
})

test('the way to the pickup is counted separately', () => {
  drive(0, 0, true)
  drive(100, 5, true)
  drive(300, 10)
  expect(store.getState().trip.tripPath).toMatchObject([{ pickUpDistance: 0.1, distance: 0.2 }])
})

test.each<[name: string, trip: JobRecord, toVendor: number, toCustomer: number]>([
  ["from his last stop at the vendor's", { vendor: northOf(1050) }, 1, 3],
  ["from the server's message, as the vendor's place is not known", { id: 7 }, 3, 1],
])(
  'if the phone learns late that an order was picked up, the way to the customer is counted %s',
  (_, trip, toVendor, toCustomer) => {
    store.dispatch(setTripField('trip', trip))
    // The courier stands still at 1000 m, 50 m from the vendor at 1050 m, and that is the stop
    // that is looked for. When the leg changes, the 2 km driven since then move to the way to the
    // customer: 3 - 2 = 1 km and 2 + 1 = 3 km.
    for (const metres of [0, 500, 1000, 1000, 2000, 3000]) drive(metres, 60, true)
    for (const metres of [3500, 4000]) drive(metres, 60)
    expect(driven()).toMatchObject({
      pickUpDistance: expect.closeTo(toVendor, 9),
      distance: expect.closeTo(toCustomer, 9),
    })
  },
)

test('a company that uses miles gets the distance in miles', () => {
  setUp(MILES)
  drive(0, 0)
  drive(1609, 60)
  const [record] = store.getState().trip.tripPath
  expect(record?.distance).toBeCloseTo(1, 3)
  // The single leg must be in the same unit as the total, because `leaveVendor` takes sums of legs
  // off the total.
  expect(record?.path.at(-1)?.distanceFromLastLocation).toBe(record?.distance)
})

test('each job has its own path, even if a job of another service has the same id', () => {
  const road = { path: [], distance: 0, pickUpDistance: 0, duration: 0 }
  const fix = { latitude: 30, longitude: -40, time: Date.now() }
  // A path of an older version has no type.
  store.dispatch(setTripField('tripPath', [{ ...road, trip_id: 6, path: [fix] }]))
  // The id 7 comes as a number and as a string, which must be the same job, but with type 9 it is
  // another one. The last entry goes back to a job whose path is no longer the newest.
  const jobs = [{ type: 1, id: 6 }, job, { type: 1, id: '7' }, { type: 9, id: 7 }, { type: 1, id: 8 }, job]
  for (const [at, next] of jobs.entries()) {
    store.dispatch(setTripField('currentTrip', next))
    drive(at * 10, 5)
  }
  const roads = store.getState().trip.tripPath
  expect(roads.map(({ type, trip_id, path }) => [type, trip_id, path.length])).toEqual([
    [undefined, 6, 2],
    [1, 7, 3],
    [9, 7, 1],
    [1, 8, 1],
  ])
})

/** A road that goes so far east, 400 m north and back west. */
function roadRound(metres: number) {
  // At latitude 30, a degree of longitude is about 96,486 m long.
  const longitude = -40 + metres / 96_486
  const corners = [30, 30 + 400 / 110_852.45].map(latitude => ({ latitude, longitude }))
  return { path: JSON.stringify(corners), distance: 0, duration: 0 }
}

test('a gap is filled with the road that was looked up, while the driver drives on', async () => {
  getDirections.mockResolvedValue(roadRound(300))
  const start = Date.now()
  drive(0, 0)
  drive(400, 100)
  drive(420, 2)
  // Lets the answer of the lookup arrive without moving the clock.
  await vi.advanceTimersByTimeAsync(0)
  expect(driven()?.distance).toBeCloseTo(1.02, 9)
  // The road is 300 + 400 + 300 = 1000 m long and was driven in 100 s. Its corners, at 300 m and
  // 700 m, therefore get the times 30 s and 70 s. The last 20 m make it 1.02 km.
  expect(driven()?.path.map(({ time }) => (time - start) / 1000)).toEqual([0, 30, 70, 100, 102])
  expect(driven()).toMatchObject({ duration: 102_000, gaps: [] })
  expect(getDirections).toHaveBeenCalledOnce()
})

test.each([
  ['no road is found', () => Promise.reject(new Error('None'))],
  ['the road is too long for the time', async () => roadRound(3000)],
])('a gap remains a straight line if %s', async (_, answer) => {
  getDirections.mockImplementation(answer)
  drive(0, 0, true)
  drive(400, 100, true)
  await catchUpPath(job)
  expect(driven()).toMatchObject({ pickUpDistance: 0.4, distance: 0, path: { length: 2 } })
})

test('a road that was not found is looked up again at the end of the job, but the driver does not wait long for it', async () => {
  getDirections.mockRejectedValueOnce(new Error('No network'))
  drive(0, 0, true)
  drive(400, 100, true)
  await vi.advanceTimersByTimeAsync(0)
  drive(410, 2)
  // Not awaited yet, because the lookup never answers and the limit on the wait passes only when
  // the clock is advanced below.
  const unanswered = catchUpPath(job)
  // On a busy machine, the server's time may also come too late.
  await vi.advanceTimersByTimeAsync(10_000)
  await unanswered
  expect(getDirections).toHaveBeenCalledTimes(2)

  getDirections.mockResolvedValue(roadRound(300))
  await catchUpPath(job)
  // The road that was found late counts for the leg on which the gap arose, so the 1000 m go to
  // the way to the pickup, and the 10 m driven since stay apart.
  expect(driven()).toMatchObject({ pickUpDistance: expect.closeTo(1, 9), distance: 0.01 })
})

test('if a position after a gap proves wrong, the road that was looked up to it is removed as well', async () => {
  getDirections.mockResolvedValueOnce(roadRound(300))
  drive(0, 0)
  drive(100, 5)
  drive(1100, 60)
  await vi.advanceTimersByTimeAsync(0)
  // From 100 m over both corners to 1100 m it is about 316 + 400 + 762 = 1478 m, and the first 100
  // m come on top.
  expect(driven()?.distance).toBeCloseTo(1.578, 9)
  drive(400, 2)
  drive(420, 2)
  // Going back 700 m in 2 s is impossible, and the position at 420 m confirms the one at 400 m. So
  // 1100 m is dropped together with its corners. The time still runs on: 5 + 60 + 2 + 2 = 69 s.
  expect(driven()).toMatchObject({ distance: expect.closeTo(0.42, 9), duration: 69_000 })
  await vi.advanceTimersByTimeAsync(0)
  expect(getDirections).toHaveBeenCalledTimes(2)
})

test.each<[name: string, trip: JobRecord]>([
  ['a ride', ride],
  ['a parcel', { location_info: { pickup_location_latitude: 30, pickup_location_longitude: -40 } }],
  ['an order', { vendor: atStart }],
])('if the phone takes over %s on the way, the path begins at the pickup', async (_, trip) => {
  store.dispatch(setTripField('trip', trip))
  // The first point is dated back by 800 m / 10 m/s = 80 s. Without that, 800 m would have to be
  // driven in no time, and the position would be refused.
  drive(800, 5)
  drive(820, 2)
  await vi.advanceTimersByTimeAsync(0)
  expect(driven()).toMatchObject({ distance: expect.closeTo(0.82, 9), path: { 0: atStart } })
  expect(getDirections).toHaveBeenCalledOnce()
})

test('an order that is accepted and picked up under a roof is charged from the vendor on', () => {
  store.dispatch(setTripField('trip', { vendor: atStart }))
  // With an accuracy of 800 m the position is too vague to be a point of the path, so its 400 m
  // must not appear in the distance. What counts is the 90 m from the vendor to the last good
  // position.
  const roof = { ...northOf(400), accuracy: 800 }
  for (const isPickupLeg of [true, true, false, false]) {
    vi.advanceTimersByTime(15_000)
    recordTripPath(roof, isPickupLeg)
  }
  for (const metres of [10, 50, 90]) drive(metres, 3)
  expect(driven()).toMatchObject({ pickUpDistance: 0, distance: expect.closeTo(0.09, 9) })
})
