import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import type { EventBusKey } from '#/core/EventBusKeys'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { FoodOrder, PastFoodOrder } from '#/core/records/food'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { dispatchLiveEvent } from '#/live/events/dispatchLiveEvent'
import { openActiveOrKeptWork } from '#/live/inHand/compareNotes'
import { beginNow, holdJob, isHis } from '#/live/inHand/heldJobs'
import { keptRequests } from '#/live/inHand/keptRequests'
import { listJob } from '#/live/inHand/listedJobs'
import { readLists } from '#/live/inHand/readLists'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { catchUpPath } from '#/live/location/catchUpPath'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import * as notifications from '#/live/notifications/PushNotificationHandler'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { isPushAllowed } from '#/platform/push'
import { isOnTrip } from '#/rules/isOnTrip'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { closeRequest, openRoutes } from '#/testing/openRoutes'
import { configOf, signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { FoodDeliverDetail } from './FoodDeliverDetail/FoodDeliverDetail'
import { FoodHome } from './FoodHome/FoodHome'
import { FoodLiveTask } from './FoodLiveTask/FoodLiveTask'
import { FoodNewRequest } from './FoodNewRequest/FoodNewRequest'
import { FoodOrderDetail } from './FoodOrderDetail/FoodOrderDetail'
import { FoodOrderTabs } from './FoodOrderTabs/FoodOrderTabs'
import { FoodPickupDetail } from './FoodPickupDetail/FoodPickupDetail'
import { keepOrder, storedOrder } from './orderInHand'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
vi.mock('#/live/location/catchUpPath', () => ({ catchUpPath: vi.fn() }))
vi.mock('#/live/location/LocationService', { spy: true })
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })
vi.mock('#/net/reports/Slack', { spy: true })
vi.mock('#/platform/push', { spy: true })

const screens = {
  FoodHome,
  FoodNewRequest,
  FoodLiveTask,
  FoodPickupDetail,
  FoodDeliverDetail,
  FoodOrderTabs,
  FoodOrderDetail,
}

const { trip: freshTrip } = store.getState()
const slice = () => store.getState().trip
const button = (name: string | RegExp) => page.getByRole('button', { name })

const orderOf = (id: number, change: Partial<FoodOrder> = {}): FoodOrder => ({
  id,
  order_number: id,
  delivery_status: 4,
  vendor_status: 2,
  vendor_id: 20,
  customer_id: 9,
  partner_id: 7,
  payment_mode: 1,
  ...change,
})

const roadOf = (trip_id: number) => ({ trip_id, path: [], distance: 1.234, pickUpDistance: 0.5, duration: 0 })
const roads = () => slice().tripPath.map(({ trip_id }) => trip_id)

function later<Value>() {
  let resolve = (_value: Value) => {}
  const promise = new Promise<Value>(give => {
    resolve = give
  })
  return { promise, resolve }
}

type Answers = Parameters<typeof answerByPath>[0]

/** Signs in a courier who is at home and has already driven for the orders 1 and 2. */
async function setUp(answers: Answers = {}, company_config = configOf()) {
  signIn({
    isOnline: true,
    company: { company_id: 900, company_currency: 'usd' },
    company_config,
    // The position is known, but no map is drawn there.
    current_location: { region: { latitude: 0, longitude: 0 } },
  })
  store.dispatch({
    type: RESTORE_SLICES,
    payload: { trip: { ...freshTrip, tripPath: [roadOf(1), roadOf(2)] } },
  })
  const server = answerByPath({
    'delivery/1': { order: orderOf(1) },
    'delivery/2': { order: orderOf(2) },
    'auth/user': { user: { first_name: 'Mia' } },
    'vendor/20': { user_id: 20, title: 'Bakery' },
    'order/items': { order_items: [] },
    collect_cash: { cash_amount: 12 },
    trip_image: {},
    driver_acknowledge: {},
    ...answers,
  })
  await mountStack(screens)
  return server
}

beforeEach(() => {
  // A ring that does not sound within a second would show a notice.
  vi.spyOn(RequestSoundPlayer, 'playSound').mockReturnValue(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Receives an event as the live channel does. */
function receive(eventName: string, body: object): void {
  EventBus.post(eventName as EventBusKey, body)
  dispatchLiveEvent({ eventName, body })
}

/** The event's own id is not that of the order. */
const offer = (id: number, change: Partial<FoodOrder> = {}) =>
  receive('DELonOrder', { id: 900 + id, details: orderOf(id, { delivery_status: 1, ...change }) })

async function openLive(id: number): Promise<void> {
  NavigationService.navigate('FoodLiveTask', { trip: { id } })
  await expect.element(button(new RegExp(`#${id}.*Deliver`))).toBeVisible()
}

const steps = (server: ReturnType<typeof answerByPath>, id: number) =>
  server.sent(`delivery/${id}`).filter(Boolean)

test('an offer that runs out is refused with "Y", one whose popup is closed with "K"', async () => {
  const open = (id: number) => ({ order: orderOf(id, { delivery_status: 1, partner_id: undefined }) })
  const server = await setUp({ 'delivery/1': open(1), 'delivery/2': open(2) })
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval', 'performance'] })
  offer(1)
  await expect.element(page.getByRole('timer')).toHaveTextContent('30')
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  const refusal = { delivery_status: 3, driver_id: 7, user_id: 9 }
  await expect.poll(() => steps(server, 1)).toEqual([{ ...refusal, auto_reject: 'Y' }])
  await expect.poll(openRoutes).toEqual(['Home'])
  offer(2)
  await expect.element(page.getByText('#2')).toBeVisible()
  NavigationService.reset('NewRequestScreen', { body: {} })
  await expect.poll(() => steps(server, 2)).toEqual([{ ...refusal, auto_reject: 'K' }])
})

test("an order that turns out to be the driver's while it rings again is not lost when the time is up", async () => {
  const replies = [lost, { order: orderOf(1, { delivery_status: 1, partner_id: undefined }) }]
  await setUp({
    'delivery/1': () => replies.shift() ?? { order: orderOf(1) },
    'order/list': { current_orders: [orderOf(1)] },
  })
  store.dispatch(setSessionField('activeServices', [{ service_type_id: 7 }]))
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval', 'performance'] })
  offer(1)
  await button('ACCEPT').click()
  await expect.poll(() => replies).toEqual([])
  await expect.element(button('ACCEPT')).toBeEnabled()
  // The server has acted on the accept after all, and its list tells that.
  await readLists()
  expect(isHis({ id: 1, type: 7 })).toBe(true)
  vi.mocked(notifications.sendNotification).mockClear()
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  await expect.poll(openRoutes).not.toContain('FoodNewRequest')
  expect(notifications.sendNotification).not.toHaveBeenCalled()
})

test('an offer that comes twice opens one popup, and does not ring again after it was accepted', async () => {
  const server = await setUp()
  offer(1)
  offer(1)
  await expect.poll(openRoutes).toEqual(['Home', 'FoodNewRequest'])
  await button('ACCEPT').click()
  await expect.element(button(/Pickup/)).toBeVisible()
  expect(steps(server, 1)).toEqual([{ delivery_status: 4, driver_id: 7, user_id: 9 }])
  expect(keptRequests()).toEqual([])
})

test('an order that the driver has just accepted is his, even if its record still says "offered"', async () => {
  await setUp({ 'delivery/1': { order: orderOf(1, { delivery_status: 1, partner_id: undefined }) } })
  offer(1)
  await button('ACCEPT').click()
  await expect.poll(() => slice().trip).toMatchObject({ id: 1, delivery_status: 4, partner_id: 7 })
  expect(isOnTrip()).toBe(true)
})

test('the back button on an order that was given to the driver asks, and "YES" gives it back', async () => {
  const server = await setUp()
  offer(1, { delivery_status: 4 })
  await expect.element(button('OKAY')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await button('YES').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(steps(server, 1)).toEqual([{ delivery_status: 3, driver_id: 7, user_id: 9 }])
})

test.each([
  ['takes it back', {}, false],
  ['does not take it back', refused(5555), true],
])(
  'an order that the driver gives back is not told as lost, and stays on screen if the server %s',
  async (_, answer, isKept) => {
    let isHis = true
    const server = await setUp({
      'delivery/1': () => {
        isHis = isKept
        return answer
      },
      'order/list': () => ({ current_orders: isHis ? [orderOf(1)] : [] }),
    })
    store.dispatch(setSessionField('activeServices', [{ service_type_id: 7 }]))
    const notify = vi.mocked(notifications.sendNotification)
    offer(1, { delivery_status: 4 })
    await readLists()
    await userEvent.keyboard('{Escape}')
    await button('YES').click()
    await expect.poll(() => steps(server, 1)).toHaveLength(1)
    await expect.poll(openRoutes).toEqual(isKept ? ['Home', 'FoodNewRequest'] : ['Home'])
    if (isKept) await expect.element(button('OKAY')).toBeEnabled()
    await readLists()
    expect(notify).not.toHaveBeenCalled()
  },
)

test('the loss of an order is told if the driver had given it back once and got it again', async () => {
  await setUp({ 'order/list': { current_orders: [] } })
  const notify = vi.mocked(notifications.sendNotification)
  offer(1, { delivery_status: 4 })
  await userEvent.keyboard('{Escape}')
  await button('YES').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  offer(1, { delivery_status: 4 })
  await button('OKAY').click()
  await expect.element(button(/#1.*Deliver/)).toBeVisible()
  notify.mockClear()
  receive('DELonUserCancel', { details: { id: 1 } })
  expect(notify).toHaveBeenCalledOnce()
})

test('an order that is accepted during a taxi trip waits in the list, which leads back to the trip', async () => {
  await setUp({ 'order/list': { current_orders: [orderOf(1)] } })
  const trip = { id: 51, status: 5, type: 1 }
  store.dispatch(setTripField('currentTrip', trip))
  NavigationService.reset('OnTrip', { trip })
  offer(1)
  await button('ACCEPT').click()
  await expect.poll(openRoutes).toEqual(['OnTrip'])
  Snackbar.hide()
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '' })
  await button(/#1/).click()
  await expect.poll(openRoutes).toEqual(['OnTrip'])
  await expect.element(page.getByText('The other job waits until you are done with this one.')).toBeVisible()
  expect(slice().currentTrip).toEqual(trip)
})

const cancellations = [
  ['DELonUserCancel', 'Order cancelled by user'],
  ['DELonVendorCancel', 'Order cancelled by Vendor'],
  ['DELonVendorReject', 'Order cancelled by Vendor'],
  ['DELonAdminCancel', 'Order cancelled by Admin'],
] as const

test.each(cancellations.flatMap(each => [4, 5, 6, 7].map(status => [status, ...each] as const)))(
  'in status %d, %s ends only the order that it names',
  async (delivery_status, event, notice) => {
    await setUp({ 'delivery/1': { order: orderOf(1, { delivery_status }) } })
    await openLive(1)
    receive(event, { details: { id: 3 } })
    expect(slice().currentTrip).toEqual({ id: 1, status: delivery_status, type: 7 })
    receive(event, { details: { id: '1' } })
    await expect.element(page.getByText(notice)).toBeVisible()
    expect([openRoutes(), slice().currentTrip, roads()]).toEqual([['Home'], {}, [2]])
  },
)

test('the end of an order is told by a notice if the next ride has the screen by then', async () => {
  await setUp({ 'delivery/30': { order: orderOf(30, { delivery_status: 7 }) } })
  await openLive(30)
  store.dispatch(setTripField('nextTrip', { id: 51, status: 3, type: 1 }))
  const notify = vi.mocked(notifications.sendNotification).mockClear()
  receive('DELonUserCancel', { details: { id: 30 } })
  await expect.poll(openRoutes).toEqual(['OnTrip'])
  expect(notify.mock.calls.map(([{ message }]) => message)).toEqual(['The order is cancelled by customer'])
  expect(page.getByText('Order cancelled by user').query()).toBeNull()
})

const givenAway = 'Admin has changed the driver for your trip.'

test.each<[id: number, what: string, answer: object, told: string | undefined]>([
  [31, 'was cancelled', refused(2002), 'One of your jobs was called off, or went to another driver.'],
  [32, 'is delivered', refused(2003), undefined],
  [33, "is another courier's", refused(2004), givenAway],
  [
    34,
    'was delivered by another courier',
    { order: orderOf(34, { delivery_status: 8, partner_id: 8 }) },
    givenAway,
  ],
])('what the driver of the order %i is told if it %s', async (id, _what, news, told) => {
  const notify = vi.mocked(notifications.sendNotification).mockClear()
  let answer: object = { order: orderOf(id) }
  const server = await setUp({ [`delivery/${id}`]: () => answer })
  store.dispatch(setTripField('tripPath', [roadOf(id), roadOf(2)]))
  await openLive(id)
  answer = news
  EventBus.post('catch_up', {})
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(notify.mock.calls.map(([{ message }]) => message)).toEqual(told ? [told] : [])
  expect(roads()).toEqual([2])
  // The road is only sent if this courier has delivered the order.
  expect(server.sent('trip_image')).toHaveLength(told ? 0 : 1)
})

test('a cancellation removes the order, even if no screen of it is open', async () => {
  await setUp()
  await openLive(1)
  await button('Back').click()
  await expect.element(button(/Pickup/)).not.toBeInTheDocument()
  receive('DELonUserCancel', { details: { id: 1 } })
  expect([slice().currentTrip, roads()]).toEqual([{}, [2]])
})

test('the cancellation of the running order does not close an offer on top of it', async () => {
  const server = await setUp()
  await openLive(1)
  offer(2)
  await expect.element(button('ACCEPT')).toBeVisible()
  receive('DELonUserCancel', { details: { id: 1 } })
  await button('ACCEPT').click()
  await expect.element(button(/#2.*Pickup/)).toBeVisible()
  expect(steps(server, 2)).toMatchObject([{ delivery_status: 4 }])
})

test("the live order's screen starts afresh with another order, and late data of the first is ignored", async () => {
  const customer = later<object>()
  const server = await setUp({
    'delivery/2': { order: orderOf(2, { customer_id: 8, delivery_status: 7 }) },
    'auth/user': () =>
      server.asked('user/8').length > 0 ? { user: { first_name: 'Ben' } } : customer.promise,
  })
  await openLive(1)
  await expect.poll(() => server.asked('user/9')).toHaveLength(1)
  await openLive(2)
  customer.resolve({ user: { first_name: 'Mia' } })
  await expect.element(button(/#2.*Ben/)).toBeVisible()
  await expect.element(button(/Pickup/)).not.toBeInTheDocument()
  expect(slice().currentTrip).toEqual({ id: 2, status: 7, type: 7 })
})

test('the driver can press "reached" once the server sees him near, and a step with a lost reply counts', async () => {
  let delivery_status = 4
  await setUp({
    'delivery/1'() {
      if (vi.mocked(fetch).mock.lastCall?.[1]?.method?.toUpperCase() !== 'PUT')
        return { order: orderOf(1, { delivery_status }) }
      delivery_status = 6
      throw new Error('The reply is lost')
    },
  })
  await openLive(1)
  await button(/Pickup/).click()
  await expect.element(button('REACHED PICKUP LOCATION')).toBeDisabled()
  delivery_status = 5
  receive('DELonApproaching', { details: { id: 1 } })
  await button('REACHED PICKUP LOCATION').click()
  await expect.element(button('COMPLETE PICKUP')).toBeDisabled()
  await expect.element(button('PROCEED TO CONFIRM')).toBeDisabled()
  receive('DELonVendorPrepared', { details: { id: 1 } })
  await expect.element(button('PROCEED TO CONFIRM')).toBeEnabled()
})

test.each([
  ['the link comes up again', 'catch_up', 0],
  ['half a minute has passed without a link', 'MqttDisconnect', 30_000],
] as const)('at the vendor the driver sees that his order is ready once %s', async (_, event, pause) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  vi.mocked(isPushAllowed).mockReturnValue(true)
  let vendor_status = 2
  await setUp({ 'delivery/1': () => ({ order: orderOf(1, { delivery_status: 6, vendor_status }) }) })
  await openLive(1)
  await button(/Pickup/).click()
  await expect.element(button('PROCEED TO CONFIRM')).toBeDisabled()
  store.dispatch(setSessionField('fcmToken', 'token'))
  vendor_status = 3
  EventBus.post(event, {})
  vi.advanceTimersByTime(pause)
  await expect.element(button('PROCEED TO CONFIRM')).toBeEnabled()
})

async function reachCustomer(change: Partial<FoodOrder>, answers: Answers = {}, company_config = configOf()) {
  const delivery = { order: orderOf(1, { delivery_status: 7, ...change }) }
  const server = await setUp({ 'delivery/1': delivery, ...answers }, company_config)
  await openLive(1)
  await button(/Deliver/).click()
  await expect.element(button('COMPLETE ORDER')).toBeDisabled()
  await expect.poll(() => server.asked('collect_cash')).not.toHaveLength(0)
  EventBus.post('ArrivingAtDelivery', slice().currentTrip)
  return server
}

/** The driver comes back from another order, and opens the first one again at its customer's door. */
async function comeBack(): Promise<void> {
  NavigationService.reset('Home')
  await openLive(1)
  await button(/Deliver/).click()
  EventBus.post('ArrivingAtDelivery', slice().currentTrip)
}

test('a delivery is sent only once, however slow its reply, and removes only its own road', async () => {
  const reply = later<object>()
  vi.mocked(getAddressFromLatLng).mockResolvedValue('')
  const server = await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': () => reply.promise })
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await button('COMPLETE ORDER').click()
  // The button itself ignores a second press for two seconds. These pass here.
  await vi.advanceTimersByTimeAsync(2100)
  vi.useRealTimers()
  await button('COMPLETE ORDER').click({ force: true })
  reply.resolve({})
  await expect.element(button('RATE')).toBeVisible()
  expect(server.sent('delivery/deliver')).toEqual([
    {
      delivery_trip_id: 1,
      driver_id: 7,
      delivery_distance: '1.23',
      pickup_distance: '0.50',
      dropoff_location: '0,0',
      dropoff_latitude: 0,
      dropoff_longitude: 0,
    },
  ])
  await expect.poll(roads).toEqual([2])
  await button('RATE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(server.sent('trip/rating')).toEqual([])
})

test('collected cash is asked for again only if the order costs more when the driver comes back to it', async () => {
  const cash = { cash_amount: 12 }
  await reachCustomer({ payment_mode: 1 }, { collect_cash: () => cash, 'delivery/deliver': {} })
  await expect.element(page.getByText('USD 12.0')).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await comeBack()
  await expect.element(page.getByText('Cash collected')).toBeVisible()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  await expect.element(button(/^COLLECT CASH$/)).not.toBeInTheDocument()
  cash.cash_amount = 15
  await comeBack()
  await expect.element(page.getByText('USD 3.0')).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()

  await comeBack()
  await button('COMPLETE ORDER').click()
  await expect.element(button('RATE')).toBeVisible()
  expect(page.getByText(/collect cash/i).elements()).toEqual([])
})

test('a driver who hears of a tip after he took the cash is asked to collect only the tip', async () => {
  const company_config = configOf()
  company_config.trip_config.tip_enabled = 'Y'
  const reply = later<object>()
  const tip = { amount: '2', payment_mode: '1' }
  const cash = { cash_amount: 12 }
  const record = { order: orderOf(1, { delivery_status: 7 }) }
  let isSilent = false
  const answers = {
    'base/tip': () => reply.promise,
    collect_cash: () => cash,
    'delivery/1': () => (isSilent ? later<object>().promise : record),
  }
  await reachCustomer({}, answers, company_config)
  await expect.element(page.getByText('USD 12.0')).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  reply.resolve({ tip })
  await expect.element(page.getByText('USD 2.0', { exact: true })).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await expect.element(page.getByText("Don't forget to collect your USD 2.0 cash tip!")).toBeVisible()
  // The order would load again after half a minute, and the screen with it. This must not be what frees the button.
  isSilent = true
  await button('OKAY').click()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  isSilent = false

  // While the driver is busy with another order, the customer orders more and raises the tip.
  Object.assign(tip, { amount: '5' })
  cash.cash_amount = 13
  await comeBack()
  await expect.element(page.getByText('USD 1.0', { exact: true })).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await expect.element(page.getByText("Don't forget to collect your USD 3.0 cash tip!")).toBeVisible()
})

test.each([
  ['an answer without a tip', {}],
  ['a refusal, because there is none', refused(4001)],
])('a driver is not asked for a cash tip that the customer has taken back: %s', async (_how, answer) => {
  const company_config = configOf()
  company_config.trip_config.tip_enabled = 'Y'
  let tip: object = { tip: { amount: '2', payment_mode: '1' } }
  await reachCustomer({}, { 'base/tip': () => tip, collect_cash: { cash_amount: 12 } }, company_config)
  const banner = page.getByText(/tip for this order/)
  await expect.element(banner).toBeVisible()
  tip = answer
  await comeBack()
  await expect.element(banner).not.toBeInTheDocument()
  await button(/^COLLECT CASH$/).click()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
})

test('a hurried courier hears of the cash tip, and the phone asks once, though a notice names his order by a text', async () => {
  const company_config = configOf()
  company_config.trip_config.tip_enabled = 'Y'
  const tips: object[] = [{ tip: { amount: 2, payment_mode: 1 } }]
  const server = await setUp(
    {
      'delivery/1': { order: orderOf(1, { delivery_status: 7 }) },
      // In a weak network no answer comes while he stands at the door.
      'base/tip': () => tips.shift() ?? later<object>().promise,
      collect_cash: () => new Promise<object>(resolve => setTimeout(resolve, 20, { cash_amount: 12 })),
    },
    company_config,
  )
  NavigationService.navigate('FoodLiveTask', { trip: { id: '1' } })
  await expect.element(button(/Deliver/)).toBeVisible()
  // The platform gets its id back as its record wrote it.
  await expect.poll(() => storedOrder(1)).toMatchObject({ id: 1, givenTip: { amount: 2 }, est_fare: 12 })
  NavigationService.reset('Home')
  NavigationService.navigate('FoodLiveTask', { trip: orderOf(1, { delivery_status: 7 }) })
  await button(/Deliver/).click()
  EventBus.post('ArrivingAtDelivery', slice().currentTrip)
  await button(/^COLLECT CASH$/).click()
  await expect.element(page.getByText("Don't forget to collect your USD 2.0 cash tip!")).toBeVisible()
  expect(server.asked('collect_cash').length).toBeLessThan(4)
})

test('the list shows the address of each order that the driver has picked up', async () => {
  const place = (delivery_address: string) => ({ delivery_location_details: { delivery_address } })
  await setUp({
    'order/list': {
      current_orders: [
        orderOf(1, { delivery_status: 7, ...place('3 Quay') }),
        orderOf(2, { delivery_status: 7, ...place('5 Mill Lane') }),
        orderOf(3, place('9 Hill Road')),
      ],
    },
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '' })
  await expect.element(button(/^#1.*Bakery.*3 Quay/)).toBeVisible()
  await expect.element(button(/^#2.*Bakery.*5 Mill Lane/)).toBeVisible()
  await expect.element(button(/^#3.*Bakery/)).not.toHaveTextContent('9 Hill Road')
})

test('a driver who goes back while his delivery is being sent still gets to the rating', async () => {
  const address = later<string>()
  vi.mocked(getAddressFromLatLng).mockReturnValue(address.promise)
  await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': {} })
  await button('COMPLETE ORDER').click()
  NavigationService.goBack()
  await expect.element(button('COMPLETE ORDER')).not.toBeInTheDocument()
  address.resolve('')
  await button('RATE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
})

test.each([
  ['taken', {}],
  ['taken, and its reply lost', lost],
])('a delivery is sent even if another job has begun by then; it is %s', async (_, answer) => {
  const address = later<string>()
  vi.mocked(getAddressFromLatLng).mockReturnValue(address.promise)
  let delivery_status = 7
  const server = await reachCustomer(
    { payment_mode: 3 },
    {
      'delivery/deliver'() {
        delivery_status = 8
        return answer
      },
      'delivery/1': () => ({ order: orderOf(1, { delivery_status, payment_mode: 3 }) }),
    },
  )
  await button('COMPLETE ORDER').click()
  const trip = { id: 51, status: 3, type: 1 }
  holdJob(trip)
  NavigationService.reset('OnTrip')
  address.resolve('')
  await expect.poll(() => slice().jobEnd).toMatchObject({ type: 7, trip: { id: 1 } })
  expect(server.sent('trip_image')).toMatchObject([{ order_id: 1 }])
  expect([slice().currentTrip, openRoutes(), roads()]).toEqual([trip, ['OnTrip'], [2]])
})

test('a delivery whose reply and the question after it were lost is found out when the network is back', async () => {
  let answer: object | typeof lost = { order: orderOf(1, { delivery_status: 7, payment_mode: 3 }) }
  const server = await reachCustomer(
    { payment_mode: 3 },
    {
      'delivery/deliver'() {
        answer = lost
        return lost
      },
      'delivery/1': () => answer,
    },
  )
  const before = server.asked('delivery/1').length
  await button('COMPLETE ORDER').click()
  await expect.poll(() => server.asked('delivery/1').length).toBeGreaterThan(before)
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  answer = { order: orderOf(1, { delivery_status: 8, payment_mode: 3 }) }
  setOnline(false)
  setOnline(true)
  await expect.element(button('RATE')).toBeVisible()
  expect(server.sent('delivery/deliver')).toHaveLength(1)
})

test('a second press on COMPLETE ORDER leads to the rating, whatever an earlier question brings', async () => {
  const second = later<object>()
  let delivery_status = 7
  let isReachable = true
  const server = await reachCustomer(
    { payment_mode: 3 },
    {
      'delivery/deliver'() {
        isReachable = false
        return server.sent('delivery/deliver').length === 1 ? lost : second.promise
      },
      'delivery/1': () => (isReachable ? { order: orderOf(1, { delivery_status, payment_mode: 3 }) } : lost),
    },
  )
  const before = server.asked('delivery/1').length
  await button('COMPLETE ORDER').click()
  await expect.poll(() => server.asked('delivery/1').length).toBeGreaterThan(before)
  store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude: 1 } }))
  await button('COMPLETE ORDER').click()
  await expect.poll(() => server.sent('delivery/deliver')).toHaveLength(2)
  const [first, again] = server.sent('delivery/deliver')
  expect(again).toEqual(first)
  isReachable = true
  const asked = server.asked('delivery/1').length
  setOnline(false)
  setOnline(true)
  await expect.poll(() => server.asked('delivery/1').length).toBeGreaterThan(asked)
  delivery_status = 8
  EventBus.post('catch_up', {})
  await new Promise(resolve => setTimeout(resolve, 100))
  second.resolve({})
  await expect.element(button('RATE')).toBeVisible()
})

test("a refused delivery does not end the driver's other job", async () => {
  const server = await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': refused(4001) })
  const address = later<string>()
  vi.mocked(getAddressFromLatLng).mockReturnValue(address.promise)
  await button('COMPLETE ORDER').click()
  const trip = { id: 51, status: 3, type: 1 }
  beginNow(trip)
  NavigationService.reset('OnTrip')
  const before = server.asked('delivery/1').length
  address.resolve('')
  await expect.poll(() => server.asked('delivery/1').length).toBeGreaterThan(before)
  await expect.poll(() => slice().jobNotes['7 1']?.isEndAskedFor).toBe(false)
  expect([slice().currentTrip, slice().listedJobs]).toMatchObject([trip, [{ id: 1 }]])
})

test('the rating opens again after a request that closed all screens', async () => {
  await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': {} })
  await button('COMPLETE ORDER').click()
  await expect.element(button('RATE')).toBeVisible()
  NavigationService.reset('NewRequestScreen', { body: {} })
  await expect.element(page.getByText('The screen NewRequestScreen')).toBeVisible()
  openWorkOrHome()
  closeRequest()
  await button('RATE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  openWorkOrHome()
  expect(openRoutes()).toEqual(['Home'])
})

test('an order that is accepted on top of the rating opens after it', async () => {
  await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': {} })
  await button('COMPLETE ORDER').click()
  await expect.element(button('RATE')).toBeVisible()
  offer(2)
  await button('ACCEPT').click()
  await button('RATE').click()
  await expect.element(button(/#2.*Pickup/)).toBeVisible()
})

test('if the server refuses customer and vendor, they are asked for more and more rarely', async () => {
  const server = await setUp({ 'auth/user': refused(500), 'vendor/20': refused(500) })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  NavigationService.navigate('FoodLiveTask', { trip: { id: 1 } })
  let seconds = 0
  await expect
    .poll(async () => {
      await vi.advanceTimersByTimeAsync(1000)
      seconds++
      return server.asked('vendor/20').length
    })
    .toBeGreaterThan(4)
  vi.useRealTimers()
  expect(seconds).toBeGreaterThan(30)
})

test('a delivery reports also the distance that was driven while the page was asleep', async () => {
  vi.mocked(catchUpPath).mockImplementationOnce(async () => {
    store.dispatch(setTripField('tripPath', [{ ...roadOf(1), distance: 3 }]))
  })
  const server = await reachCustomer({ payment_mode: 3 }, { 'delivery/deliver': {} })
  await button('COMPLETE ORDER').click()
  await expect.poll(() => server.sent('delivery/deliver')).toMatchObject([{ delivery_distance: '3.00' }])
})

test.each([
  ['takes', {}],
  ['refuses', refused(4001)],
])('a road whose upload was lost is sent again from the home, until the server %s it', async (_, answer) => {
  const lost = () => Promise.reject(new Error('No network'))
  const answers = [lost, answer]
  const server = await reachCustomer(
    { payment_mode: 3 },
    { 'delivery/deliver': {}, trip_image: () => answers.shift() },
  )
  await button('COMPLETE ORDER').click()
  await button('RATE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect([roads(), slice().unsentRoads]).toMatchObject([[2], [roadOf(1)]])
  NavigationService.navigateFood('FoodCurrentOrder')
  await expect.poll(() => slice().unsentRoads).toEqual([])
  expect(server.sent('trip_image')).toMatchObject([{ order_id: 1 }, { order_id: 1 }])
})

test.each([
  [1, 'Collect Cash From Customer'],
  [2, 'Not paid yet'],
])('an order that is not paid yet, by mode %i, says %s', async (payment_mode, text) => {
  await reachCustomer({ payment_mode }, { collect_cash: { cash_amount: 0 } })
  await expect.element(page.getByText(text).first()).toBeVisible()
  await expect.poll(() => page.getByText(/cash|USD 0/i).elements().length > 0).toBe(payment_mode === 1)
})

test('cash that could not be read does not show as nothing to collect', async () => {
  let answer: object = refused(500)
  await reachCustomer({}, { collect_cash: () => answer })
  await expect.element(button('RETRY')).toBeVisible()
  await expect.element(page.getByText('USD 0.0')).not.toBeInTheDocument()
  answer = { cash_amount: 12 }
  await button('RETRY').click()
  await expect.element(page.getByText('USD 12.0')).toBeVisible()
})

test('cash that the driver collects without knowing the amount is not asked for again', async () => {
  let answer: object = refused(500)
  await reachCustomer({}, { collect_cash: () => answer })
  await expect.element(button('RETRY')).toBeVisible()
  await button(/^COLLECT CASH$/).click()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
  answer = { cash_amount: 12 }
  await comeBack()
  await expect.element(page.getByText('USD 12.0')).toBeVisible()
  await expect.element(button('COMPLETE ORDER')).toBeEnabled()
})

test.each<[string, object]>([
  ['without a network', refused(500)],
  ['with a slow one', new Promise(() => {})],
])('at a door %s the driver still sees what to collect', async (_, answer) => {
  const cash = { answer: { cash_amount: 12 } as object }
  const order = orderOf(1, { delivery_status: 7 })
  const server = await setUp({ 'delivery/1': { order }, collect_cash: () => cash.answer })
  await openLive(1)
  await expect.poll(() => storedOrder(1)?.est_fare).toBe(12)
  cash.answer = answer
  await button(/Deliver/).click()
  await expect.element(page.getByText('USD 12.0')).toBeVisible()
  expect(server.asked('collect_cash')).toHaveLength(2)
})

test("the driver's list shows at once which order is ready", async () => {
  let vendor_status = 2
  await setUp({
    'order/list': () => ({ current_orders: [orderOf(1, { vendor_status }), orderOf(2)] }),
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '' })
  await expect.element(button(/#1\s*Processing/)).toBeVisible()
  vendor_status = 3
  receive('DELonVendorPrepared', { details: { id: 1 } })
  await expect.element(button(/#1\s*Ready/)).toBeVisible()
  await expect.element(button(/#2\s*Processing/)).toBeVisible()
})

test('an accepted order opens and leaves the list of open ones, even if its customer cannot be loaded', async () => {
  let isOpen = true
  const server = await setUp({
    'auth/user': refused(500),
    'order/broadcast': () => ({ orders: isOpen ? [orderOf(1, { delivery_status: 1 })] : [] }),
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '', page: 1 })
  await button('ACCEPT').click()
  await expect.element(button(/#1.*Pickup/)).toBeVisible()
  isOpen = false
  expect(steps(server, 1)).toEqual([{ is_from_broadcast: 'Y', delivery_status: 4, driver_id: 7, user_id: 9 }])
  expect(server.asked('order/broadcast')).toEqual([
    { start: '0', limit: '20', driver_id: '7', latitude: '0', longitude: '0' },
  ])
  await button('Back').click()
  await expect.element(page.getByText('No New Orders')).toBeVisible()
})

test('an accepted order opens even if the reply and the first question after it were lost', async () => {
  const replies: (object | typeof lost)[] = [lost, lost]
  await setUp({
    'delivery/1': () => replies.shift() ?? { order: orderOf(1) },
    'order/broadcast': () => ({ orders: [orderOf(1, { delivery_status: 1 })] }),
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '', page: 1 })
  await button('ACCEPT').click()
  await expect.element(button(/#1.*Pickup/)).toBeVisible()
})

test('while the server is silent on an open order, only the button of that order is busy', async () => {
  const reply = later<object>()
  await setUp({
    'delivery/1': () => reply.promise,
    'order/broadcast': { orders: [1, 2].map(id => orderOf(id, { delivery_status: 1 })) },
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '', page: 1 })
  await button('ACCEPT').first().click()
  await expect.element(button('ACCEPT').first()).toHaveAttribute('aria-busy', 'true')
  await expect.element(button('ACCEPT').last()).toHaveAttribute('aria-busy', 'false')
  reply.resolve(refused(2002))
  await expect.element(button('ACCEPT').first()).toHaveAttribute('aria-busy', 'false')
})

test('a list that loads again asks for a vendor again only if the first call has failed', async () => {
  const first = later<object>()
  const server = await setUp({
    // Each time the list has one order more.
    'order/list': () => ({
      current_orders: server.asked('order/list').map((_, index) => orderOf(index + 1)),
    }),
    'vendor/20': () =>
      server.asked('vendor/20').length === 1 ? first.promise : { user_id: 20, title: 'Bakery' },
  })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '' })
  await expect.element(button(/#1/)).toBeVisible()
  EventBus.post('catch_up', {})
  await expect.element(button(/#2/)).toBeVisible()
  expect(server.asked('vendor/20')).toHaveLength(1)
  first.resolve(refused(1))
  await expect
    .poll(() => {
      EventBus.post('catch_up', {})
      return page.getByText('Bakery').elements().length
    })
    .toBeGreaterThan(0)
  expect(server.asked('vendor/20')).toHaveLength(2)
})

test('the food home takes a courier offline who needs a service area and has none', async () => {
  const config = configOf()
  Object.assign(config.delivery_config, { service_area_enable: 'Y', restrict_service_area: 'Y' })
  const server = await setUp({ service_area: { service_area: [] }, change_status: { status: 0 } }, config)
  NavigationService.navigateFood('FoodCurrentOrder')
  await expect.poll(() => store.getState().session.isOnline).toBe(false)
  expect(server.sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
})

test("if an order's items could not be loaded, they load when the network is back", async () => {
  const order_items = [{ quantity: 2, item_price: 4.5, product_details: { name: 'Stew' } }]
  let answer: () => Promise<object> = lost
  const server = await setUp({ 'order/items': () => answer() })
  keepOrder(orderOf(1))
  NavigationService.push('FoodPickupDetail', { item: orderOf(1), isPickup: true })
  await expect.poll(() => server.asked('order/items')).toHaveLength(1)
  answer = async () => ({ order_items })
  setOnline(false)
  setOnline(true)
  await expect.element(page.getByText('Stew')).toBeVisible()
})

test.each<[Partial<PastFoodOrder>, string, boolean]>([
  [{ delivery_status: 8 }, 'Order Delivered', true],
  [{ delivery_status: 3 }, 'You have cancelled this order', true],
  [{ delivery_status: 9 }, 'You have cancelled this order', false],
  [{ delivery_status: 11, vendor_status: 4 }, 'Admin has cancelled this order', false],
])('the past order %j says "%s"', async (change, outcome, hasBill) => {
  const stew = { quantity: 2, item_price: 4.5, product_details: { name: 'Stew' } }
  const order_items = [
    {
      ...stew,
      variant: { name: 'Large', price: '1.5' },
      options: [{ option_value: 'Bread', option_price: 0.5 }],
    },
    { ...stew, variant: { name: '', price: '1' }, options: [] },
  ]
  const server = await setUp({ 'order/items': { order_items } })
  const request_time = new Date(2026, 0, 5, 19, 45).getTime()
  NavigationService.push('FoodOrderDetail', {
    order: { delivery_request_id: 77, request_time, fare_details: { total_amount: 21 }, ...change },
  })
  const texts = () =>
    page
      .getByRole('listitem')
      .elements()
      .map(({ textContent }) => textContent)
  await expect
    .poll(texts)
    .toEqual(['StewUSD 9.02 x USD 4.5VariantLargeUSD 1.5Add OnsBreadUSD 0.5', 'StewUSD 9.02 x USD 4.5'])
  expect(server.asked('order/items/77')).toHaveLength(1)
  await expect.element(page.getByText(outcome)).toBeVisible()
  await expect.element(page.getByText('07:45 PM')).toBeVisible()
  expect(page.getByText('USD 21.0').elements()).toHaveLength(hasBill ? 1 : 0)
})

test('the meal aboard opens after a reload, though its courier has looked at another order and left that', async () => {
  const [aboard, other] = [orderOf(1, { delivery_status: 7 }), orderOf(2)]
  await setUp({ 'delivery/1': { order: aboard }, 'order/list': { current_orders: [aboard, other] } })
  NavigationService.push('FoodOrderTabs', { serviceAreadID: '' })
  for (const [row, stop] of [
    [/#1/, /#1.*Deliver/],
    [/#2/, /#2.*Pickup/],
  ] as const) {
    await button(row).click()
    await expect.element(button(stop)).toBeVisible()
    await button('Back').click()
    await expect.poll(openRoutes).toEqual(['Home', 'FoodOrderTabs'])
  }
  openActiveOrKeptWork(undefined)
  await expect.poll(openRoutes).toEqual(['FoodLiveTask'])
  expect(NavigationService.getRoute()?.params).toEqual({ trip: { id: 1 } })
})

test('a courier with another order in his list reads why the screen of a delivered one closes', async () => {
  let delivery_status = 7
  await setUp({ 'delivery/1': () => ({ order: orderOf(1, { delivery_status }) }) })
  listJob({ id: 2, type: 7, status: 4 })
  await openLive(1)
  delivery_status = 8
  EventBus.post('catch_up', {})
  await expect.element(page.getByText('Order Delivered')).toBeVisible()
})

test('a ride whose meal is called off opens, though its courier looks at the pickup of another order', async () => {
  await setUp({ 'delivery/1': { order: orderOf(1, { delivery_status: 5 }) } })
  const meal = { id: 2, type: 7, status: 7 }
  listJob(meal)
  holdJob({ id: 51, type: 1, status: 3 })
  await openLive(1)
  await button(/Pickup/).click()
  await expect.element(button('REACHED PICKUP LOCATION')).toBeVisible()
  receive('DELonUserCancel', { details: { id: 2 } })
  expect(slice().currentTrip.id).toBe(51)
  await expect.poll(openRoutes).toEqual(['OnTrip'])
})
