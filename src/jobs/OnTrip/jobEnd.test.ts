/*
 * Checks which press on the end button decides the place, distance and waiting time that a
 * customer pays for. The tests write a road and a position into the real store, then let
 * `measureEnd` read them back. What `keepEnd` stores is what a second press finds, so the tests
 * press in sequence within one clock that they move by hand. That clock has to move before more
 * road is added, because only points later than the press count as driven since.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RESTORE_SLICES } from '#/core/store/actions'
import { note } from '#/core/store/jobNotes'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { dropJob } from '#/live/inHand/heldJobs'
import { companyUnit } from '#/rules/distances'
import { configOf, signIn } from '#/testing/session'
import type { Stop } from './createRoad'
import { keepEnd, measureEnd, noteEndAskedFor } from './jobEnd'
import { unixNow } from './waitingPeriods'

vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))

const { trip: fresh } = store.getState()
const job = { type: 1, id: 51 }
const pressed = { latitude: 30, longitude: -40 }
const station: Stop = { latitude: '30.001', longitude: '-40', wayPoints: [{ latitude: 30, longitude: -41 }] }

/** The driver has driven so many metres with the customer on board, with a point of the road every ten metres. */
function driveTo(metres: number, place = pressed): void {
  const distance = metres / companyUnit().metres
  const point = { ...pressed, time: Date.now(), distanceFromLastLocation: 10 / companyUnit().metres }
  const path = Array.from({ length: metres / 10 }, () => point)
  const before = store.getState().trip.tripPath[0]?.path ?? []
  const road = { trip_id: 51, type: 1, distance, pickUpDistance: 0, duration: 0 }
  // Points that are already there keep their old times, and only the surplus is stamped with the
  // present. Going from 1000 m to 1490 m keeps 100 points and adds 49, so 490 m lie after the
  // first press.
  store.dispatch(setTripField('tripPath', [{ ...road, path: [...before, ...path.slice(before.length)] }]))
  store.dispatch(setSessionField('current_location', { region: place }))
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  signIn({ isOnline: true, company_config: configOf() })
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...fresh, currentTrip: job } } })
  driveTo(1000)
})
afterEach(() => {
  vi.useRealTimers()
})

async function press(destination = station) {
  const end = await measureEnd(job, destination)
  // Measuring alone stores nothing. Without this step the next press would find no earlier end to
  // return to.
  if (end) keepEnd(job, end)
  return end
}

const minutes = 60_000

// The metres lie on both sides of `LONGEST_WAY_OUT`, 490 and 510 around 500. Moving the
// destination by 0.001 degrees of latitude is about 111 m, well over `SAME_PLACE`, and an extra
// stop makes the two lists differ in length.
test.each<[what: string, after: number, metres: number, destination: Stop, counts: boolean]>([
  ['out of a garage', 4.9 * minutes, 490, station, true],
  [
    'and gets the same place written in another way',
    0,
    0,
    { ...station, latitude: 30.001, address: 'A' },
    true,
  ],
  ['and waits at the door', 5.1 * minutes, 0, station, false],
  ['with his customer', 2 * minutes, 510, station, false],
  ['to a new destination', 1 * minutes, 100, { ...station, latitude: '30.002' }, false],
  [
    'to a new stop',
    1 * minutes,
    100,
    { ...station, wayPoints: [...(station.wayPoints ?? []), pressed] },
    false,
  ],
])(
  'a driver who drives on %s presses the button again: %d ms, %d m',
  async (_, after, metres, destination, counts) => {
    // This timer is still running, so a new measurement grows with the clock: after 5.1 minutes it
    // gives 60 + 306 seconds. A press that still counts keeps its 60.
    note(job, { waitingTimers: [{ trip_status: 5, start: unixNow() - 60 }] })
    const first = await press()
    expect(first).toMatchObject({ place: pressed, distance: 1000 / companyUnit().metres, waited: 60 })
    const exit = { latitude: 30.003, longitude: -40 }
    vi.advanceTimersByTime(after)
    driveTo(1000 + metres, exit)
    const second = await press(destination)
    if (counts) expect(second).toEqual(first)
    else expect(second).toMatchObject({ place: exit, waited: 60 + Math.floor(after / 1000) })
  },
)

test('a job that ends in a tunnel counts its winding road, even if found later, but not the way out', async () => {
  await press()
  vi.advanceTimersByTime(1000)
  driveTo(1400)
  // The tunnel winds, but was counted as a straight line at first.
  const longer = 700 / companyUnit().metres
  // Point 50 lies before the press, so its extra 700 m stay in the result: 1400 + 700 in total,
  // less the 400 driven since, leaves 1700.
  const found = store.getState().trip.tripPath.map(({ path, distance, ...road }) => ({
    ...road,
    distance: distance + longer,
    path: path.map((point, at) => (at === 50 ? { ...point, distanceFromLastLocation: longer } : point)),
  }))
  store.dispatch(setTripField('tripPath', found))
  const end = await press()
  expect(end).toMatchObject({ place: pressed, distance: expect.closeTo(1700 / companyUnit().metres) })
})

test('the recorded road that is sent to the server ends where the job ended', async () => {
  const end = await press()
  vi.advanceTimersByTime(1000)
  driveTo(1300)
  if (end) noteEndAskedFor(job, end, 'Quay 1')
  dropJob(job)
  // Of 130 points the 30 recorded after the press are gone.
  expect(store.getState().trip.unsentRoads?.[0]?.path).toHaveLength(100)
})
