/*
 * Moves a driver over a flat map while he switches between jobs, and checks how many kilometres
 * each job is charged. `drive` puts a job in front and records points on the way through `stand`,
 * and `end` measures the job where the driver is. All three share `here`, so a way starts where
 * the last one stopped, whichever job that was for. A job that waits has a gap in its road, which
 * is closed with the mocked directions or, if these do not answer, without them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { liveState } from '#/live/channel/liveState'
import type { MqttBridge } from '#/live/channel/MqttBridge'
import { recordTripPath } from '#/live/location/recordTripPath'
import { sendLocation } from '#/live/location/sendLocation'
import { AwsUtils } from '#/platform/AwsUtils'
import { configOf, signIn } from '#/testing/session'
import { measureEnd } from './jobEnd'

vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))

const { trip: fresh } = store.getState()
/**
 * The load, the order and the ride below share the id 1, so a job is known only by its type and id
 * together.
 */
const load = { type: 9, id: 1, status: 5 }
const other = { type: 9, id: 2, status: 5 }
const order = { type: 7, id: 1, status: 7 }
const ride = { type: 1, id: 1, status: 5 }

/** Metres to the east and to the north of the place where each way begins. */
type Place = readonly [east: number, north: number]
type Way = readonly [job: typeof load, ...places: Place[]]

/**
 * The divisors are the metres in a degree of latitude and of longitude near 30 degrees north, so
 * [0, 1000] becomes a latitude of about 30.00902.
 */
const placeAt = ([east, north]: Place) => ({
  latitude: 30 + north / 110_852.45,
  longitude: -40 + east / 96_486,
  accuracy: 5,
})

const getDirections = vi.spyOn(AwsUtils, 'getDirections')

/** All roads in this country are straight. */
const straightRoad: typeof AwsUtils.getDirections = async (latitude, longitude, toLatitude, toLongitude) => {
  const path = [
    { latitude, longitude },
    { latitude: toLatitude, longitude: toLongitude },
  ]
  return { path: JSON.stringify(path), distance: 0, duration: 0 }
}

let here: Place = [0, 0]

function stand(isPickupLeg: boolean): void {
  // The clock moves first, so that each point gets a time of its own.
  vi.advanceTimersByTime(5000)
  recordTripPath(placeAt(here), isPickupLeg)
  store.dispatch(setSessionField('current_location', { region: placeAt(here) }))
}

/** Drives through these places with the job in front, a hundred metres at a time. */
function drive([job, ...places]: Way, isPickupLeg = false): void {
  store.dispatch(setTripField('currentTrip', job))
  for (const [east, north] of places) {
    const [fromEast, fromNorth] = here
    // Rounding up keeps steps at 100 m or less: 250 m become three steps of about 83 m.
    const steps = Math.ceil(Math.hypot(east - fromEast, north - fromNorth) / 100)
    for (let step = 1; step <= steps; step++) {
      here = [fromEast + ((east - fromEast) * step) / steps, fromNorth + ((north - fromNorth) * step) / steps]
      stand(isPickupLeg)
    }
    // A way to the place where the driver already is has no steps. One point is still recorded, so
    // that the job has been in front there.
    if (steps === 0) stand(isPickupLeg)
  }
}

function reload(): void {
  const { trip } = store.getState()
  // Passing through JSON leaves only what can be saved, as when a new page reads the trip from the
  // phone.
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: JSON.parse(JSON.stringify(trip)) } })
}

async function end(job: typeof load) {
  store.dispatch(setTripField('currentTrip', job))
  const measured = measureEnd(job, placeAt(here))
  // The measurement may be waiting for directions that never come. It is awaited only after the
  // clock has run on, or the test would hang.
  await vi.advanceTimersByTimeAsync(20_000)
  return measured
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  signIn({ isOnline: true, company_config: configOf() })
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: fresh } })
  const { company_config } = store.getState().session
  if (company_config) company_config.format_config.distance_unit = 1
  getDirections.mockReset().mockImplementation(straightRoad)
  here = [0, 0]
})
afterEach(() => {
  vi.useRealTimers()
})

const begin: Way = [load, [0, 0], [200, 0]]

// In the case with 1.33, the way from [200, 800] to [1000, 0] passes closest to [200, 0] at [600,
// 400]. Without directions the load is charged 200 m, then 566 m straight to that point and 566 m
// onwards. With them it is 200 + 800.
test.each<[name: string, ways: Way[], kilometres: number, withoutRoads?: number]>([
  ['is delivered at once', [begin, [load, [1000, 0]]], 1],
  [
    'waits for a ride, to whose end and back it is far',
    [begin, [ride, [200, 900]], [load, [200, 0], [1000, 0]]],
    1,
  ],
  // The driver comes nearest to his old way in the middle of the new one.
  ['waits for a ride and goes on by another road', [begin, [ride, [200, 800]], [load, [1000, 0]]], 1, 1.33],
  ['waits while another one is delivered on the way', [begin, [other, [700, 0]], [load, [1000, 0]]], 1],
  [
    'takes turns with another one',
    [begin, [other, [200, 400]], [load, [300, 400]], [other, [300, 700]], [load, [200, 0], [1000, 0]]],
    1,
  ],
  [
    'has to go round a closed road, after the driver has looked at another one',
    [begin, [other, [200, 0]], [load, [200, 0], [200, 300], [1000, 300], [1000, 0]]],
    1.6,
  ],
])('a load that %s costs its own kilometres', async (_, ways, kilometres, withoutRoads = kilometres) => {
  async function deliver() {
    store.dispatch({ type: RESTORE_SLICES, payload: { trip: fresh } })
    here = [0, 0]
    for (const way of ways) {
      drive(way)
      reload()
    }
    return (await end(load))?.distance
  }
  expect(await deliver()).toBeCloseTo(kilometres, 2)
  // The second delivery gets no directions, so what is charged rests on the recorded points alone.
  getDirections.mockReturnValue(new Promise(() => {}))
  expect(await deliver()).toBeCloseTo(withoutRoads, 2)
})

test('an order that has waited twice costs its own way to the vendor and to the customer, even if the clock is set', async () => {
  drive([order, [0, 0], [100, 0]], true)
  drive([other, [100, 800]])
  drive([order, [500, 0]], true)
  drive([order, [500, 100]])
  // Points recorded so far now bear later dates than those to come. If they counted as driven
  // after the press, they would be taken off the distance. Expected are 100 + 400 m to the vendor
  // and 100 + 500 m to the customer.
  vi.setSystemTime(Date.now() - 40 * 60_000)
  drive([other, [1500, 100]])
  drive([order, [500, 600]])
  expect(await end(order)).toMatchObject({
    pickUpDistance: expect.closeTo(0.5, 2),
    distance: expect.closeTo(0.6, 2),
  })
})

test('a sender who follows his load does not read of the ways to others', () => {
  const publish = vi.fn(async (_topic: string, _payload: string) => {})
  liveState.bridge = { publish } as Partial<MqttBridge> as MqttBridge
  vi.spyOn(EditionConfig, 'onTripPricing', 'get').mockReturnValue(true)
  getDirections.mockReturnValue(new Promise(() => {}))
  store.dispatch(setTripField('trip', { id: load.id, user_id: 31 }))
  for (const way of [begin, [ride, [200, 900]], [load, [200, 300]]] satisfies Way[]) drive(way)
  sendLocation(placeAt(here))
  // The payload is JSON whose `body` is JSON text again. The 0.5 km are the first 200 m and the
  // 300 m from there to where the load goes on, without the 900 m of the ride.
  const { body } = JSON.parse(publish.mock.lastCall?.[1] ?? '{}')
  expect(JSON.parse(body).distance).toBeCloseTo(0.5, 2)
})

// The detour by [300, 500] was driven with the ride in front, so it stays: 200 + 100 + 500 + 860
// m. Cutting it out as if the job had been waiting would leave 1 km.
test('a passenger pays for the way that he has wished, even if another job was open for a moment', async () => {
  drive([ride, [0, 0], [200, 0]])
  drive([load, [300, 0]])
  drive([ride, [300, 0], [300, 500], [1000, 0]])
  expect(await end(ride)).toMatchObject({ distance: expect.closeTo(0.8 + Math.hypot(0.7, 0.5), 2) })
})
