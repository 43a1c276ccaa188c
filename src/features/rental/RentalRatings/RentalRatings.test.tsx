import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { setUp, showCents } from '#/testing/taxiTrip'
import { RentalRatings } from './RentalRatings'

afterEach(() => vi.restoreAllMocks())

test.each([
  [{ amount: '25' }, 'Cash (USD 0.00)'],
  [{}, '(Cash Payment)'],
])('no cash is asked for until the server has told what the wallet paid: %j', async (part, line) => {
  const replies = [refused(500), part]
  setUp({}, {}, { 'wallet/trip': () => replies.shift(), 'rental/fare': { total_fare: '20.50' } })
  showCents()
  await mountScreen('RentalRatings', RentalRatings, {
    trip: { id: 51, user_id: 9, payment_mode: 1, wallet_id: 3 },
  })
  await expect.element(page.getByText('USD 20.50')).toBeVisible()
  await expect.element(page.getByText('(Cash Payment)')).not.toBeInTheDocument()
  await button('RETRY').click()
  await expect.element(page.getByText(line)).toBeVisible()
})
