/*
 * Checks the screen at the end of a taxi trip, where the driver sees who pays what and rates the
 * rider. The tests mount the real screens, answer the server's calls by path, and read the
 * amounts, the route and the requests sent. Timeouts are faked for every test, so anything on the
 * screen that waits for one moves only when expectSoon advances the clock. Store and config are
 * shared between tests, which is why they are set anew before each one or put back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { TripFare } from '#/config/codes/TripFare'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { TripRecord } from '#/core/records/taxi'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setTripField, store } from '#/core/store/store'
import { FareBreakdownView } from '#/jobs/Fare/FareBreakdownView'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { setOnline } from '#/testing/setOnline'
import { Ratings } from './Ratings'

const CASH = 1
const CARD = 2
const WALLET = 3

/**
 * Taken while the module loads, before a test has changed the store, so each test can start from
 * it.
 */
const { session: freshSession } = store.getState()

const rider = { user_id: 4, user: { first_name: 'Bo', last_name: 'Lind' } }
const ride: TripRecord = { id: 31, trip_number: 'T-31', driver_id: 7, payment_mode: CASH, ...rider }
const withWallet = { ...ride, wallet_id: 9 }

const costs = (fare: TripFare) => ({ 'trip/fare': { fare } })
const fare: TripFare = { trip_final_amount: 24.5 }

/**
 * The breakdown is mounted along with the ratings because some tests move on to it and back.
 */
const open = (trip = ride) =>
  mountStack({ Ratings, FareBreakdownView }, [{ name: 'Ratings', params: { trip } }])

const button = (name: string) => page.getByRole('button', { name, exact: true })
const notice = page.getByRole('alert').filter({ hasText: 'Retry' })
const route = () => NavigationService.getRoute()

/** Like `expect.poll`, but lets half a second pass before each look. */
const expectSoon = <Found,>(look: () => Found) =>
  expect.poll(async () => {
    // Without this step the faked timeouts would never fire, and polling alone would wait in vain.
    await vi.advanceTimersByTimeAsync(500)
    return look()
  })

/** The amounts on the screen, one line each. */
const money = () =>
  page
    .getByRole('list', { name: 'Fare' })
    .getByRole('listitem')
    .elements()
    .map(line => line.textContent)

/**
 * An open dialog is taken as the sign that the screen is blocked by a call.
 */
const isWaiting = () => page.getByRole('dialog').elements().length > 0
const expectReady = () => expectSoon(isWaiting).toBe(false)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const company_config = getDefautDriverConfig()
  company_config.trip_config.decimal = 2
  company_config.trip_config.tip_enabled = 'Y'
  const session = { ...freshSession, token: 'Token 1', company: { company_currency: 'usd' }, company_config }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
  // With no current trip the screen leads home. A test that wants a next trip sets one itself.
  store.dispatch(setTripField('currentTrip', {}))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  // EditionConfig is one shared object, and the last test turns this entry on.
  Object.assign(EditionConfig, { showTaxDetailsInFareBreakdown: false })
})

// The cash line is the total less the wallet's part: 24.30 - 10.10 = 14.20. It disappears when the
// wallet covers everything, also for 30 of 24.5, where a negative amount would result. A refusal
// with 4001 counts as no wallet part, unlike the refusal with 1 in a later test, which leaves the
// part unknown. With a wallet_id of "0" the prepared refusal does no harm, as the wallet is not
// asked.
test.each<[string, TripRecord, number | string, object, string[]]>([
  ['cash', ride, 24.5, {}, ['Cash to CollectUSD 24.50']],
  ['card', { ...withWallet, payment_mode: CARD }, 24.5, {}, ['Credited AmountUSD 24.50']],
  ['wallet', { ...withWallet, payment_mode: WALLET }, 24.5, {}, ['Amount used from WalletUSD 24.50']],
  ['cash, and a wallet that paid nothing', withWallet, 24.5, { amount: 0 }, ['Cash to CollectUSD 24.50']],
  ['cash, and a wallet that names no amount', withWallet, 24.5, {}, ['Cash to CollectUSD 24.50']],
  ['cash, and no wallet', { ...ride, wallet_id: '0' }, 24.5, refused(1), ['Cash to CollectUSD 24.50']],
  ['cash, and a wallet without a part', withWallet, 24.5, refused(4001), ['Cash to CollectUSD 24.50']],
  [
    'cash besides a part from the wallet, with amounts as texts',
    withWallet,
    '24.30',
    { amount: '10.10' },
    ['Amount used from WalletUSD 10.10', 'Cash to CollectUSD 14.20'],
  ],
  ['more than all from the wallet', withWallet, 24.5, { amount: 30 }, ['Amount used from WalletUSD 30.00']],
  ['all from the wallet', withWallet, 24.5, { amount: 24.5 }, ['Amount used from WalletUSD 24.50']],
])('says who pays what: %s', async (_way, trip, total, wallet, lines) => {
  const { asked } = answerByPath({ ...costs({ trip_final_amount: total }), 'wallet/trip': wallet })
  await open(trip)
  await expectSoon(money).toEqual([...lines, `Total Trip AmountUSD ${Number(total).toFixed(2)}`])
  await expectReady()
  expect(asked('trip/fare')).toEqual([{ trip_id: '31' }])
  // The wallet's part matters only beside cash. For a card or wallet payment the whole total goes
  // on one line, so no second call is expected.
  const asksWallet = trip.wallet_id === 9 && trip.payment_mode === CASH
  expect(asked('wallet/trip')).toEqual(asksWallet ? [{ trip_id: '31', user_id: '4', wallet_id: '9' }] : [])
})

test.each([
  ['a refused call', refused(1, 'Try later')],
  ['a fare without a total', { fare: {} }],
])('after %s no amount shows, and the driver can retry', async (_failure, failure) => {
  // The test keeps this object and changes an entry later, relying on answerByPath to look the
  // answer up at the time of each call.
  const answers: Record<string, object> = { 'trip/fare': failure }
  answerByPath(answers)
  await open()
  await expect.element(notice).toHaveTextContent('Cash to CollectTotal Trip Amount: Something went wrong')
  // A fare without a total must not show up as 0, which the driver could take for nothing to
  // collect.
  expect(money()).toEqual([])
  await expect.element(page.getByText(/USD/)).not.toBeInTheDocument()

  answers['trip/fare'] = { fare }
  await button('RETRY').click()
  await expectSoon(money).toEqual(['Cash to CollectUSD 24.50', 'Total Trip AmountUSD 24.50'])
  await expect.element(notice).not.toBeInTheDocument()
})

test("as long as the wallet's part is not known, no cash to collect shows, and the driver can retry", async () => {
  const answers: Record<string, object> = { ...costs(fare), 'wallet/trip': refused(1) }
  const { asked } = answerByPath(answers)
  await open(withWallet)
  // The total is known and may show, but the cash line has to wait: showing 24.50 would ask the
  // rider for money that the wallet may have paid.
  await expectSoon(money).toEqual(['Total Trip AmountUSD 24.50'])
  await expect
    .element(notice)
    .toHaveTextContent('Cash to CollectAmount used from Wallet: Something went wrong')

  answers['wallet/trip'] = { amount: 20 }
  await button('RETRY').click()
  // 24.5 less the 20 from the wallet leaves 4.50 in cash.
  await expectSoon(money).toContain('Cash to CollectUSD 4.50')
  // Retrying asks only for the part that is still unread, so the fare is not requested a second
  // time.
  expect(asked('trip/fare')).toHaveLength(1)
})

test.each(['trip/fare', 'wallet/trip'])('a lost reply to %s is asked for again by itself', async path => {
  const answers: Record<string, object> = { ...costs(fare), 'wallet/trip': { amount: 20 } }
  const answer = answers[path] ?? {}
  answers[path] = lost
  // Offline before the screen opens, so the lost reply is not asked for again until the test wants
  // it.
  setOnline(false)
  answerByPath(answers)
  await open(withWallet)
  await expectSoon(() => notice.elements()).toHaveLength(1)

  // The real answer must be in place before the phone is online again, because that alone triggers
  // the new call; no button is pressed here.
  answers[path] = answer
  setOnline(true)
  await expectSoon(money).toContain('Cash to CollectUSD 4.50')
  await expect.element(notice).not.toBeInTheDocument()
})

test('nothing moves on the screen when the amount arrives', async () => {
  // The fare stays pending until resolve is called, which gives time to measure the screen before
  // and after it arrives.
  const { promise, resolve } = createAnswer()
  answerByPath({ 'trip/fare': () => promise })
  await open()
  const stars = page.getByRole('radio', { name: '5' })
  await expect.element(stars).toBeVisible()
  await expect.element(button('RATE RIDER')).toBeDisabled()
  // The button is disabled while the fare is asked for, yet no dialog covers the screen, so the
  // stars are within reach at once.
  expect(isWaiting()).toBe(false)
  const { y } = stars.element().getBoundingClientRect()
  resolve({ fare })
  await expectSoon(money).toHaveLength(2)
  await expect.element(button('RATE RIDER')).toBeEnabled()
  // Less than two pixels of difference are allowed, so the space for the money must be held before
  // the amounts are there.
  expect(Math.abs(stars.element().getBoundingClientRect().y - y)).toBeLessThan(2)
})

// All three ways end at home. A rating that the server refuses must not keep the driver on the
// screen, and no stars means that no rating is sent.
test.each([
  ['after its stars', 4, {}, 'Home', { screen: 'MainHome' }],
  ['though the rating fails', 2, refused(1), 'Home', { screen: 'MainHome' }],
  ['unrated', 0, {}, 'Home', { screen: 'MainHome' }],
])('leads on %s', async (_how, stars, answer, name, params) => {
  const { sent } = answerByPath({ ...costs(fare), 'trip/rating': answer })
  await open()
  await expectReady()
  if (stars) {
    await page.getByRole('radio', { name: String(stars) }).click()
    await page.getByLabelText("How's your experience").fill('Kind')
  }
  await button('RATE RIDER').click()
  await expect.poll(route).toMatchObject({ name, params })
  // The rating goes from the trip's driver_id, 7, to its user_id, 4.
  const rating = { trip_id: 31, trip_type: 1, from_user_id: 7, to_user_id: 4, rate: stars, review: 'Kind' }
  expect(sent('trip/rating')).toEqual(stars ? [rating] : [])
})

test.each(['RATE RIDER', 'Close'])('"%s" leads to the next trip if there is one', async name => {
  answerByPath(costs(fare))
  await open()
  await expectReady()
  // Set only once the screen is open, so the next trip has to be read when the button is pressed
  // and not when the screen mounts.
  store.dispatch(setTripField('currentTrip', { id: 32, status: 3, type: 1 }))
  await button(name).click()
  await expect.poll(route).toMatchObject({ name: 'OnTrip', params: { trip: { id: 32 } } })
})

test('the stars and the review are still there when the screen opens again', async () => {
  answerByPath(costs(fare))
  // openWorkOrHome finds its way back to this screen through the stored job end.
  store.dispatch(setTripField('jobEnd', { type: 1, trip: ride }))
  await open()
  await expectReady()
  const stars = page.getByRole('radio', { name: '4' })
  await stars.click()
  await page.getByRole('textbox').fill('Kind')
  NavigationService.reset('Splash')
  // The first screen must be gone, or its own state could still hold the stars and the test would
  // prove nothing.
  await expect.element(stars).not.toBeInTheDocument()
  openWorkOrHome()
  await expect.element(stars).toBeChecked()
  await expect.element(page.getByRole('textbox')).toHaveValue('Kind')
  // The setup before each test does not reset this field, so it would stay for the tests that
  // follow.
  store.dispatch(setTripField('jobEnd', undefined))
})

test('a request that comes while the rating is sent stays open', async () => {
  const { promise, resolve } = createAnswer()
  answerByPath({ ...costs(fare), 'trip/rating': () => promise })
  await open()
  await expectReady()
  await page.getByRole('radio', { name: '5' }).click()
  await button('RATE RIDER').click()
  await expect.poll(isWaiting).toBe(true)
  // The route changes while the rating is still pending. Its late reply must close the dialog but
  // no longer lead anywhere, or the driver would lose the new request.
  NavigationService.reset('NewRequestScreen', { body: {} })
  resolve({})
  await expect.poll(isWaiting).toBe(false)
  expect(route()?.name).toBe('NewRequestScreen')
})

/**
 * A promise runs its executor at once, so resolve is already the real function when it is
 * returned. The empty function only gives the variable a value for the type check.
 */
function createAnswer() {
  let resolve: (answer: object) => void = () => {}
  const promise = new Promise<object>(settle => {
    resolve = settle
  })
  return { promise, resolve }
}

test('the back button returns from the breakdown, then leads home', async () => {
  answerByPath(costs(fare))
  await open()
  await expectReady()
  await button('Fare breakdown').click()
  await expect.poll(() => route()?.name).toBe('FareBreakdownView')
  // The Escape key plays the back button in the browser.
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => route()?.name).toBe('Ratings')
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => route()?.name).toBe('Home')
})

// The discounts make 1.50 + 2.25 = 3.75. The card fee is marked as a transaction charge and left
// out of the list and its sum, so 2.10 + 1.20 = 3.30 remains; closeTo allows for the rounding of
// floating point sums.
test('the breakdown gets the fare with sorted charges, the sum of the discounts, and the taxes', async () => {
  Object.assign(EditionConfig, { showTaxDetailsInFareBreakdown: true })
  answerByPath({
    ...costs({
      trip_final_amount: 30,
      discount: '1.50',
      promocode_discount: '2.25',
      surge_fare: 3,
      other_charges: [
        { title: 'Airport', value: '2.10' },
        { title: 'Card fee', value: 9, transaction_charge: 'Y' },
        { title: 'Pet', value: '1.20', transaction_charge: 'N' },
      ],
    }),
    'trip/tax/31': { tax: [{ title: 'City', tax_amount: 1.2 }] },
  })
  await open()
  await expectReady()
  // The line with the total opens the breakdown too, not just its button.
  await page.getByText('Total Trip Amount').click()
  await expect.poll(route).toMatchObject({
    name: 'FareBreakdownView',
    params: {
      fromRating: true,
      totalAmount: 30,
      discount: 3.75,
      surgeMultiplier: 1,
      waitingTimeCharge: 0,
      otherChargesArray: [],
      otherExtraChargesArray: [{ title: 'Airport' }, { title: 'Pet' }],
      otherExtraChargesAmount: expect.closeTo(3.3),
      taxDetailsList: [{ name: 'City', value: 1.2 }],
      amountDeductedFromWallet: 0,
    },
  })
})
