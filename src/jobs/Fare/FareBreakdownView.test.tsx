/*
 * Mounts the fare breakdown in a browser page and compares its rows, as text, with what a given
 * fare should produce. Before a test the session gets a known currency and known company settings,
 * because the amounts and the booking fee row depend on them. Most tests hand a fare to linesOf,
 * which gives back label and amount joined in one string per row. Titles of charge blocks and the
 * surge mark are not list items, so they are missing there, and the mark has its own locator.
 */
import { Text } from 'react-native'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { RESTORE_SLICES } from '#/core/store/actions'
import { store } from '#/core/store/store'
import { mountAlone } from '#/testing/mount'
import { FareBreakdownView } from './FareBreakdownView'

/**
 * Has to match PRICE_CALCULATION_TYPE_MANUAL, by which the view chooses MeterFare. Otherwise the
 * meter test would get the calculated rows.
 */
const METER = 3

/**
 * Taken once, before a test dispatches, so that no test builds its session on what an earlier one
 * left in the store.
 */
const { session: freshSession } = store.getState()

/** The lines of the fare on the screen, each with its amount. */
async function linesOf(fare: FareBreakdown): Promise<(string | null)[]> {
  await mountAlone(<FareBreakdownView route={{ params: fare }} />)
  // The elements() call below reads the page at once, without retrying, so the heading has to be
  // awaited first.
  await expect.element(page.getByRole('heading', { name: 'Fare breakdown' })).toBeVisible()
  return page
    .getByRole('listitem')
    .elements()
    .map(line => line.textContent)
}

beforeEach(() => {
  const company_config = getDefautDriverConfig()
  // Two decimals give the form USD 1.00 that the expected rows have. The 'Y' below lets MeterFare
  // show its booking fee.
  company_config.trip_config.decimal = 2
  company_config.trip_config.booking_fee = 'Y'
  const session = { ...freshSession, company: { company_currency: 'usd' }, company_config }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
})

/**
 * A locator searches only when it is used, so it can be made before anything is mounted.
 */
const surge = page.getByText('Surge Applied')

/**
 * The amounts differ from part to part, so a row that shows another part's amount is noticed. With
 * fromRating the total stays 61 in spite of the discount.
 */
const whole: FareBreakdown = {
  minFare: 1,
  baseFare: 2,
  distanceFare: '3.10',
  timeFare: 4,
  waitingTimeCharge: 5,
  helperCharge: 6,
  extraCharges: 7,
  surgeFlatPrice: 8,
  otherExtraChargesAmount: 9,
  otherExtraChargesArray: [
    { title: 'Airport', value: 4 },
    { title: 'Pet', value: 5 },
  ],
  trip_fare: 50,
  tolls: 10,
  tax: 11,
  taxDetailsList: [{ name: 'City', value: 11 }],
  discount: 12,
  addition_discount_amount: 13,
  booking_fee: 14,
  transactionChargesAmount: 15,
  otherChargesArray: [{ title: 'Card fee', value: 15 }],
  totalAmount: 61,
  fromRating: true,
}

test('lists the parts of a calculated fare in order', async () => {
  // The booking fee of 14 is absent although the company has one, as CalculatedFare has no row for
  // it. The rows without a label are the sums that close a charge block.
  expect(await linesOf(whole)).toEqual([
    'Minimum FareUSD 1.00',
    'Base FareUSD 2.00',
    'Distance FareUSD 3.10',
    'Time FareUSD 4.00',
    'Waiting time chargeUSD 5.00',
    'Helper ChargeUSD 6.00',
    'Extra ChargesUSD 7.00',
    'Extra Surge PriceUSD 8.00',
    'AirportUSD 4.00',
    'PetUSD 5.00',
    'USD 9.00',
    'Trip FareUSD 50.00',
    '+ TollsUSD 10.00',
    '+ TaxUSD 11.00',
    'CityUSD 11.00',
    '- Promotional DiscountUSD 12.00',
    '- Additional DiscountUSD 13.00',
    'Card feeUSD 15.00',
    'USD 15.00',
    'Total FareUSD 61.00',
  ])
  // This fare has no multiplier. Its flat price of 8 alone brings the mark.
  await expect.element(surge).toBeVisible()
})

test('lists a meter fare in its own order, without the parts that the meter includes', async () => {
  // The sum of 0 hides the card fee block, even though otherChargesArray still holds a charge.
  expect(await linesOf({ ...whole, calculationMethod: METER, transactionChargesAmount: 0 })).toEqual([
    'Base FareUSD 2.00',
    'Waiting time chargeUSD 5.00',
    'Booking FeeUSD 14.00',
    'AirportUSD 4.00',
    'PetUSD 5.00',
    'USD 9.00',
    'Trip FareUSD 50.00',
    'Extra ChargesUSD 7.00',
    '+ TollsUSD 10.00',
    '+ TaxUSD 11.00',
    '- Promotional DiscountUSD 12.00',
    '- Additional DiscountUSD 13.00',
    'Total FareUSD 61.00',
  ])
  await expect.element(surge).toBeVisible()
})

/**
 * CalculatedFare draws these rows without a condition, so they show USD 0.00 even for an empty
 * fare.
 */
const always = ['Minimum Fare', 'Base Fare', 'Distance Fare', 'Time Fare', 'Extra Charges', 'Trip Fare']

test.each<[string, FareBreakdown, string[]]>([
  ['missing', {}, []],
  [
    '0',
    {
      waitingTimeCharge: 0,
      tolls: 0,
      helperCharge: 0,
      otherExtraChargesAmount: 0,
      addition_discount_amount: 0,
    },
    ['Waiting time charge', '+ Tolls'],
  ],
])('if the charges are %s, it lists only the rows that belong there', async (_what, fare, listed) => {
  const labels = (await linesOf(fare)).map(line => line?.replace(/USD 0.00$/, ''))
  const expected = [...always, '+ Tax', '- Promotional Discount', 'Total Fare', ...listed]
  // Sorted on both sides, because the additional rows stand between the constant ones.
  expect(labels.toSorted()).toEqual(expected.toSorted())
})

// A multiplier of 1.5 brings the mark but no row, because only a flat price has an amount to list.
test.each([
  [1, 0, false, false],
  [1.5, 0, true, false],
  [0, 20, true, true],
])('a surge of %d times and %d more', async (surgeMultiplier, surgeFlatPrice, isMarked, isListed) => {
  const lines = await linesOf({ surgeMultiplier, surgeFlatPrice })
  expect(surge.elements()).toHaveLength(isMarked ? 1 : 0)
  expect(lines.includes('Extra Surge PriceUSD 20.00')).toBe(isListed)
})

test.each<[FareBreakdown, string[]]>([
  [{ totalAmount: '100.10', discount: 5 }, ['Total FareUSD 95.10']],
  [{ totalAmount: 100, discount: 5, fromRating: true }, ['Total FareUSD 100.00']],
  [
    { totalAmount: 100, amountDeductedFromWallet: 30, paymentMode: 2 },
    ['Total FareUSD 100.00', 'Credited to walletUSD 30.00', 'Card AmountUSD 70.00'],
  ],
  [
    { totalAmount: 100, amountDeductedFromWallet: 100 },
    ['Total FareUSD 100.00', 'Credited to walletUSD 100.00'],
  ],
])('ends with the total and how it was paid: %o', async (fare, lines) => {
  // Compares only as many rows from the end as are expected. A needless row for the rest after the
  // wallet would shift them and fail.
  expect((await linesOf(fare)).slice(-lines.length)).toEqual(lines)
})

test.each([
  [1, 'Total FareUSD 10.00EUR 9.00'],
  [undefined, 'Total FareUSD 10.00'],
])('names the total in the second currency for jobs of a known service (%s)', async (tripType, line) => {
  const { session } = store.getState()
  const secondary_company_currency = { currency_code: 'EUR', currency_exchange_rate: '0.9' }
  store.dispatch({ type: RESTORE_SLICES, payload: { session: { ...session, secondary_company_currency } } })
  // The second amount, 10 × 0.9 = 9.00, is inside the row of the total, so textContent joins the
  // two without a space.
  expect(await linesOf({ totalAmount: 10, tripType })).toContain(line)
})

test('as a part of another view it shows that view’s title', async () => {
  await mountAlone(
    <FareBreakdownView totalAmount={12}>
      <Text>Parcel 8</Text>
    </FareBreakdownView>,
  )
  await expect.element(page.getByText('Parcel 8')).toBeVisible()
  await expect.element(page.getByText('USD 12.00')).toBeVisible()
  // Checked last, when the view is known to be on the page. Earlier, a missing heading would prove
  // nothing.
  await expect.element(page.getByRole('heading')).not.toBeInTheDocument()
})
