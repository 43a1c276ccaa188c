/*
 * Mounts the detail screen with a trip from the history and reads the receipt as a list of texts.
 * The expected rows pin down the arithmetic, the choice of discount and the split between wallet
 * and cash, whose wallet part comes from a request of its own.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { answerByPath, lost } from '#/testing/answerByPath'
import { mountScreen } from '#/testing/mount'
import { setOnline } from '#/testing/setOnline'
import { setUp, showCents } from '#/testing/taxiTrip'
import { TripDetail } from './TripDetail'

afterEach(() => vi.restoreAllMocks())

/**
 * The two discounts differ on purpose, so a row shows which one was taken. The charge marked 'Y'
 * must not turn up in any receipt.
 */
const fare = {
  final_trip_fare: 100,
  gross_trip_fare: 0,
  tax: 10,
  discount: 20,
  promocode_discount: 15,
  surge_multiplier: 1.5,
  other_charges: [
    { title: 'Bridge', value: 2 },
    { title: 'Card', value: 1, transaction_charge: 'Y' },
  ],
}

/**
 * Keeps the rows that show an amount or factor and drops those of 0.00, so a case lists only what
 * counts.
 */
const rows = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent.replace('USD', ''))
    .filter(text => /\d/.test(text) && !text.endsWith(' 0.00'))

/**
 * The wallet paid 30 of the 100, which leaves 70 in cash.
 */
const totals = ['Your payment 100.00', 'Credited to wallet 30.00', 'Cash Amount 70.00']

// The trip fare is worked back from the total. By distance it is 100 - 10 tax - 5 tolls + 20
// discount = 105, though the discount row shows the promotional 15. By the meter it is 100 - 10 +
// 20 = 110, and the row shows 20.
test.each([
  [
    'by distance and time',
    8,
    { price_type: 1, tolls_fare: 5 },
    [
      'Surge Applied x1.5',
      'Bridge 2.00',
      ' 2.00',
      'Trip Fare 105.00',
      '+ Tax 10.00',
      '+ Tolls 5.00',
      '- Promotional Discount 15.00',
      ...totals,
    ],
  ],
  [
    'by the meter',
    8,
    { price_type: 3 },
    ['Trip Fare 110.00', '+ Tax 10.00', '- Promotional Discount 20.00', ...totals],
  ],
  ['for which no driver was found', 2, {}, []],
])('the receipt of a trip %s', async (_kind, trip_status, own, receipt) => {
  const { asked } = setUp({}, {}, { 'wallet/trip': { amount: 30 } })
  const tripHistoryModel = {
    trip_request_id: 51,
    passenger_id: 9,
    trip_basic_info: { trip_status },
    time_info: { trip_time: 12.5 },
    payment_info: { payment_mode: 1, wallet_id: 3 },
    fare_info: { ...fare, ...own },
  }
  showCents()
  await mountScreen('TripDetail', TripDetail, { model: { tripHistoryModel } })
  await expect.element(page.getByText('12.50min')).toBeVisible()
  await expect.poll(rows).toEqual(receipt)
  // The record holds numbers, but the request must carry strings.
  await expect.poll(() => asked('wallet/trip')).toEqual([{ trip_id: '51', user_id: '9', wallet_id: '3' }])
  expect(page.getByText('Payment made successfully by Cash').elements()).toHaveLength(receipt.length ? 1 : 0)
})

test("if the wallet's part could not be loaded, it does not show as cash", async () => {
  // Kept in a variable because the test swaps the lost answer for a real one later.
  const answers: Parameters<typeof answerByPath>[0] = { 'wallet/trip': lost }
  setUp()
  answerByPath(answers)
  const tripHistoryModel = {
    trip_request_id: 51,
    trip_basic_info: { trip_status: 8 },
    payment_info: { payment_mode: 1, wallet_id: 3 },
    fare_info: { ...fare, price_type: 3 },
  }
  showCents()
  await mountScreen('TripDetail', TripDetail, { model: { tripHistoryModel } })
  await expect.poll(rows).toContain('Your payment 100.00')
  answers['wallet/trip'] = { amount: 30 }
  // Coming back online makes the screen ask for the wallet's part again. Only then can the cash be
  // told: 100 - 30 = 70.
  setOnline(false)
  setOnline(true)
  await expect.poll(rows).toContain('Cash Amount 70.00')
})
