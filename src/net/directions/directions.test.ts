/*
 * Tests the road and distance functions together with `getDirectionPath`, while the answers of
 * `AwsUtils` are set by hand. Before each test there is a connection, a road to fetch and a
 * company that wants roads drawn. `follow` puts a driver somewhere near `road`, and the calls
 * counted by `ask` show whether the old road was kept or a new one was fetched. The store is the
 * real one and is shared by the tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { setSessionField, store } from '#/core/store/store'
import { AwsUtils } from '#/platform/AwsUtils'
import * as reachability from '#/platform/reachability'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { getDirections, getDistance } from './DirectionsService'
import { type DirectionPathRequest, getDirectionPath } from './getDirectionPath'

// With `spy` the module keeps its real functions but wraps them, so that a test can set their
// answers.
vi.mock('#/platform/reachability', { spy: true })

const ask = vi.spyOn(AwsUtils, 'getDirections')
const measure = vi.spyOn(AwsUtils, 'getDistance')
const hideSpinner = vi.spyOn(ProgressDialog, 'hide')

/**
 * Copies the default settings and changes two flags. The company number set here is the '900'
 * expected later in the call to `measure`.
 */
function setCompany(draw_trip_path: 'Y' | 'N', realtime_estimation: 'Y' | 'N' = 'N'): void {
  const config = getDefautDriverConfig()
  const trip_config = { ...config.trip_config, draw_trip_path, realtime_estimation }
  store.dispatch(setSessionField('company_config', { ...config, trip_config }))
  store.dispatch(setSessionField('company', { company_id: 900 }))
}

/** A place that lies so many metres north and east of a corner of the town. */
const at = (north: number, east: number) => ({
  latitude: 30 + north / 110_852,
  longitude: -40 + east / 96_486,
})

/** North, then a kilometre east, then north again. */
const road = [at(0, 0), at(1000, 0), at(1000, 1000), at(2000, 1000)]
/**
 * Has the form in which `AwsUtils` answers: the path is JSON text and the duration is in seconds.
 */
const fetched = { path: JSON.stringify([at(0, 0), at(500, 0)]), distance: 500, duration: 90 }

/**
 * The whole road is 3000 metres and 6 minutes, so a kilometre takes 2 minutes. `change` is spread
 * last and can replace any field. The destination mixes text and a number, because both forms are
 * allowed.
 */
const follow = (north: number, east: number, change: Partial<DirectionPathRequest> = {}) =>
  getDirectionPath({
    path: road,
    lastLocation: at(north, east),
    dropoffLat: '30.02',
    dropoffLng: -39.99,
    distance: 3000,
    time: 6,
    ...change,
  })

beforeEach(() => {
  // Clears the recorded calls, on which the checks of "not called" and "called once" depend.
  vi.clearAllMocks()
  vi.mocked(reachability.fetchReachability).mockResolvedValue({
    isConnected: true,
    isInternetReachable: true,
    type: 'wifi',
  })
  ask.mockResolvedValue(fetched)
  // Undoes what a test has changed in the shared store, such as roads being switched off.
  setCompany('Y')
})

// Each row gives the driver's metres north and east, the index of the first corner still ahead,
// and the metres left. In the first, he is 150 metres beside the street with 500 to go along it:
// the straight line to the corner is √(150² + 500²) ≈ 522, and the last street adds 1000.
test.each([
  ['beside the second street', 1150, 500, 2, 522 + 1000],
  ['at the start', 0, 0, 1, 3000],
  ['around a corner', 1000, 100, 2, 900 + 1000],
  ['beside the last street', 1500, 1100, 3, 510],
])(
  'for a driver %s, the part of the road behind him is cut off',
  async (_name, north, east, next, metres) => {
    const found = await follow(north, east)
    // The drawn line begins at the driver himself and goes straight to the next corner.
    expect(found.drawPath).toEqual([at(north, east), ...road.slice(next)])
    expect(found.distance).toBeGreaterThan(metres - 3)
    expect(found.distance).toBeLessThan(metres + 3)
    // The time shrinks in step with the distance: 1522 of 3000 metres leave about 3.04 of the 6
    // minutes.
    expect(found.time).toBeCloseTo((6 * (found.distance ?? 0)) / 3000, 6)
    expect(ask).not.toHaveBeenCalled()
  },
)

test('a driver who has not reached a short street yet still has all of it before him', async () => {
  // The second street is only 100 metres long. The driver is 196 metres north of it, level with
  // its 41st metre, yet its starting corner must still be in the line.
  const path = [at(0, 0), at(1000, 0), at(1000, 100), at(900, 100)]
  expect((await follow(1196, 41, { path })).drawPath).toEqual([at(1196, 41), ...path.slice(1)])
})

test('a driver who leaves the road little by little gets a new one', async () => {
  let path: DirectionPathRequest['path'] = road
  // Each round follows the `ahead` of the round before. `drawPath` would not do, as it starts at
  // the driver's own place, and the road would then drift along with him. Up to 190 metres off,
  // the road is kept; at 250 a new one is fetched.
  for (const east of [0, 50, 100, 150, 190]) path = (await follow(500, east, { path })).ahead
  expect(ask).not.toHaveBeenCalled()
  await follow(500, 250, { path })
  expect(ask).toHaveBeenCalledOnce()
})

test('the time left is never below a minute, also on a road of no length', async () => {
  // Ten metres from the end, 6 × 10 / 3000 would be 0.02 minutes, so the lower limit of 1 shows.
  expect(await follow(1990, 1000)).toMatchObject({ time: 1 })
  // A length of 0 must not lead to a division by zero. With 1000 metres left and a time of 0.01,
  // the expected 10 is what a length of one metre would give.
  expect((await follow(1000, 1000, { distance: 0, time: 0.01 })).time).toBeCloseTo(10, 0)
  expect(await follow(10, 10, { path: [at(0, 0)] })).toEqual({})
})

test('a driver who has left the road, or has none yet, gets a new one', async () => {
  const way_points = [{ latitude: '30.1', longitude: '-40.1' }]
  // The 90 seconds of `fetched` appear as 1.5 minutes.
  const found = { path: JSON.parse(fetched.path), distance: 500, time: 1.5, formattedDistance: '0.50 km' }
  expect(await follow(500, 250)).toEqual(found)
  expect(await follow(0, 0, { path: [], companyId: 7, way_points })).toEqual(found)
  // The company's number arrives as text and the destination as numbers. The flag is `true`
  // because it is the opposite of real time, which is off here.
  expect(ask.mock.lastCall).toEqual([30, -40, 30.02, -39.99, '7', true, way_points])
})

test('no road is asked for if the company does not want roads drawn', async () => {
  setCompany('N')
  expect(await getDirections(30, -40, 30.1, -40, 900)).toBeUndefined()
  // The `undefined` from `getDirections` reaches the caller as an empty path with zero estimates,
  // not as an error.
  expect(await follow(0, 0, { path: undefined })).toEqual({ path: [], estDistance: 0, estTime: 0 })
  expect(ask).not.toHaveBeenCalled()
})

test('a road that fails to arrive, or cannot be read, counts as none', async () => {
  // Keeps the message that `getDirections` logs for a lost road out of the test's output.
  vi.spyOn(console, 'log').mockReturnValue()
  ask.mockResolvedValueOnce({ ...fetched, path: '[' })
  expect(await getDirections(30, -40, 30.1, -40, 900)).toBeUndefined()
  ask.mockRejectedValueOnce(new Error('Down'))
  expect(await follow(0, 0, { path: [] })).toMatchObject({ path: [] })
})

// A coordinate of 0 counts as missing, even if only one of the two is 0, as in the last row.
test.each<Partial<DirectionPathRequest>>([
  { lastLocation: undefined },
  { dropoffLat: 0 },
  { dropoffLng: undefined },
  { lastLocation: { latitude: 0, longitude: 5 } },
])('without %j there is nothing to follow', async change => {
  await expect(follow(0, 0, change)).rejects.toBe('')
})

const ends = {
  pickup_latitude: '30.5',
  pickup_longitude: -40,
  dropoff_latitude: 31,
  dropoff_longitude: '-41',
}

test('tells how far and how long it is by road', async () => {
  measure.mockResolvedValue({ estimated_distance: 1234, estimated_time: 100 })
  expect(await getDistance(ends, true)).toEqual({
    estimated_distance: 1234,
    estimated_time: '1.67',
    formattedDistance: '1.23 km',
  })
  // Real time was forced, so the last argument is `false` although the company's setting is 'N'.
  // The places given as text arrive as numbers.
  expect(measure.mock.lastCall).toEqual([30.5, -40, 31, -41, '900', false])

  measure.mockResolvedValue({ estimated_distance: 0, estimated_time: 0 })
  expect(await getDistance(ends)).toMatchObject({ estimated_distance: 0, estimated_time: 0 })
  // Without force the company's 'N' decides, and the flag is `true`.
  expect(measure.mock.lastCall?.[5]).toBe(true)
  expect(hideSpinner).not.toHaveBeenCalled()
})

test('if the distance cannot be found out, the spinner is hidden', async () => {
  // Fails while the places are read, before `measure` is called.
  await expect(getDistance({ ...ends, dropoff_latitude: undefined })).rejects.toThrow()
  measure.mockRejectedValueOnce(new Error('Down'))
  await expect(getDistance(ends)).rejects.toThrow('Down')
  vi.mocked(reachability.fetchReachability).mockResolvedValue({
    isConnected: false,
    isInternetReachable: false,
    type: 'none',
  })
  await expect(getDistance(ends)).rejects.toThrow('connection')
  // One for each of the three failures: a missing place, a failed request and no connection.
  expect(hideSpinner).toHaveBeenCalledTimes(3)
})
