import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { Service } from '#/config/codes/services'
import { dropNotes, note, notesOf } from '#/core/store/jobNotes'
import { pStore, setSessionField, store } from '#/core/store/store'
import { addToll, settleTolls } from '#/live/fare/tolls'
import { holdJob } from '#/live/inHand/heldJobs'
import { answerByPath, refused } from '#/testing/answerByPath'
import { mountAlone } from '#/testing/mount'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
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
    await expect.poll(() => notesOf({ type: 1, id: 51 }).sentTolls).toMatchObject({ '4.00': { booked } })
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
  expect(saved).toMatchObject([{ '4.00': { booked: 0, isInDoubt: true } }])
  await expect.poll(() => sent('tolls')).toHaveLength(1)
})

const MINUTE = 60_000
const end = {
  time: Date.now(),
  place: { latitude: 1, longitude: 2 },
  stops: [],
  distance: 1,
  pickUpDistance: 0,
  waited: 0,
}

type Doubt = { listed: number; age: number; end?: typeof end; isRefused?: boolean }
type Outcome = { looks: number; posts: number; booked: number; isInDoubt?: boolean }

test.each<[string, Doubt, Outcome]>([
  ['is not sent again if the server has it', { listed: 2, age: MINUTE }, { looks: 1, posts: 0, booked: 2 }],
  ['is sent again if it was lost', { listed: 1, age: MINUTE }, { looks: 1, posts: 1, booked: 2 }],
  [
    'is not sent again while a slow server may still book it',
    { listed: 1, age: 15_000 },
    { looks: 2, posts: 0, booked: 1, isInDoubt: true },
  ],
  [
    'is sent again sooner once the driver has ended the job',
    { listed: 1, age: 15_000, end },
    { looks: 1, posts: 1, booked: 2 },
  ],
  [
    'is given up if the server refuses it',
    { listed: 1, age: MINUTE, isRefused: true },
    { looks: 1, posts: 1, booked: 1 },
  ],
])('a toll of an earlier page %s', async (what, { listed, age, isRefused, ...ended }, outcome) => {
  const job = { type: 1, id: what }
  const tolls = Array.from({ length: listed }, () => ({ trip_tolls_amount: '4' }))
  const isPost = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'POST'
  const { sent } = answerByPath({ tolls: () => (isPost() && isRefused ? refused(1234) : { tolls }) })
  holdJob({ ...job, status: 5 })
  const toll = { driver_id: 7, amount: '4', latitude: 1, longitude: 2 }
  const sentTolls = { '4.00': { booked: 1, isInDoubt: true, toll, time: Date.now() - age } }
  note(job, { sentTolls, ...ended })
  settleTolls(job)
  // What is under way already is not done twice.
  settleTolls(job)
  const found = () => {
    const { booked = 0, isInDoubt } = notesOf(job).sentTolls?.['4.00'] ?? {}
    const posts = sent('tolls').filter(Boolean).length
    return { looks: sent('tolls').length - posts, posts, booked, isInDoubt }
  }
  await expect.poll(found, { timeout: 4000 }).toEqual(outcome)
  dropNotes(job)
})

test('a toll that is booked after the end of its job is not announced', async () => {
  const job = { type: 1, id: 54 } as const
  let answer = () => {}
  const { sent } = answerByPath({
    tolls: () =>
      new Promise(resolve => {
        answer = () => resolve({})
      }),
  })
  store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
  await render(<Snackbar />)
  const added = addToll({ ...job, driverId: 7 }, '4')
  await expect.poll(() => sent('tolls')).toHaveLength(1)
  dropNotes(job)
  answer()
  await added
  expect(page.getByText('Tolls added sucessfully').query()).toBeNull()
  expect(notesOf(job)).toEqual({})
})
