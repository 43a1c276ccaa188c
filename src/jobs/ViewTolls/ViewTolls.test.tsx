import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { Service } from '#/config/codes/services'
import { note, notesOf } from '#/core/store/jobNotes'
import { pStore, setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { mountAlone } from '#/testing/mount'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { addToll } from './tolls'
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

test('the driver is told if a toll cannot be sent because his position is unknown', async () => {
  const { sent } = answerByPath({ tolls: {} })
  store.dispatch(setSessionField('current_location', undefined))
  await render(<Snackbar />)
  addToll({ type: 1, id: 51, driverId: 7 }, '4')
  await expect.element(page.getByText(/^Can't locate you/)).toBeVisible()
  expect(sent('tolls')).toEqual([])
})

test.each([
  ['Yes', 1, 2],
  ['No', 0, 1],
])(
  'if a toll in doubt was booked, "%s" to a second one of the same amount sends %i',
  async (name, posts, booked) => {
    const { sent } = answerByPath({ tolls: { tolls: [{ trip_tolls_amount: 4 }] } })
    store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
    note({ type: 1, id: 51 }, { sentTolls: { '4.00': { booked: 0, isInDoubt: true } } })
    await render(<AlertDialog onRef={AlertDialog.register} />)
    addToll({ type: 1, id: 51, driverId: 7 }, '4')
    await page.getByRole('button', { name }).click()
    await expect.poll(() => notesOf({ type: 1, id: 51 }).sentTolls).toEqual({ '4.00': { booked } })
    expect(sent('tolls').filter(Boolean)).toHaveLength(posts)
  },
)

test('if the page closes while a toll is being sent, the next page knows that the toll is in doubt', async () => {
  const save = vi.spyOn(pStore, 'flush')
  const saved: unknown[] = []
  save.mockImplementation(async () => {
    saved.push(notesOf({ type: 1, id: 52 }).sentTolls)
  })
  const { sent } = answerByPath({ tolls: () => new Promise(() => {}) })
  store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
  addToll({ type: 1, id: 52, driverId: 7 }, '4')
  expect(saved).toEqual([{ '4.00': { booked: 0, isInDoubt: true } }])
  await expect.poll(() => sent('tolls')).toHaveLength(1)
})
