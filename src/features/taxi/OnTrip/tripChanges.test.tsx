/*
 * Checks how a driver changes the luggage or the vehicle type of a trip, from the button on the
 * mounted trip screen to the request that is sent. The helper arrive prepares the server's answers
 * and mounts the screen, and chooseVan goes on from there up to the point of submitting. The later
 * tests then look at how an answer reaches the phone: through the trip's record or through an
 * event on the bus.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import type { EventBusKey } from '#/core/EventBusKeys'
import type { TripRecord } from '#/core/records/taxi'
import { liveState } from '#/live/channel/liveState'
import { steadyTime } from '#/platform/phoneClock'
import { button } from '#/testing/controls'
import { mountTrip, serverTrip, setUp, showCents, trip } from '#/testing/taxiTrip'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * These parts add up to 20 + 1 + 2 - 3 + 0.5 = 20.5, the price that chooseVan expects beside the
 * Van. Some are texts on purpose, so that adding without conversion would show.
 */
const final_fare = {
  amount: '20',
  booking_fee: 1,
  tax_amount: '2',
  discount: 3,
  other_charges: [{ value: '0.5' }],
}
const fixed = { final_fare, pricing: { calculation_method: '2', extra_charge_per_luggage: '1.5' } }

/**
 * The trip has type 1 and two pieces of luggage unless the change says otherwise. Pricing gives
 * each type room for 3, while the company's list gives type 1 room for 4.
 */
async function arrive(change: TripRecord = {}) {
  const server = setUp(
    { trip_status: 9, vehicle_type_id: 1, trip_luggage: 2, ...change },
    {},
    {
      'driver/vehicle_types': {
        vehicle_type_list: [
          { vehicle_type_id: 1, title: 'Sedan', is_default: 'Y' },
          { vehicle_type_id: 2, title: 'Van', is_active: 'Y' },
          { vehicle_type_id: 3, title: 'Coach', is_active: 'N' },
        ],
      },
      'vehicle/type/detail/2': { type: 'Van' },
      'vehicle/type/900': { vehicle_type_list: [{ id: 1, max_luggage_capacity: 4 }] },
      'trip/pricing': { cab_type_list: [1, 2, 3].map(id => ({ id, max_luggage_capacity: 3, ...fixed })) },
      'trip/vehicletype': {},
      'trip/luggage': {},
    },
  )
  showCents('change_vehicle_type_on_ride')
  await mountTrip()
  return server
}

async function chooseVan(): Promise<void> {
  await button('Select Vehicle Type').click()
  await page.getByRole('radio', { name: 'Van (USD 20.50)' }).click()
  // The Coach has a price as well, so it can be absent only because it is not active.
  await expect.element(page.getByText(/Coach/)).not.toBeInTheDocument()
}

test('a fixed price is sent with all its parts, including the extra luggage', async () => {
  const { sent } = await arrive()
  await button('Select Luggage').click()
  await button('+').click()
  await expect.element(page.getByText('USD 14.00')).toBeVisible()
  await button('CONTINUE').click()
  // One more piece costs 1.5. It lifts the amount within final_fare from 20 to 21.5, whereas
  // est_fare builds on the trip's own estimate: 12.5 + 1.5 = 14.
  await expect
    .poll(() => sent('trip/luggage'))
    .toEqual([
      {
        user_id: 7,
        user_type: '2',
        trip_luggage: 3,
        est_fare: 14,
        final_fare: JSON.stringify({ ...final_fare, amount: 21.5 }),
      },
    ])
})

test('a vehicle type without room for the luggage is refused', async () => {
  // Four pieces exceed the 3 that pricing allows for the Van, so the proposal ends before any
  // request.
  const { sent } = await arrive({ trip_luggage: 4 })
  await chooseVan()
  await button('SUBMIT').click()
  await expect.element(page.getByText(/max luggage capacity is 3/)).toBeVisible()
  expect(sent('trip/vehicletype')).toEqual([])
})

test("the sheet closes once the trip's record shows the change, even without a message", async () => {
  // The intervals must be faked before the screen mounts, so that those it starts obey
  // advanceTimersByTime.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const notice = vi.spyOn(Snackbar, 'show')
  await arrive()
  await chooseVan()
  await button('SUBMIT').click()
  await expect.element(button('Cancel Request')).toBeVisible()
  vi.advanceTimersByTime(4000)
  // The record changes between two spans of four seconds and no event is posted, so only reading
  // the record again can close the sheet.
  serverTrip.vehicle_type_id = 2
  vi.advanceTimersByTime(4000)
  await expect.element(button('Cancel Request')).not.toBeInTheDocument()
  expect(notice.mock.lastCall?.[0].text).toBe('Vehicle Type Changed')
  expect(trip().vehicleTypeChangedTripId).toBe(51)
})

/** Milliseconds from the question until the link breaks. */
const [SINCE, BEFORE, NEVER] = [0, -60_000, undefined]

// A cancel without a trip id counts as the answer, except where the link broke a minute before the
// question. An id of "51" as text matches the trip, and 52 does not.
test.each<[EventBusKey, object, opens: boolean, lost: number | undefined]>([
  ['vehicletype_change', { trip_id: 51 }, false, NEVER],
  ['CancelVehicleTypeChange', {}, false, NEVER],
  ['CancelVehicleTypeChange', {}, false, SINCE],
  ['CancelVehicleTypeChange', {}, true, BEFORE],
  ['onUserCancel', { trip_id: '51' }, false, NEVER],
  ['CancelVehicleTypeChange', { trip_id: 52 }, true, NEVER],
])(
  'after %s %j within the second, the waiting sheet opens: %s (the link broke at %s)',
  async (event, body, opens, lost) => {
    const { sent } = await arrive()
    await chooseVan()
    const submit = button('SUBMIT').element() as HTMLElement
    const show = vi.spyOn(BottomAlertDialog, 'show')
    // The hidden progress dialog tells that the reply to the request has been handled. Only then
    // may the event be posted.
    const isAnswered = new Promise(resolve =>
      vi.spyOn(ProgressDialog, 'hide').mockImplementation(() => resolve(true)),
    )
    // Faked before the click, so that the wait of one second stands still until the test moves it
    // on.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    submit.click()
    await isAnswered
    liveState.lostAt = lost === undefined ? undefined : steadyTime() + lost
    EventBus.post(event, body)
    // This state is shared by the module, so it is cleared before the timer runs and before the
    // next case.
    liveState.lostAt = undefined
    vi.advanceTimersByTime(1000)

    expect(sent('trip/vehicletype')).toMatchObject([{ vehicle_type_id: 2, est_fare: 20.5, price_type: 2 }])
    expect(show).toHaveBeenCalledTimes(Number(opens))
    if (opens) expect(trip().vehicleTypeChangedTripId).toBeUndefined()
  },
)
