/*
 * Mounts the online home in a stack of routes and checks which service it shows, which screens
 * open by themselves and when the driver is taken offline. Jobs enter through listJob, holdJob or
 * the trip fields of the store, news comes through EventBus, and the server is replaced by answers
 * looked up by path. Results are read from the page, the open routes, the session and the recorded
 * calls. Session, jobs and mocks are shared by the tests, so the hooks reset them around each one,
 * and a test that needs other services calls goOnline again before it mounts.
 */
import type { ComponentProps } from 'react'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { LocationPermissionHelper } from '#/features/home/LocationPermissionHelper'
import { restartMqttService, startMQTTService } from '#/live/channel/LiveChannelService'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { dropJob, holdJob } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { formatAmount } from '#/rules/amounts'
import { getServiceTypeNameAndImage } from '#/rules/tripTexts'
import { onDemand } from '#/shell/onDemand'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { heldAnswers } from '#/testing/heldAnswers'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { configOf, signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { WHOLLY } from '#/testing/wholly'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { OnlineHome } from './OnlineHome'

// These two keep their real behaviour. Their calls are counted in the last test to see whether the
// home is drawn again.
vi.mock('#/rules/amounts', { spy: true })
vi.mock('#/rules/tripTexts', { spy: true })
// No live connection is opened in these tests. They only check that it is started, restarted or
// stopped.
vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
vi.mock('#/live/channel/stopMQTTService', () => ({ stopMQTTService: vi.fn() }))

const TAXI = 1
const RENTAL = 2
const FOOD = 7
const PARCEL = 8
const CARGO = 9

/**
 * Both HomeArray and the server's list use this shape: servicesOf(1, 7) gives [{ service_type_id:
 * 1 }, { service_type_id: 7 }].
 */
const servicesOf = (...codes: number[]) => codes.map(service_type_id => ({ service_type_id }))
const session = () => store.getState().session

/**
 * The driver has not crossed his limit and has a plan that still runs, so nothing here takes him
 * offline. Tests change single fields of it.
 */
const fine = { limit_crossed: 'N', subscription: { is_expired: 'N', is_assigned: 'Y' } }
/**
 * The usual replies. A test spreads them first and its own after them, so its own win. The total
 * of 317 is the text by which the tests recognise the panel once its figures have arrived.
 */
const answers = {
  check_eligibility: fine,
  'driver/services': { service_type_list: servicesOf(TAXI, RENTAL, FOOD, PARCEL, CARGO) },
  'driver/dashboard': { today_section: { total_trip: 317, total_revenue: 0 } },
  location_surge: {},
  'queue/leave': {},
  update_hours: {},
  change_status: undefined,
}

/**
 * Only writes the session and asks no server. The fields come last, so a test can replace even the
 * defaults, such as activeServices.
 */
function goOnline(services: number[], fields: Partial<SessionRecord> = {}): void {
  signIn({
    isOnline: true,
    HomeArray: servicesOf(...services),
    activeServices: [{ service_type_id: TAXI, primary_vehicle_type_id: 3 }],
    // The position is known, but no map is drawn there.
    current_location: { region: { latitude: 0, longitude: 0 } },
    ...fields,
  })
}

const openDrawer = vi.fn()
/** The screen in a drawer that only notes that it was opened. */
const MainHome = ({ navigation, route }: ComponentProps<typeof OnlineHome>) => (
  <OnlineHome navigation={Object.assign(navigation, { openDrawer })} route={route} />
)

/** Mounts the screen above "Home". In the application it lies in the drawer of that route. */
const mount = (service_type?: number, isOwn?: boolean) =>
  mountStack({ MainHome, FoodOrderTabs: Elsewhere }, [
    { name: 'Home' },
    { name: 'MainHome', params: { service_type, isOwn } },
  ])

/**
 * Without exact, the name would also match longer names and ignore capitals, so "NO" could find a
 * button such as "Now".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const offlineHome = page.getByText('The screen Home')
const trips = page.getByText('317')
const lostLink = page.getByRole('alert')

/** The chip in the middle of the header, which names the service shown. */
const expectShown = (name: string) => expect.element(button(name)).toBeVisible()

/**
 * While the chooser is open, the chip in the header and an entry can bear the same name. The entry
 * comes last in the page, so last() takes it even when both names are equal.
 */
async function choose(from: string, to: string): Promise<void> {
  await button(from).click()
  await page.getByRole('button', { name: to, exact: true }).last().click()
}

beforeEach(() => {
  // The mock never runs the callback that it is given, so no position is read while the home is
  // open.
  vi.spyOn(LocationPermissionHelper, 'askForLocationPermission').mockResolvedValue()
  // Jobs left by one test would open their screens in the next.
  store.dispatch(setTripField('trip', {}))
  store.dispatch(setTripField('nextTrip', {}))
  store.dispatch(setTripField('listedJobs', []))
  goOnline([TAXI, PARCEL])
})
afterEach(() => {
  vi.restoreAllMocks()
  // The mocks made by vi.mock and vi.fn live as long as the module. Their counts must be emptied,
  // or toHaveBeenCalledOnce would also count calls of earlier tests.
  vi.clearAllMocks()
})

test('opens the live channel, shows the first service and asks whether the driver may work it', async () => {
  const { asked } = answerByPath(answers)
  await mount()
  await expectShown('E-Hailing')
  expect(startMQTTService).toHaveBeenCalledOnce()
  // This call sends its numbers as strings, while change_status sends the driver's id as the
  // number 7.
  await expect.poll(() => asked('check_eligibility')).toEqual([{ service_type: '1', driver_id: '7' }])
  await button('Menu').click()
  expect(openDrawer).toHaveBeenCalledOnce()
})

test.each([
  ['is there at once', MainHome],
  ['loads only when a tapped notice opens it', onDemand(async () => MainHome)],
])('a home above a job that %s has a way back to the job in place of the menu', async (_, screen) => {
  answerByPath(answers)
  await mountStack({ MainHome: screen }, [{ name: 'OnTrip' }, { name: 'MainHome' }])
  await button('Back').click()
  await expect.element(page.getByText('The screen OnTrip')).toBeVisible()
})

test('shows the service that the route names', async () => {
  answerByPath(answers)
  // Parcels come second in HomeArray, so without the parameter the home would show E-Hailing.
  await mount(PARCEL)
  await expectShown('Parcel')
})

test.each([
  ['open parcels', false, 'New Order'],
  ['parcels of his own', true, 'My Order'],
])('a notice of %s opens their list, even with a parcel in hand', async (_, isOwn, tab) => {
  answerByPath(answers)
  // The parcel is already under way. The notice must still win, and isOwn alone decides between
  // the two tabs.
  store.dispatch(setTripField('currentTrip', { id: 5, type: PARCEL, status: 5 }))
  await mount(PARCEL, isOwn)
  await expect.element(page.getByRole('tab', { name: tab, selected: true })).toBeVisible()
})

test.each([
  ['E-Hailing', TAXI],
  ['Rental', RENTAL],
  ['Parcel', PARCEL],
  ['Cargo', CARGO],
  ['Delivery', FOOD],
])(
  "the taxi's list leads a driver who only works %s to his own service, and only its plan is checked",
  async (name, service) => {
    // The route names the taxi, but HomeArray holds just the service of the row, and that one has
    // to be shown.
    goOnline([service])
    const { asked } = answerByPath(answers)
    await mount(TAXI)
    await expectShown(name)
    // Food is worked without a plan, so for it the list of checks must stay empty.
    const plans = service === FOOD ? [] : [expect.objectContaining({ service_type: String(service) })]
    // Waits for the call first. Otherwise the empty list expected for food would match before the
    // home had done anything.
    await expect.poll(() => asked('driver/services')).toHaveLength(1)
    await expect.poll(() => asked('check_eligibility')).toEqual(plans)
  },
)

test('a trip in hand opens, even if the server names an order that the driver also carries', async () => {
  // The server names order 8 and the phone holds taxi trip 5. The phone's trip must win, so OnTrip
  // opens.
  answerByPath({ ...answers, active_trip: { id: 8, type: FOOD } })
  store.dispatch(setTripField('currentTrip', { id: 5, type: TAXI, status: 5 }))
  await mount()
  await expect.element(page.getByText('The screen OnTrip')).toBeVisible()
})

/**
 * Several tests share this order. Where another one is needed they spread it and change its id or
 * status.
 */
const order = { id: 5, type: FOOD, status: 7 }

// The first two rows find the reason in the server's answer. The third has it in the session, as
// isToGoOffline.
test.each([
  ['a crossed credit limit', { check_eligibility: { limit_crossed: 'Y' } }, false],
  ['a plan that has ended', { check_eligibility: { ...fine, subscription: { is_expired: 'Y' } } }, false],
  ['an order of the platform to go offline', {}, true],
])('%s takes the driver offline only once his work is done', async (_, found, isToGoOffline) => {
  const { sent } = answerByPath({ ...answers, ...found })
  goOnline([TAXI], { isToGoOffline })
  listJob(order)
  await mount()
  await expect.poll(openRoutes).toContain('FoodOrderTabs')
  // The driver only works the taxi, but the order in hand adds food to HomeArray.
  expect(session().HomeArray).toEqual(servicesOf(TAXI, FOOD))
  expect(sent('change_status')).toEqual([])
  // The order was the last thing that kept him online, so dropping it must send the waiting change
  // with status 0.
  dropJob({ type: 7, id: order.id })
  await expect.poll(() => sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
  await expect.poll(session).toMatchObject({ isOnline: false, isToGoOffline: false })
})

test('work that the driver gets while he is at home opens once', async () => {
  answerByPath(answers)
  await mount()
  await expectShown('E-Hailing')
  // The cargo started a second ago, so it counts as current work. The home turns to its panel and
  // stays the open route.
  listJob({ id: 6, type: CARGO, status: 3, startsAt: Date.now() - 1000 })
  await expectShown('Cargo')
  listJob(order)
  await expect.poll(openRoutes).toEqual(['Home', 'MainHome', 'FoodOrderTabs'])
  NavigationService.goBack()
  await expectShown('Delivery')
  // The same order with a new status, and a ride that starts in an hour (3,600,000 ms), are no
  // reason to open a screen again. The routes at the end prove it.
  listJob({ ...order, status: 9 })
  listJob({ id: 7, type: TAXI, status: 3, startsAt: Date.now() + 3_600_000 })
  await choose('Delivery', 'E-Hailing')
  await expectShown('E-Hailing')
  expect(openRoutes()).toEqual(['Home', 'MainHome'])
})

test('a narrow phone shows all five services in the chooser, and a touch beside it closes it', async () => {
  await page.viewport(360, 640)
  // Registered before anything can fail, so the following tests get the usual size back in any
  // case.
  onTestFinished(() => page.viewport(390, 844))
  answerByPath(answers)
  goOnline([TAXI, PARCEL, FOOD, RENTAL, CARGO])
  await mount()
  await button('E-Hailing').click()
  // The chip has the name of the shown service too, so last() makes sure that the entry of the
  // chooser is measured.
  for (const name of ['E-Hailing', 'Parcel', 'Delivery', 'Rental', 'Cargo'])
    await expect.element(button(name).last()).toBeInViewport(WHOLLY)
  await page.elementLocator(document.body).click({ position: { x: 180, y: 400 } })
  await expect.element(button('Cargo')).not.toBeInTheDocument()
})

test('work that the driver gets on another screen opens when he is back, unless he has seen it', async () => {
  answerByPath(answers)
  await mount()
  await expectShown('E-Hailing')
  NavigationService.push('Chat', { trip: {} })
  await expect.poll(openRoutes).toEqual(['Home', 'MainHome', 'Chat'])
  listJob(order)
  // One frame gives a wrongly opened screen the time to appear. Without it the next line would
  // prove nothing.
  await new Promise(requestAnimationFrame)
  expect(openRoutes()).toEqual(['Home', 'MainHome', 'Chat'])
  NavigationService.goBack()
  await expect.poll(openRoutes).toEqual(['Home', 'MainHome', 'FoodOrderTabs'])
  // This order arrives while the list of orders is open, so the driver has seen it. Going back
  // must end at the home and not open the list again.
  listJob({ ...order, id: 6 })
  await new Promise(requestAnimationFrame)
  NavigationService.goBack()
  await expectShown('Delivery')
  expect(openRoutes()).toEqual(['Home', 'MainHome'])
})

test('a booking of a service that the driver does not work can be found with and without its notice', async () => {
  const { asked } = answerByPath(answers)
  goOnline([TAXI])
  await mount()
  await expectShown('E-Hailing')
  // HomeArray holds only the taxi, and the booking starts in an hour. It still has to add Rental
  // to the chooser.
  listJob({ id: 8, type: RENTAL, status: 3, startsAt: Date.now() + 3_600_000 })
  EventBus.post('own_jobs', RENTAL)
  await expectShown('Rental')
  await expect.element(page.getByRole('tab', { name: 'My Jobs', selected: true })).toBeVisible()
  await choose('Rental', 'E-Hailing')
  await choose('E-Hailing', 'Rental')
  await expectShown('Rental')
  // He has a booking there but does not work the service, so looking at it must not check a plan
  // for it.
  expect(asked('check_eligibility')).not.toContainEqual(
    expect.objectContaining({ service_type: String(RENTAL) }),
  )
})

test('a ride that waits for an order opens if that order is called off while the driver looks at his list', async () => {
  answerByPath(answers)
  listJob(order)
  await mount()
  await expect.poll(openRoutes).toEqual(['Home', 'MainHome', 'FoodOrderTabs'])
  // The ride is held while order 5 is still being worked, so it has to wait. Order 6 with status 4
  // is only listed.
  holdJob({ id: 41, type: TAXI, status: 3 })
  listJob({ ...order, id: 6, status: 4 })
  await new Promise(requestAnimationFrame)
  expect(openRoutes()).toEqual(['Home', 'MainHome', 'FoodOrderTabs'])
  dropJob({ type: FOOD, id: order.id })
  // Dropping order 5 is enough to open the ride, although order 6 is still listed. The ride
  // replaces the whole stack instead of lying on top of it.
  await expect.poll(openRoutes).toEqual(['OnTrip'])
})

test('if the driver loses his last order, the home shows the cargo that he still carries', async () => {
  answerByPath(answers)
  listJob(order)
  // The session names the taxi and parcels only. The cargo is shown at the end because work in
  // hand goes before the first service of the list.
  listJob({ id: 6, type: CARGO, status: 5 })
  await mount(FOOD)
  await expectShown('Delivery')
  dropJob({ type: 7, id: order.id })
  await expectShown('Cargo')
})

test('a service that the driver may no longer work stays until its work is done', async () => {
  // The server now offers the taxi alone, while the session still has food and an order of it.
  const { asked } = answerByPath({ ...answers, 'driver/services': { service_type_list: servicesOf(TAXI) } })
  goOnline([TAXI, FOOD], { company_config: configOf('taxi_enabled') })
  listJob(order)
  await mount()
  await expect.poll(openRoutes).toContain('FoodOrderTabs')
  EventBus.post('catch_up', {})
  // Once the list has been asked for, food could be withdrawn. It must stay in HomeArray until the
  // order is dropped.
  await expect.poll(() => asked('driver/services')).toHaveLength(1)
  expect(session().HomeArray).toEqual(servicesOf(TAXI, FOOD))
  dropJob({ type: 7, id: order.id })
  await expect.poll(() => session().HomeArray).toEqual(servicesOf(TAXI))
})

test('a driver over his limit stays online for a booking, even if only the server knows of it', async () => {
  goOnline([TAXI])
  const trips = [{ id: 5, trip_status: 3, trip_request_time: new Date().toISOString() }]
  // Keeps the replies back until the test gives them, so that the order of events is certain: the
  // crossed limit is known to be asked for before the booking arrives.
  const lists = heldAnswers<object>()
  const { asked, sent } = answerByPath({
    ...answers,
    check_eligibility: { ...fine, limit_crossed: 'Y' },
    'trip/scheduled': lists.ask,
  })
  await mount()
  await expect.poll(() => asked('check_eligibility')).not.toEqual([])
  // Both the home and the check that would take the driver offline ask for his bookings.
  for (const question of [0, 1]) await lists.give(question, { trips })
  // The home opens the booking's list, as it does for a booking that the phone knows.
  await expect.poll(openRoutes).toContain('ScheduleMain')
  // The booking came only from the server, yet it must stop the change to offline just as a job on
  // the phone would.
  expect(sent('change_status')).toEqual([])
})

// Rentals and parcels name the list, the status and the time differently in their replies, so each
// row carries its own shape.
test.each([
  ['My Jobs', RENTAL, 'rental/scheduled', { upcoming: [{ id: 5, status: 3, trip_request_time: 1 }] }],
  ['My Order', PARCEL, 'parcel/scheduled', { parcels: [{ id: 5, parcel_status: 3, request_time: 1 }] }],
])(
  '"%s" comes to the front when the server names a booking after the home has opened',
  async (tab, service, path, found) => {
    goOnline([service], { activeServices: servicesOf(service) })
    const lists = heldAnswers<object>()
    answerByPath({ ...answers, [path]: lists.ask })
    await mount()
    const ownJobs = page.getByRole('tab', { name: tab })
    // The tab must be in the back first. Only then does the change after the held reply show that
    // the late booking caused it.
    await expect.element(ownJobs).toHaveAttribute('aria-selected', 'false')
    await lists.give(0, found)
    await expect.element(ownJobs).toHaveAttribute('aria-selected', 'true')
  },
)

test('the driver can go offline at any time, and reads which work he leaves', async () => {
  const { sent } = answerByPath(answers)
  goOnline([FOOD])
  listJob(order)
  await mount(FOOD)
  await button('Offline').click()
  // The question names the service of the work and not the single order.
  await expect.element(page.getByText('You still have work in hand: Delivery.')).toBeVisible()
  await button('YES').click()
  await expect.poll(() => sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
  // hasLeftWork is kept in the session when the driver leaves with work in hand. Going online
  // later sets it back to false.
  await expect.poll(session).toMatchObject({ isOnline: false, hasLeftWork: true })
})

test('a driver whose page has closed before the server took him offline goes offline once it is open again', async () => {
  const { sent } = answerByPath(answers)
  // The flag stands for a request that was begun before the page closed. Nothing is pressed in
  // this test, so the flag alone has to send the change.
  goOnline([TAXI], { isGoingOffline: true })
  await mount()
  await expect.element(offlineHome).toBeVisible()
  expect(sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
})

test('a driver who has said that he stops goes offline once there is a network, unless he takes it back', async () => {
  const { sent } = answerByPath(answers)
  // The network must be gone before the home is mounted, or the change would be sent at once.
  setOnline(false)
  goOnline([TAXI], { isGoingOffline: true })
  await mount()
  await button('Offline').click()
  // "NO" has to clear the flag as well. If it stayed, the returning network would take the driver
  // offline against his word.
  await button('NO').click()
  setOnline(true)
  await expectShown('E-Hailing')
  expect(session()).toMatchObject({ isOnline: true, isGoingOffline: false })
  expect(sent('change_status')).toEqual([])

  setOnline(false)
  // Now the flag is set while the home is already open, so it has to be acted on without a new
  // mount.
  store.dispatch(setSessionField('isGoingOffline', true))
  await expectShown('E-Hailing')
  setOnline(true)
  await expect.element(offlineHome).toBeVisible()
  expect(sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
})

test('a driver who is online without any service goes offline, and can try again if that fails', async () => {
  // With an empty HomeArray there is nothing to work, so the home goes offline by itself and does
  // not open the live channel.
  goOnline([])
  const { sent } = answerByPath({ ...answers, change_status: refused(1, 'Try later') })
  await mount()
  await expect.poll(() => sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
  expect(startMQTTService).not.toHaveBeenCalled()

  // New answers take the place of the refusing ones, so the second attempt can succeed without a
  // new mount.
  answerByPath(answers)
  await button('Offline').click()
  await button('YES').click()
  await expect.element(offlineHome).toBeVisible()
})

test('a lost link covers the screen until it is back or the driver retries', async () => {
  answerByPath(answers)
  await mount()
  await expectShown('E-Hailing')

  EventBus.post('disconnectOnDelay', {})
  await expect.element(lostLink).toHaveTextContent('Seems like the internet connectivity is low')
  // The covered screen must not offer the button, as the driver cannot be sure to reach the
  // server.
  await expect.element(button('Offline')).not.toBeInTheDocument()
  EventBus.post('MqttConnect', { reconnect: true })
  await expect.element(lostLink).not.toBeInTheDocument()
  await expect.element(button('Offline')).toBeVisible()

  EventBus.post('disconnectOnDelay', {})
  // Here no MqttConnect follows. The press itself removes the notice and restarts the channel
  // once.
  await button('RETRY').click()
  await expect.element(lostLink).not.toBeInTheDocument()
  expect(restartMqttService).toHaveBeenCalledOnce()
})

test('after "YES" the driver is offline, has left his queue, and has no live link any more', async () => {
  // In a queue the driver has to leave it as well. The vehicle type of the queue is sent as
  // vehicle_type_id, here -1, and is the one queue field whose value stays the same afterwards.
  goOnline([TAXI], {
    is_in_queue: true,
    queue_id: 4,
    queue_no: 2,
    queue_title: 'Station',
    queue_vehicle_type: -1,
  })
  const { sent } = answerByPath(answers)
  await mount()
  await button('Offline').click()
  await button('YES').click()
  await expect.element(offlineHome).toBeVisible()
  expect(sent('queue/leave')).toEqual([{ queue_id: 4, driver_id: 7, vehicle_type_id: -1 }])
  expect(session()).toMatchObject({
    isOnline: false,
    HomeArray: [],
    is_in_queue: false,
    queue_id: 0,
    queue_no: 0,
    queue_title: '',
    queue_vehicle_type: -1,
  })
  expect(stopMQTTService).toHaveBeenCalledOnce()
})

test.each([
  [
    'without a network reads that he is still online',
    false,
    'You are still online.\nPlease check your internet connection.',
  ],
  [
    'does not read that if the reply is lost, because the server may have acted',
    true,
    'Something went wrong',
  ],
])('a driver who presses Offline %s', async (_, hasNetwork, text) => {
  const toast = vi.spyOn(Snackbar, 'show')
  // Another driver than in the next tests, because the application remembers a call without an answer.
  goOnline([TAXI], { user: { id: 8 } })
  // The second call is to find out what the first one has done.
  const replies = [lost, refused(1, 'Already done')]
  answerByPath({ ...answers, change_status: () => replies.shift() })
  await mount()
  await button('Offline').click()
  // The network goes only after the question is open, so that the press on "YES" is what meets the
  // missing connection.
  if (!hasNetwork) setOnline(false)
  await button('YES').click()
  await expect.poll(() => toast.mock.lastCall?.[0].text).toBe(text)
  expect(session().isOnline).toBe(true)
})

test('stays online when the server refuses', async () => {
  const { sent } = answerByPath({ ...answers, change_status: refused(1, 'Not now') })
  await mount()
  // "NO" only closes the question. That nothing was sent is checked before the second try, whose
  // single call would hide a mistake here.
  await button('Offline').click()
  await button('NO').click()
  await expect.element(button('YES')).not.toBeInTheDocument()
  expect(sent('change_status')).toEqual([])

  await button('Offline').click()
  await button('YES').click()
  await expect.poll(() => sent('change_status')).toHaveLength(1)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await expectShown('E-Hailing')
  expect(session().isOnline).toBe(true)
  // The channel may stop only after the server has agreed, otherwise a driver who is still online
  // would get no more news.
  expect(stopMQTTService).not.toHaveBeenCalled()
})

// The two rows about the plan leave limit_crossed out, so only the plan can be the reason there.
// The last two rows end the work by a refusal and by an empty list of services.
test.each<[string, object]>([
  ['is over his credit limit', { check_eligibility: { ...fine, limit_crossed: 'Y' } }],
  ['has a plan that ran out', { check_eligibility: { subscription: { is_expired: 'Y', is_assigned: 'Y' } } }],
  ['has no plan', { check_eligibility: { subscription: { is_expired: 'N', is_assigned: 'N' } } }],
  ['may do nothing now', { check_eligibility: refused(4002) }],
  ['has lost his last service', { 'driver/services': { service_type_list: [] } }],
])('a driver who %s goes offline', async (_name, found) => {
  answerByPath({ ...answers, ...found })
  await mount()
  await expect.element(offlineHome).toBeVisible()
})

test('a driver over his limit goes offline even if the first reply was lost', async () => {
  // The reply is looked up anew with each call, so the test can change it after the first check
  // was lost.
  let eligibility: () => object = lost
  const { asked } = answerByPath({ ...answers, check_eligibility: () => eligibility() })
  await mount()
  await expect.poll(() => asked('check_eligibility')).toHaveLength(1)
  eligibility = () => ({ ...fine, limit_crossed: 'Y' })
  await expect
    .poll(() => {
      // Going off and on again stands for a returning network, which is to repeat the check. It is
      // done in every round of the poll, because a single change could come before the home is
      // ready for it.
      setOnline(false)
      setOnline(true)
      return openRoutes()
    })
    .toEqual(['Home'])
})

// Only a clear reason takes the driver offline. A reply without a plan, no reply body and the
// refusal with -1 are none, unlike the refusal with 4002 above.
test.each([
  ['has a company without plans', { limit_crossed: 'N' }],
  ['is not known', undefined],
  ['could not be checked', refused(-1)],
])('a driver who %s stays online', async (_name, check_eligibility) => {
  const { asked, sent } = answerByPath({ ...answers, check_eligibility })
  await mount()
  await expect.element(trips).toBeVisible()
  // Both waits are needed before the last line, since "nothing was sent" would also hold before
  // the check had begun.
  await expect.poll(() => asked('check_eligibility')).toHaveLength(1)
  expect(sent('change_status')).toEqual([])
})

test('services that were withdrawn leave the list, but the one on screen stays there', async () => {
  const company_config = configOf('taxi_enabled', 'parcel_delivery_enabled')
  goOnline([PARCEL, TAXI, FOOD], { company_config })
  const { asked } = answerByPath({
    ...answers,
    'driver/services': { service_type_list: [{ service_type_id: '1' }] },
  })
  await mount()
  await expect.poll(() => session().HomeArray).toEqual(servicesOf(TAXI))
  // Parcels have left HomeArray, but the panel that the driver is looking at is not taken away
  // from him.
  await expectShown('Parcel')
  // The driver needs no plan for the other services any more.
  await expect.poll(() => asked('check_eligibility')).toMatchObject([{ service_type: '1' }])
})

test('choosing another service opens its panel; choosing the same one again changes nothing', async () => {
  const { asked } = answerByPath(answers)
  await mount()
  await expect.element(trips).toBeVisible()
  // Choosing the same service asks again whether he may work it, so the checks rise to 2. The
  // figures of the panel are not loaded a second time.
  await choose('E-Hailing', 'E-Hailing')
  await expect.poll(() => asked('check_eligibility')).toHaveLength(2)
  expect(asked('driver/dashboard')).toHaveLength(1)

  // The faked clock follows the real one in steps of 500 ms, so what waits for a timer comes late
  // and in bunches. The new panel has to open correctly even then.
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 500 })
  await choose('E-Hailing', 'Parcel')
  await expectShown('Parcel')
  await expect.element(page.getByText('Total Deliveries')).toBeVisible()
  expect(asked('driver/dashboard').at(-1)).toEqual({ driver_id: '7', service_type_id: '8' })
  expect(asked('check_eligibility').at(-1)).toEqual({ service_type: '8', driver_id: '7' })
  vi.useRealTimers()
})

test('as long as the screen is open, news of deliveries brings up their panel and the right list', async () => {
  const { asked } = answerByPath(answers)
  // Food is added to the default services, so that news of a delivery has a panel to bring up.
  store.dispatch(setSessionField('HomeArray', servicesOf(TAXI, FOOD, PARCEL)))
  const { unmount } = await mount()
  await expectShown('E-Hailing')
  EventBus.post('OnDeliveryBroadcast', {})
  await expect.element(page.getByRole('button', { name: 'Orders' })).toBeVisible()
  // Only the taxi has been checked so far. Opening the panel for food adds no check.
  await expect.poll(() => asked('check_eligibility')).toHaveLength(1)

  const tab = (name: string) => page.getByRole('tab', { name, selected: true })
  // The second news comes as soon as the panel is there, before a busy phone has done all that follows from the first.
  const watcher = new MutationObserver(() => {
    if (!tab('My Order').query()) return
    // Stops watching before it posts, because the news changes the page and would otherwise call
    // this observer again.
    watcher.disconnect()
    EventBus.post('OnParcelBroadcast', { isOwn: false })
  })
  watcher.observe(document.body, { childList: true, subtree: true })
  EventBus.post('OnParcelBroadcast', { isOwn: true })
  // The second news says isOwn false, so the tab must change from "My Order" to "New Order"
  // although the first was hardly handled.
  await expect.element(tab('New Order')).toBeVisible()
  // Whether the driver may work this service was already asked when the panel opened.
  expect(asked('check_eligibility')).toHaveLength(2)

  // Once the home is gone, the same news must not run into a listener that was left behind and
  // logs an error.
  await unmount()
  const report = vi.spyOn(console, 'error')
  EventBus.post('OnDeliveryBroadcast', {})
  expect(report).not.toHaveBeenCalled()
})

test('the position is asked for each time that the driver comes back to the screen', async () => {
  answerByPath(answers)
  await mount()
  const ask = vi.mocked(LocationPermissionHelper.askForLocationPermission)
  // The first request belongs to the opening. Waiting for it here makes sure that the second one
  // comes from the return.
  await expect.poll(() => ask.mock.calls).toHaveLength(1)
  NavigationService.navigate('ScheduleMain')
  await expect.element(page.getByText('The screen ScheduleMain')).toBeVisible()
  NavigationService.goBack()
  await expect.poll(() => ask.mock.calls).toHaveLength(2)
})

test('new positions of the driver do not redraw the home', async () => {
  answerByPath(answers)
  await mount()
  await expect.element(trips).toBeVisible()
  // Drawing the home calls both functions, so their counts tell whether it was drawn again.
  const drawings = [vi.mocked(getServiceTypeNameAndImage), vi.mocked(formatAmount)]
  for (const drawing of drawings) {
    // Proves that the functions are used at all. Otherwise the check at the end would pass for a
    // home that never calls them.
    expect(drawing).toHaveBeenCalled()
    drawing.mockClear()
  }
  for (const longitude of [1, 2, 3])
    store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude } }))
  // Gives React a frame to draw after the three positions, so that a needless drawing would be
  // counted.
  await new Promise(requestAnimationFrame)
  for (const drawing of drawings) expect(drawing).not.toHaveBeenCalled()
})
