import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { Service } from '#/config/codes/services'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { mountAlone } from '#/testing/mount'
import { ViewTolls } from './ViewTolls'

const SECONDS = 1_790_000_000

const rows = {
  tolls: [
    { created_date: SECONDS, trip_tolls_amount: 4, tolls_amount: 9 },
    { created_date: SECONDS * 1000, tolls_amount: '5' },
    { created_date: SECONDS },
  ],
}
const rental = { added_tolls: [{ date_time: SECONDS, amount: 6 }] }

async function mount(tripType: unknown) {
  const server = answerByPath({ 'rental/tolls': rental, tolls: rows })
  const params = { tripId: 51, tripType: tripType as Service }
  await mountAlone(<ViewTolls route={{ params }} />)
  await expect.poll(() => page.getByRole('listitem').elements().length).toBeGreaterThan(0)
  const lines = page
    .getByRole('listitem')
    .elements()
    .map(line => line.textContent)
  return { lines, asked: server.asked('/tolls') }
}

afterEach(() => vi.restoreAllMocks())

test.each([
  [undefined, 'trip_request_id', ['USD 4', 'USD 5', 'USD 0.00']],
  // A service is only recognised by a number.
  ['2', 'trip_request_id', ['USD 4', 'USD 5', 'USD 0.00']],
  [2, 'trip_id', ['USD 6']],
  [8, 'parcel_id', ['USD 4', 'USD 5', 'USD 0.00']],
  [9, 'cargo_id', ['USD 4', 'USD 5', 'USD 0.00']],
])('for service %j the server is asked for the tolls by %s', async (tripType, field, amounts) => {
  store.dispatch(setSessionField('company', { company_currency: 'usd' }))
  const { lines, asked } = await mount(tripType)
  expect(asked).toEqual([{ [field]: '51' }])
  const [date] = lines[0]?.split('USD') ?? []
  expect(date).toMatch(/Sep 2\d \d\d:\d\d [AP]M$/)
  expect(lines).toEqual(amounts.map(amount => date + amount))
})

test('an amount in the second currency stands under the first one', async () => {
  store.dispatch(
    setSessionField('secondary_company_currency', { currency_code: 'eur', currency_exchange_rate: 2 }),
  )
  const { lines } = await mount(2)
  store.dispatch(setSessionField('secondary_company_currency', undefined))
  expect(lines[0]).toMatch(/USD 6EUR 12$/)
})
