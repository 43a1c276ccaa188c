/*
 * Runs the rental screens in a browser against answers set by path, from the meter and the
 * navigation button to the contact options and the home panel. Each test prepares the session and
 * the answers with `setUp` before it mounts a screen, because the screen starts asking as soon as
 * it is there.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { setSessionField, store } from '#/core/store/store'
import { refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { configOf } from '#/testing/session'
import { setUp } from '#/testing/taxiTrip'
import { RentalHomePanel } from './RentalHome/RentalHomeUI'
import { RentalOnTrip } from './RentalOnTrip/RentalOnTrip'

// Vitest moves this call above the imports, so the screens already get the replacement when they
// load the live channel.
vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))

// The first test replaces the clock. Without this step the tests after it would run with a date
// that stands still.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// A recorded distance of 5 must appear as 5.00 in both units, so it is not converted. The 200,000
// ms since the start are 3 minutes and 20 seconds, shown as 3.00.
test.each([
  [1, /5\.00 km.*3\.00 min/],
  [2, /5\.00 miles.*3\.00 min/],
])('an open-ended rental shows its road in the unit %d, in which it was recorded', async (unit, meter) => {
  // Only `Date` is replaced, so the timers that the waiting checks rely on still run. It must
  // happen before `Date.now()` is read below, so that the start time and the screen use the same
  // still clock.
  vi.useFakeTimers({ toFake: ['Date'] })
  const road = { trip_id: 51, path: [], distance: 5, pickUpDistance: 0, duration: 0 }
  setUp(
    {},
    { tripPath: [road], jobNotes: { '2 51': { startTimeStamp: Date.now() - 200_000 } } },
    { 'rental/51': { trip: { trip_id: 51, status: 5, driver_id: 7, price_type: 1 } } },
  )
  // The unit is put into the session before the screen is mounted, so the first draw already uses
  // it.
  const config = configOf()
  Object.assign(config.format_config, { distance_unit: unit })
  store.dispatch(setSessionField('company_config', config))
  await mountScreen('RentalOnTrip', RentalOnTrip, { trip: { id: 51 } })
  await expect.element(button(meter)).toBeVisible()
})

// The second value only completes the title; the third is the number of Navigation buttons
// expected.
test.each([
  [4, 'is led to the pickup', 1],
  [5, 'is led nowhere', 0],
])('in status %i of a rental without a destination the driver %s', async (status, _, buttons) => {
  const pickup_location = { latitude: 1, longitude: 2, address: 'Harbour' }
  setUp(
    {},
    {},
    { 'rental/51': { trip: { trip_id: 51, status, driver_id: 7, locations: { pickup_location } } } },
  )
  await mountScreen('RentalOnTrip', RentalOnTrip, { trip: { id: 51 } })
  // This waits until the rental has loaded. The count below looks just once, and on a screen still
  // loading it would find 0 buttons and prove nothing.
  await expect.element(button(status === 4 ? 'ARRIVED' : 'COMPLETE')).toBeVisible()
  expect(button('Navigation').elements()).toHaveLength(buttons)
})

// The rental is manual and has a drop-off but no recorded road, so the meter has to start from
// 0.00 instead of staying away.
test('a rental under way shows how far it is before a road is found, and its passenger can only be called', async () => {
  const trip = {
    trip_id: 51,
    status: 5,
    driver_id: 7,
    is_manual: 1,
    additional_passenger_info: { dial_code: '+1', phone_number: '5550142' },
    locations: { dropoff_location: { latitude: 1, longitude: 2, address: 'Harbour' } },
  }
  setUp({}, {}, { 'rental/51': { trip } })
  await mountScreen('RentalOnTrip', RentalOnTrip, { trip: { id: 51 } })
  await button(/0\.00 km.*0\.00 min/).click()
  await expect.element(page.getByText('Trip', { exact: true })).toBeVisible()
  await expect.element(button('Call')).toBeVisible()
  // Checked after Call is visible: the contact options are then drawn, so a missing button is
  // really left out and not merely late.
  for (const name of ['CHAT', 'MESSAGE']) expect(button(name).elements()).toEqual([])
})

// The rider has an id, but the request for his record is refused. The screen then falls back to
// the name Guest and still offers the chat.
test('the driver can write to a rider whose record could not be loaded', async () => {
  setUp(
    {},
    {},
    {
      'rental/51': { trip: { trip_id: 51, status: 4, driver_id: 7, user_id: 10 } },
      'auth/user/10': refused(1),
    },
  )
  await mountScreen('RentalOnTrip', RentalOnTrip, { trip: { id: 51 } })
  await expect.element(page.getByText('Guest')).toBeVisible()
  await button('On the way to pick up rider').click()
  await expect.element(button('CHAT')).toBeVisible()
})

// The promise never settles, which keeps the rider's record loading for the whole test. The step
// must not wait for it.
test("the driver can press ARRIVED before the rider's record has loaded", async () => {
  setUp(
    {},
    {},
    {
      'rental/51': { trip: { trip_id: 51, status: 4, driver_id: 7, user_id: 10 } },
      'auth/user/10': () => new Promise<object>(() => {}),
    },
  )
  await mountScreen('RentalOnTrip', RentalOnTrip, { trip: { id: 51 } })
  await expect.element(button('ARRIVED')).toBeEnabled()
})

// The reply is held back until the first check is done. It then brings a 0, so the test tells a
// real count of no trips from a count that is not known yet.
test('the home shows no number of trips until the server has sent it', async () => {
  const figures = Promise.withResolvers<object>()
  setUp({}, {}, { dashboard: () => figures.promise })
  await mountScreen('RentalHomeUI', RentalHomePanel)
  await expect.element(page.getByText(/Earnings\s*Total Trips$/)).toBeVisible()
  figures.resolve({ today_section: { total_trip: 0 } })
  await expect.element(page.getByText(/Earnings0Total Trips$/)).toBeVisible()
})
