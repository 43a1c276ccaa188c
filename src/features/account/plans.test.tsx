import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { openRoutes } from '#/testing/openRoutes'
import { shortenWait } from '#/testing/shortWait'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { isExpired } from './planRules'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

const ASSIGNED = { title: 'Subscriptions', message: 'Subscription Assigned Successfully' }

afterEach(() => {
  vi.useRealTimers()
  vi.mocked(sendNotification).mockClear()
  vi.restoreAllMocks()
})

const session = {
  activeServices: [{ service_type_id: 1, primary_vehicle_type_id: '5' }, { service_type_id: 7 }],
}
const percent = (vehicle_type_id: number, value: number) => ({ vehicle_type_id, value_type: 1, value })
const nineToday = new Date(2030, 4, 10, 9).getTime() / 1000

test.each([
  [30, nineToday, new Date(2030, 4, 10, 8, 59), false],
  [30, nineToday, new Date(2030, 4, 10, 23, 59), false],
  [30, nineToday, new Date(2030, 4, 11), true],
  [30, undefined, new Date(2030, 4, 10), true],
  [-1, -1, new Date(2030, 4, 10), false],
  [0, nineToday, new Date(2031, 0, 1), false],
])(
  'a plan of %i days that ends at %s has, on %s, expired: %s',
  (duration_in_days, end_date, now, expired) => {
    vi.setSystemTime(now)
    expect(isExpired({ duration_in_days }, { end_date })).toBe(expired)
  },
)

test.each([
  [{}, {}, 'No Subscription Assigned', ['SUBSCRIBE NOW']],
  [
    { commission_id: 3, auto_renew: true },
    {},
    'Expired or Removed',
    ['RENEW SUBSCRIPTION', 'STOP AUTO RENEW'],
  ],
  [{ commission_id: 3, end_date: 5 }, { duration_in_days: 30 }, 'Expired or Removed', ['RENEW SUBSCRIPTION']],
  [
    { commission_id: 3, num_of_completed_rides: 15 },
    { duration_in_days: 0, number_of_rides: 12 },
    /^0 rides$/,
    [],
  ],
  [{ commission_id: 3 }, undefined, 'Something went wrong', ['RETRY']],
])('the assignment %j with the plan %j shows %s', async (assign, detail, text, buttons) => {
  answerByPath({ assign, detail })
  await openScreen('MySucscriptionDetail', undefined, session)
  await expect.element(page.getByText(text).first()).toBeVisible()
  const shown = button(/^[A-Z ]+$/).elements()
  expect(shown.map(({ textContent }) => textContent)).toEqual(buttons)
  await expect.element(page.getByRole('tab')).not.toBeInTheDocument()
})

test("the list states the commission of the driver's own vehicle type, and no renewal without an end", async () => {
  const plan = { auto_renew: true, number_of_rides: 10, commission_value: [percent(3, 20), percent(5, 12.5)] }
  const subscription_list = [
    { ...plan, id: 1, commission_title: 'Open', duration_in_days: -1, plan_price: 0 },
    { ...plan, id: 2, commission_title: 'Month', duration_in_days: 30 },
    { id: 3, commission_title: 'Vans', commission_value: [percent(3, 1)] },
  ]
  const { sent } = answerByPath({ 'list/0': { subscription_list }, assign: {} })
  await openScreen('SubscribeNow', { serviceType: 1 }, session)
  const rows = page.getByRole('radio')
  await expect.element(rows.nth(1)).toHaveTextContent('auto renewed after 30 day(s)')
  expect(rows.elements()).toHaveLength(2)
  expect(rows.first().element().textContent).toBe(
    'Open10 ridesUnlimited Days.After 10 ride(s), You will be charged 12.5% per ride from your credit wallet for every ride.',
  )
  await button('SUBSCRIBE NOW').click()
  await expect.element(toast).toHaveTextContent('Please select any subscription first')
  expect(sent('assign')).toEqual([])
})

test('a bought plan is not offered again, even if its notice closes before the driver has read it', async () => {
  const subscription_list = [{ id: 2, commission_title: 'Month', commission_value: [percent(5, 10)] }]
  let assigned: object = {}
  answerByPath({
    'list/0': { subscription_list },
    'assign?service_type_id': () => assigned,
    assign() {
      assigned = { commission_id: 2, end_date: -1 }
      return {}
    },
    detail: { id: 2, commission_title: 'Month', duration_in_days: -1 },
  })
  await openScreen('MySucscriptionDetail', undefined, session)
  await button('SUBSCRIBE NOW').click()
  await page.getByRole('radio').click()
  await button('SUBSCRIBE NOW').click()
  await expect.element(page.getByText('Assigned Successfully')).toBeVisible()
  // Another notice that takes its place closes it in the same way.
  AlertDialog.hide()
  await expect.poll(openRoutes).toEqual(['Home', 'MySucscriptionDetail'])
  await expect.element(page.getByText('Month')).toBeVisible()
  await expect.element(button('SUBSCRIBE NOW')).not.toBeInTheDocument()
})

test('a driver who goes on while his plan is being bought cannot buy it twice, and hears when it is his', async () => {
  shortenWait()
  const answers = heldAnswers<object>()
  const { sent } = answerByPath({
    'list/0': {
      subscription_list: [{ id: 2, commission_title: 'Month', commission_value: [percent(5, 10)] }],
    },
    'assign?service_type_id': {},
    assign: answers.ask,
  })
  await openScreen('MySucscriptionDetail', undefined, session)
  await button('SUBSCRIBE NOW').click()
  await page.getByRole('radio').click()
  await button('SUBSCRIBE NOW').click()
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home', 'MySucscriptionDetail'])
  await button('SUBSCRIBE NOW').click()
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home', 'MySucscriptionDetail'])
  await answers.give(0, {})
  await expect.poll(() => sendNotification).toHaveBeenLastCalledWith(expect.objectContaining(ASSIGNED))
  expect(sent('assign').filter(Boolean)).toHaveLength(1)
})

test('a driver who accepts a job before he has closed the message about his new plan gets it as a notice', async () => {
  const subscription_list = [{ id: 2, commission_title: 'Month', commission_value: [percent(5, 10)] }]
  answerByPath({ 'list/0': { subscription_list }, 'assign?service_type_id': {}, assign: {} })
  await openScreen('SubscribeNow', { serviceType: 1 }, session)
  await page.getByRole('radio').click()
  await button('SUBSCRIBE NOW').click()
  await expect.element(page.getByText(ASSIGNED.message)).toBeVisible()
  expect(sendNotification).not.toHaveBeenCalled()
  NavigationService.reset('Home')
  await expect.poll(() => vi.mocked(sendNotification).mock.calls).toMatchObject([[ASSIGNED]])
})

test.each([
  [{ commission_id: '2', end_date: 9_000_000_000 }, true],
  [{ commission_id: 2, end_date: -1 }, true],
  [{ commission_id: 2 }, true],
  [{ commission_id: 2, end_date: 5 }, false],
  [{ commission_id: 1, end_date: -1 }, false],
])('after a lost reply the assignment %j means that plan 2 is bought: %s', async (assigned, isBought) => {
  const subscription_list = [{ id: 2, commission_title: 'Month', commission_value: [percent(5, 10)] }]
  answerByPath({
    'list/0': { subscription_list },
    'assign?service_type_id': assigned,
    assign: () => Promise.reject(new TypeError('Failed to fetch')),
  })
  await openScreen('SubscribeNow', { serviceType: 1 }, session)
  await page.getByRole('radio').click()
  await button('SUBSCRIBE NOW').click()
  const notice = page.getByText('Assigned Successfully')
  await expect.element(isBought ? notice : toast).toBeVisible()
  expect([notice, toast].map(shown => shown.elements().length)).toEqual([Number(isBought), Number(!isBought)])
})
