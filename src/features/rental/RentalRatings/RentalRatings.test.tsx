/*
 * Checks what the end of a rental shows when the fare or the wallet's part cannot be read at
 * first. The server's answers are set by path, the screen is mounted, and a second attempt must
 * then lead to the right sum to collect.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { lost, refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { setOnline } from '#/testing/setOnline'
import { setUp, showCents } from '#/testing/taxiTrip'
import { RentalRatings } from './RentalRatings'

const trip = { id: 51, user_id: 9, payment_mode: 1, wallet_id: 3 }

afterEach(() => vi.restoreAllMocks())

// A wallet part of 25 covers more than the fare of 20.50, so the cash left is 0.00 and not
// negative. Without an amount the whole fare is paid in cash.
test.each([
  [{ amount: '25' }, 'Cash (USD 0.00)'],
  [{}, '(Cash Payment)'],
])('no cash is asked for until the server has told what the wallet paid: %j', async (part, line) => {
  // Each request takes the next reply: the first is refused, the one after RETRY succeeds.
  const replies = [refused(500), part]
  setUp({}, {}, { 'wallet/trip': () => replies.shift(), 'rental/fare': { total_fare: '20.50' } })
  showCents()
  await mountScreen('RentalRatings', RentalRatings, { trip })
  await expect.element(page.getByText('USD 20.50')).toBeVisible()
  await expect.element(page.getByText('(Cash Payment)')).not.toBeInTheDocument()
  await button('RETRY').click()
  await expect.element(page.getByText(line)).toBeVisible()
})

test.each(['rental/fare', 'wallet/trip'])('a lost reply to %s is asked for again by itself', async path => {
  const answers: Record<string, object> = {
    'rental/fare': { total_fare: '20.50' },
    'wallet/trip': { amount: 20 },
  }
  // The flag is read at each request, so the same path can fail first and answer later.
  let isLost = true
  setUp({}, {}, { ...answers, [path]: () => (isLost ? lost() : answers[path]) })
  showCents()
  await mountScreen('RentalRatings', RentalRatings, { trip })
  await expect.element(button('RETRY')).toBeVisible()
  // The phone goes offline and back online without a tap on RETRY. The flag changes in between, so
  // that the request sent on reconnecting finds an answer. Then 20.50 less 20 leaves 0.50.
  setOnline(false)
  isLost = false
  setOnline(true)
  await expect.element(page.getByText('Cash (USD 0.50)')).toBeVisible()
  await expect.element(button('RETRY')).not.toBeInTheDocument()
})
