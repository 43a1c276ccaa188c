/*
 * Drives the earnings screens in a real browser against replies made up by path, and checks what
 * the driver sees and what the server was asked. Most tests follow one path: sign in with
 * `driverOf`, set the replies, mount the screen, then act and wait. The sign-in and the replies
 * come before mounting because screens start loading as soon as they are drawn. Since loading
 * takes time, expectations on the page are mostly polled or retried rather than read once.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setTripField, store } from '#/core/store/store'
import { answerByPath, refused } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { Elsewhere, mountScreen, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { configOf, signIn } from '#/testing/session'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { EarningsMain } from './EarningsMain/EarningsMain'
import { LineChart } from './EarningsMain/LineChart'
import { IncentiveList } from './Incentives/IncentiveList'
import { ReferandEarn } from './Referral/ReferandEarn'
import { RedeemPoints } from './Rewards/RedeemPoints'
import { RewardHistoryDetails } from './Rewards/RewardHistoryDetails'
import { Rewards } from './Rewards/Rewards'
import { SummaryMain } from './SummaryMain/SummaryMain'

// Replaces the phone's own count of online time with a fixed one: 3725 seconds are 1 hour, 2
// minutes and 5 seconds, shown as "1h : 2m".
vi.mock('#/core/hours/OnlineHoursStore', () => ({
  OnlineHoursStore: { getTodayOnlineHours: async () => 3725 },
}))

// Puts back methods that a test has spied on, such as `ProgressDialog.hide`. The store is not
// reset here.
afterEach(() => vi.restoreAllMocks())

/**
 * Signs in a driver with these services active, in the order given. The order matters to screens
 * that start with the first service.
 */
function driverOf(...services: number[]): void {
  // The decimals are set before signing in, and give amounts such as "USD 45.00" that the patterns
  // below rely on.
  const company_config = configOf()
  company_config.trip_config.decimal = 2
  signIn({
    activeServices: services.map(service_type_id => ({ service_type_id })),
    company: { company_uuid: 'own', company_currency: 'USD' },
    company_config,
  })
}

/**
 * The same text may stand in several places, so the first match will do.
 */
const expectText = (text: string | RegExp) => expect.element(page.getByText(text).first()).toBeVisible()
/**
 * The name of a job's row starts with its way of payment, which tells it from other buttons.
 */
const rows = button(/^(Cash|Card|Wallet)/)
/**
 * Each list in the table below has a single row. The last match therefore belongs to the weekly
 * tab once that is open, even if today's row is still on the page.
 */
const expectRow = (text: RegExp) => expect.element(rows.last()).toHaveTextContent(text)

/**
 * The charge of 5 makes the two tabs differ for a card payment: 45 today, 50 in the week. In cash
 * both read 50.
 */
const parcel = (payment_mode: number, parcel_status: number) => ({
  payment_mode,
  parcel_status,
  fare_info: { final_parcel_fare: 50, other_charges: [{ schedule_charges: 'Y', value: 5 }] },
})

// Each case gives a name, the service, the server's row, and the patterns for today and for the
// week. The cargo row has no payment mode and must still read "Cash", with a plus for its wallet.
// The rental's pattern leaves the last digit of the day open, as noon UTC may fall on another date
// where the test runs.
test.each([
  ['a parcel paid by card', 8, parcel(2, 18), /^CardUSD 45\.00Returned$/, /USD 50\.00/],
  ['a parcel paid in cash', 8, parcel(1, 19), /^CashUSD 50\.00Replaced$/, /USD 50\.00/],
  [
    'cargo paid partly from a wallet',
    9,
    { cargo_status: 12, payment_info: { wallet_id: 3 } },
    /^Cash\+.*Cancelled$/,
    /^Cash\+/,
  ],
  [
    'a rental',
    2,
    { trip_fare: 20, status: 8, trip_request_time: 1_718_193_600 },
    /USD 20\.00\w+, Jun 1\d,.*Completed$/,
    /Jun 1\d/,
  ],
  [
    'an order on its way',
    7,
    { fare_details: { total_amount: 9 }, delivery_status: 6 },
    /USD 9\.00Processing$/,
    /Processing$/,
  ],
  // No delivery status tells that the vendor has called an order off.
  [
    'an order that the vendor has called off',
    7,
    { fare_details: { total_amount: 9 }, delivery_status: 2, vendor_status: 4 },
    /Cancelled$/,
    /Cancelled$/,
  ],
  [
    'an order that the vendor has not answered in time',
    7,
    { fare_details: { total_amount: 9 }, delivery_status: 4, vendor_status: '5' },
    /Cancelled$/,
    /Cancelled$/,
  ],
])('the summaries read %s', async (_, service, row, today, weekly) => {
  driverOf(service)
  // Empty totals make the online time of the week 0, while today's comes from the phone.
  answerByPath({ earning: {}, history: { history: [row], is_last: 'Y' } })
  await mountScreen('SummaryMain', SummaryMain)
  await expectRow(today)
  await expectText('1h : 2m')
  await page.getByRole('tab', { name: 'WEEKLY' }).click()
  // Waiting for this first shows that the weekly tab has been drawn. Otherwise today's row could
  // satisfy the weekly pattern.
  await expectText('0h : 0m')
  await expectRow(weekly)
})

test("today's jobs are loaded up to this moment, even if the phone's clock is slow", async () => {
  driverOf(1)
  const minutes = 20
  // A negative value puts the phone behind the server, here by 20 minutes.
  store.dispatch(setTripField('clockAhead', -minutes * 60_000))
  const server = answerByPath({ earning: {}, history: { history: [], is_last: 'Y' } })
  await mountScreen('SummaryMain', SummaryMain)
  await expect.poll(() => server.asked('history')).toHaveLength(1)
  // `end_date` is in seconds, so the phone's milliseconds are divided by 1000. The difference is
  // about 1200 seconds, and rounding to minutes absorbs the time the test itself takes.
  const ahead = Number(server.asked('history')[0]?.end_date) - Date.now() / 1000
  expect(Math.round(ahead / 60)).toBe(minutes)
  // The store is shared with the tests that follow, so the shift is taken out again.
  store.dispatch(setTripField('clockAhead', undefined))
})

test('after a short page that is not the last the next one is loaded, and can be retried if it fails', async () => {
  driverOf(1)
  // One reply for each request, in order: a short page, a failure, and the last page for the
  // retry.
  const pages = [
    { history: [{ trip_request_id: 1 }], is_last: 'N' },
    refused(9, 'Busy'),
    { history: [{ trip_request_id: 2 }], is_last: 'Y' },
  ]
  const server = answerByPath({ earning: {}, history: () => pages.shift() })
  await mountScreen('SummaryMain', SummaryMain)
  await expect.element(toast).toHaveTextContent('Busy')
  await button('RETRY').click()
  await expect.poll(() => rows.all().length).toBe(2)
  // The offset moves on by the page size of 10, not by the one row received, and the retry repeats
  // the offset that failed.
  expect(server.asked('history').map(({ start }) => start)).toEqual(['0', '10', '10'])
})

test('another service loads its own figures, and a late reply for the service before it is ignored', async () => {
  driverOf(1, 2)
  // Holds the resolver of the first service's totals, so that the test decides when that reply
  // arrives.
  let answerLate = (_: object) => {}
  const server = answerByPath({
    earning_summary: {},
    'v3.2/driver/earning': () =>
      new Promise<object>(resolve => {
        answerLate = resolve
      }),
    'v3.1/driver/earning': { total_earning: 70, total_rides: 3, total_online_time: 90_000 },
  })
  await mountScreen('EarningsMain', EarningsMain)
  await expect.poll(() => server.asked('earning_summary')).toHaveLength(1)
  await button(/^Service Type/).click()
  await page.getByRole('menuitem', { name: 'Rental' }).click()
  // 90,000 seconds are 25 hours. Seeing them proves that the rental's totals are in before the
  // older reply is let go.
  await expectText('25h : 0m')
  answerLate({ total_earning: 11 })
  await page.getByRole('tab', { name: 'MONTHLY' }).click()
  // The late 11 must not have replaced the 70.
  await expect.poll(() => page.getByText('USD 70.00').all().length).toBe(2)
  // Each pair is service and chart period. Changing the service asks for the same period again,
  // and opening the monthly tab asks only for the new one.
  expect(server.asked('earning_summary').map(call => `${call.service_type}/${call.data_type}`)).toEqual([
    '1/2',
    '2/2',
    '2/3',
  ])
})

test.each([
  [31, '', false],
  [31, 'Week of June ', false],
  [53, 'Week ', true],
  [1, 'Monday ', true],
])('%i labels of a chart stay inside it and apart', async (length, word, isSlanted) => {
  const points = Array.from({ length }, (_, index) => [`${word}${index + 1}`, index * 333] as const)
  const { container } = await render(
    <LineChart {...{ points, isSlanted }} name="Chart" write={String} width={320} height={300} />,
  )
  const labels = [...container.querySelectorAll('text[transform]')].map(label =>
    label.getBoundingClientRect(),
  )
  const frame = page.getByRole('img').element().getBoundingClientRect()
  // Without this, a chart that drew no labels would pass, since the loop below would check
  // nothing.
  expect(labels.length).toBeGreaterThan(0)
  labels.forEach(({ left, right, bottom }, index) => {
    // The smallest of the three distances to the frame is negative as soon as a label sticks out
    // on the left, on the right or at the bottom.
    expect(Math.min(left - frame.left, frame.right - right, frame.bottom - bottom)).toBeGreaterThanOrEqual(0)
    // Slanted labels lie side by side, and need as much space between them as their letters are high.
    const before = labels[index - 1]?.right ?? Number.NEGATIVE_INFINITY
    expect(isSlanted ? right - before - 20 : left - before).toBeGreaterThan(0)
  })
})

test('incentives are those of the first service, and figures that could not be loaded show as 0', async () => {
  // The screen is opened with service 1, yet the request must carry 8, the driver's first active
  // service.
  driverOf(8)
  const server = answerByPath({
    ongoing: {},
    achieved: { list: ['null', '{', undefined].map(target_json => ({ target_json })) },
  })
  await mountScreen('IncentiveList', IncentiveList, { service_type: 1 })
  await expectText('No active incentives')
  await page.getByRole('tab', { name: 'Achieved' }).click()
  await expect.poll(() => page.getByText('0%', { exact: true }).all().length).toBe(6)
  expect(server.asked('ongoing')).toEqual([{ driver_id: '7', service_type: '8' }])
})

test.each([
  [
    'ReferandEarn',
    ReferandEarn,
    { referral_code: 'A1', referral_program_id: 4 },
    /Refer & Earn feature is not/,
  ],
  ['Rewards', Rewards, { reward_program: null }, /Reward feature is not/],
] as const)('%s says so when there is no program', async (name, screen, reply, notice) => {
  driverOf(1)
  answerByPath({ '/': reply })
  await mountScreen(name, screen)
  await expectText(notice)
})

// When the exchange gets no reply, the balance decides. From 120 points, 20 spent must leave 100;
// if 120 are still there, nothing was redeemed.
test.each([
  [20, 100, 'Successfully 20 points redeemed.'],
  [20, 120, 'Something went wrong'],
  // Some platforms leave out a balance of 0.
  [120, undefined, 'Successfully 120 points redeemed.'],
])('a redeem of %i of 120 points without a reply, and %s left, reads "%s"', async (spent, ponits, text) => {
  driverOf(1)
  answerByPath({
    redeem_spend: {},
    user_reward: { user_reward: { ponits } },
    redeem: () => Promise.reject(new TypeError('Failed to fetch')),
  })
  await mountScreen('RedeemPoints', RedeemPoints, { rewardProgramId: 'p', activePoints: 120 })
  await page.getByLabelText('Enter Points').fill(String(spent))
  await button('REDEEM').click()
  await expect.element(toast).toHaveTextContent(text)
})

test.each([
  ['opens', { trip_request_id: 7 }, ['RewardHistoryDetails', 'TripDetail']],
  ['does not open if the server no longer has it', undefined, ['RewardHistoryDetails']],
])('the trip of a reward %s', async (_what, trip, routes) => {
  driverOf(1)
  answerByPath({ 'trip/view': trip })
  const item = { _id: 'a1', reward_action: '2', reward_action_id: 7 }
  await mountStack({ RewardHistoryDetails, TripDetail: Elsewhere }, [
    { name: 'RewardHistoryDetails', params: { item } },
  ])
  // Set after mounting, so that only calls caused by the tap are counted.
  const hide = vi.spyOn(ProgressDialog, 'hide')
  await button('View Trip Details').click()
  // The end of the progress dialog marks that the answer has been dealt with. Checking the routes
  // earlier would prove nothing in the case where no screen opens.
  await expect.poll(() => hide.mock.calls).toHaveLength(1)
  await expect.poll(openRoutes).toEqual(routes)
})

test('points show their worth while they are typed, and only a number that the server takes is exchanged', async () => {
  driverOf(1)
  const onRedeemed = vi.fn()
  // Used up in order by the two attempts that reach the server: 120 is refused, then 007 is
  // accepted.
  const replies = [refused(9, 'Not now'), {}]
  const server = answerByPath({
    redeem_spend: { cashback: 0.5, minimum_redeem_point: 7 },
    redeem: () => replies.shift(),
  })
  await mountScreen('RedeemPoints', RedeemPoints, { rewardProgramId: 'p', activePoints: 120, onRedeemed })
  const field = page.getByLabelText('Enter Points')
  // At a cashback of 0.5, 10 points are worth 5.00.
  await expectText('10 points = USD 5.00')
  await field.fill('0')
  await expectText(/^0 points = USD 0\.00/)
  await expect.element(button('REDEEM')).toBeDisabled()

  for (const [text, answer] of [
    ['7.5', 'Please enter valid redeem points'],
    ['6', 'more than or equals 7 points'],
    ['121', 'can not be more than active points'],
    ['120', 'Not now'],
    ['007', 'Successfully 007 points redeemed.'],
  ] as const) {
    // Checked before each attempt, so a callback after any refused one is caught.
    expect(onRedeemed).not.toHaveBeenCalled()
    await field.fill(text)
    await userEvent.keyboard('{Enter}')
    await expect.element(toast).toHaveTextContent(answer)
  }
  // Only two of the five entries were sent, and 007 went out as the number 7. Bodies without
  // `redeem_points` are dropped from the list.
  expect(server.sent('redeem').flatMap(body => body?.redeem_points ?? [])).toEqual([120, 7])
  expect(onRedeemed).toHaveBeenCalledOnce()
})
