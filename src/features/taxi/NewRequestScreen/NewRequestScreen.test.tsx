import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { cleanup } from 'vitest-browser-react'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EventBus } from '#/core/EventBus'
import type { EventBusKey } from '#/core/EventBusKeys'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { TaxiRequest } from '#/core/records/taxi'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { setSessionField, setTripField, store } from '#/core/store/store'
// Has the phone ask the server anew after a late answer.
import '#/live/channel/LiveChannelService'
import { areHandsFull, dropJob } from '#/live/inHand/heldJobs'
import { coverRequests, keepAccept, keptRequests } from '#/live/inHand/keptRequests'
import { askFor, forgetWords, hearAnswer, isAskedFor, noteOffered } from '#/live/inHand/lastWord'
import { loseJob } from '#/live/inHand/parting'
import { endJobNotices } from '#/live/notifications/notices'
import * as notifications from '#/live/notifications/PushNotificationHandler'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { Slack } from '#/net/reports/Slack'
import { outlastingCalls } from '#/net/request/openCalls'
import { AwsUtils } from '#/platform/AwsUtils'
import { phoneTime } from '#/platform/phoneClock'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { shortenWait } from '#/testing/shortWait'
import { FlashMessage } from '#/ui/dialogs/FlashMessage'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { NewRequestScreen } from './NewRequestScreen'

vi.mock('#/live/notifications/notices', { spy: true })
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })
vi.mock('#/net/request/openCalls', { spy: true })

const trip = {
  trip_id: 55,
  trip_number: 'T-9',
  status: 1,
  is_schedule: 0,
  vehicle_type_id: 3,
  estimated_fare: '18.5',
  locations: {
    pickup_location: { latitude: '4', longitude: '5', address: 'Mill Lane 4' },
    dropoff_location: { latitude: '6', longitude: '7', address: 'Quay 1' },
  },
}
const body: TaxiRequest = { driver_id: 7, user_id: 21, request_time_out: 30, trip }

/** The steps that were sent for the trip, without the questions for its record. */
const stepsIn = (sent: (path: string) => unknown[]) => sent('trip/55').filter(Boolean)

const answers = {
  'vehicle/assign': { vehicle_id: 5 },
  'vehicle/type': { type: 'Sedan' },
  'trip/count': { count: 12 },
  'trip/': { trip: { trip_status: 1 } },
}

/**
 * Rings for a request that arrived `age` seconds ago. `phoneTime` first takes note of the fake clock. Noted later, it would
 * count as a clock that was set, and the request would grow younger by the page's age.
 */
function ring(age = 0): void {
  noteOffered({ id: 55, type: 1 })
  RequestSoundPlayer.playSound()
  store.dispatch(setTripField('newTripTimestamp', phoneTime() - age * 1000))
}

async function mount(params: RouteParams['NewRequestScreen'], age = 0) {
  ring(age)
  const screen = await mountStack({ NewRequestScreen, ParcelOnTrip: Elsewhere }, [
    { name: 'NewRequestScreen', params },
  ])
  return { close: () => screen.unmount() }
}

function answerLater() {
  let resolve = (_answer: object) => {}
  const promise = new Promise<object>(settle => {
    resolve = settle
  })
  return { promise, resolve: (answer: object) => resolve(answer) }
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** Waits without moving the clock. `expect.poll` would move it each time that it looks in vain. */
async function until(isSo: () => boolean): Promise<void> {
  while (!isSo()) await new Promise(resolve => setTimeout(resolve, 10))
}
const button = (name: string) => page.getByRole('button', { name, exact: true })
const timer = page.getByRole('timer')
const route = () => {
  const { name, params } = NavigationService.getRoute() ?? {}
  return [name, params]
}
const home = ['Home', { screen: 'MainHome' }]
const slice = () => store.getState().trip

const accepted = { trip_status: 3, driver_id: 7, user_id: 21, is_schedule: 0, vehicle_id: 5, operator_id: 8 }
const rejected = { trip_status: 11, driver_id: 7, user_id: 21, operator_id: 8 }

function signInDriver(fields: Partial<SessionRecord> = {}): void {
  signIn({
    isOnline: true,
    user: { id: 7, operator_id: 8 },
    company: { company_id: 900, company_currency: 'usd' },
    company_config: getDefautDriverConfig(),
    ...fields,
  })
}

beforeEach(() => {
  forgetWords()
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  signInDriver()
  store.dispatch(setTripField('trip', {}))
  store.dispatch(setTripField('nextTrip', {}))
  store.dispatch(setTripField('newTripRequest', {}))
  store.dispatch(setTripField('jobEnd', undefined))
})
afterEach(async () => {
  // Otherwise the screen would refuse the request as it closes.
  signInDriver({ is_logged_in: false })
  await cleanup()
  RequestSoundPlayer.stopSound()
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

test('shows what the driver needs for his decision', async () => {
  const config = getDefautDriverConfig()
  config.module_config.verified_user_enabled = 'Y'
  signInDriver({
    company_config: config,
    current_location: { region: { latitude: 0, longitude: 0 } },
    secondary_company_currency: { currency_code: 'eur', currency_exchange_rate: 2 },
  })
  vi.spyOn(AwsUtils, 'getDistance').mockResolvedValue({ estimated_distance: 2500, estimated_time: 262 })
  const { sent } = answerByPath({ 'auth/user': { user: { is_verified: 'Y' } }, ...answers })
  await mount({
    body: {
      ...body,
      trip: { ...trip, no_of_passenger: 2, notes: 'Blue door', payment_mode: 1, wallet_id: 4 },
    },
  })
  for (const text of ['#T-9', 'Type : Sedan', 'Rider Has Completed 12 Trip(s)', 'Mill Lane 4', '4.37'])
    await expect.element(page.getByText(text, { exact: true })).toBeVisible()
  for (const text of ['Fare (Cash+Wallet)', 'USD 18.5', 'EUR 37.0', 'Notes: Blue door'])
    await expect.element(page.getByText(text, { exact: true })).toBeVisible()
  await expect.element(page.getByRole('img', { name: 'Verified' })).toBeVisible()
  expect(sent('driver_acknowledge')).toEqual([{ driver_id: 7, trip_id: 55 }])

  await page.getByRole('switch', { name: 'Map' }).click()
  await expect.element(page.getByText('Quay 1')).toBeVisible()
})

test("the distance shows once the driver's position is known, and a failed look-up hides no spinner", async () => {
  signInDriver({ current_location: undefined })
  vi.spyOn(AwsUtils, 'getDistance')
    .mockRejectedValueOnce(new Error('Down'))
    .mockResolvedValue({ estimated_distance: 2500, estimated_time: 262 })
  const hideSpinner = vi.spyOn(ProgressDialog, 'hide')
  answerByPath(answers)
  await mount({ body })
  store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude: 0 } }))
  await expect.element(page.getByText('4.37', { exact: true })).toBeVisible()
  expect(hideSpinner).not.toHaveBeenCalled()
})

test('for a rider without earlier trips no number of trips is shown', async () => {
  answerByPath({ ...answers, 'trip/count': { count: null }, 'vehicle/type': { type: 'Sedan' } })
  await mount({ body })
  await expect.element(page.getByText('Type : Sedan')).toBeVisible()
  expect(page.getByText(/Rider Has Completed/).query()).toBeNull()
})

test('a rider whom the company has not verified is marked', async () => {
  const config = getDefautDriverConfig()
  config.module_config.verified_user_enabled = 'Y'
  signInDriver({ company_config: config })
  answerByPath({ 'auth/user': { user: { is_verified: '0' } }, ...answers })
  await mount({ body })
  await expect.element(page.getByRole('img', { name: 'Not verified' })).toBeVisible()
})

test('fare, destination and vehicle type are hidden if the company wants that', async () => {
  const config = getDefautDriverConfig()
  config.request_config = { display_estimated_amount: 'N', display_destination_address: 'N' }
  signInDriver({ company_config: config })
  const { asked } = answerByPath(answers)
  await mount({ body })
  await page.getByRole('switch', { name: 'Map' }).click()
  await expect.element(page.getByText('Mill Lane 4')).toBeVisible()
  for (const text of ['Quay 1', 'USD 18.5', 'Type :']) expect(page.getByText(text).query()).toBeNull()
  expect(asked('vehicle/type')).toEqual([])
})

test('a trip for later shows its time as soon as its record has loaded', async () => {
  const record = answerLater()
  answerByPath({ ...answers, 'trip/': () => record.promise })
  await mount({ body: { ...body, trip: { ...trip, is_schedule: 1 } } })
  await expect.element(page.getByText('For later', { exact: true })).toBeVisible()
  record.resolve({ trip: { trip_status: 1, trip_request_time: new Date(2030, 0, 2, 19, 30).toISOString() } })
  await expect.element(page.getByText('For later: Wed, Jan 02 07:30 PM')).toBeVisible()
})

test.each([
  [30, 12.5, '17'],
  ['45', 0, '45'],
  [undefined, 0.2, '29'],
  [30, 90, '0'],
])('with %j seconds to answer, of which %s have passed, %s are left', async (request_time_out, age, left) => {
  answerByPath(answers)
  await mount({ body: { ...body, request_time_out } }, age)
  await expect.element(timer).toHaveTextContent(left)
})

test('the time to answer runs on while the phone sleeps', async () => {
  answerByPath(answers)
  await mount({ body })
  await expect.element(timer).toHaveTextContent('30')
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  // The page's own clock stands still meanwhile.
  vi.setSystemTime(Date.now() + 20_000)
  hidden.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  await pass(1)
  await until(() => timer.element().textContent !== '30')
  expect(timer.element().textContent).toBe('9')
})

test('when the time is up the request is refused once, even if the question about "Reject" is open', async () => {
  const { sent } = answerByPath(answers)
  await mount({ body }, 27)
  await button('Reject').click()
  await expect.element(button('YES')).toBeVisible()
  await pass(2)
  expect(sent('trip/55')).toEqual([])
  await pass(1)
  await expect.poll(() => stepsIn(sent)).toEqual([{ ...rejected, auto_reject: 'Y' }])
  await expect.poll(route).toEqual(home)
  expect(stepsIn(sent)).toHaveLength(1)
})

test.each([
  ['got and given back', true, dropJob],
  ['not got', false, () => {}],
  ['counted on in vain', false, loseJob],
])(
  'a trip that the driver has accepted and %s is as good as new when it is offered anew',
  async (_, isHis, end) => {
    const { sent } = answerByPath(answers)
    const job = { id: 55, type: 1 }
    askFor(job)
    hearAnswer(job, isHis)
    end(job)
    vi.mocked(notifications.sendNotification).mockClear()
    await mount({ body }, 30)
    await pass(1)
    await expect.poll(route).toEqual(home)
    await expect.poll(() => stepsIn(sent)).toEqual([{ ...rejected, auto_reject: 'Y' }])
    expect(notices()).toEqual([])
  },
)

test.each([
  ['that the trip is still offered', { trip: { trip_status: 1 } }],
  ["of no trip that is not the driver's", refused(4001)],
])('a request that opens too late is refused after a second, if the platform tells %s', async (_, answer) => {
  const { sent } = answerByPath({ 'trip/55': answer, ...answers })
  const report = vi.spyOn(Slack, 'postRequestTimerZero').mockReturnValue()
  await mount({ body }, 300)
  expect(report).toHaveBeenCalledExactlyOnceWith(55, 1)
  await pass(1)
  await expect.poll(route).toEqual(home)
  await expect.poll(() => stepsIn(sent)).toEqual([{ ...rejected, auto_reject: 'Y' }])
})

test.each([
  ['a trip', {}, false, 'OnTrip'],
  ['a trip for later', { is_schedule: '1' }, false, 'ScheduleMain'],
  ['the next trip', {}, true, 'OnTrip'],
])(
  'accepting %s in its last second sends no refusal, and does not wait for the vehicle',
  async (_name, fields, nextTrip, name) => {
    if (nextTrip) store.dispatch(setTripField('currentTrip', { id: 3, status: 5, type: 1 }))
    const { sent } = answerByPath({ ...answers, 'vehicle/assign': () => new Promise(() => {}) })
    await mount({ body: { ...body, trip: { ...trip, ...fields } } }, 29)
    await button('ACCEPT').click()
    await pass(3)
    await expect.poll(() => route()[0]).toBe(name)
    expect(stepsIn(sent)).toEqual([{ ...accepted, ...fields, vehicle_id: undefined }])
    expect(slice().nextTrip).toEqual(nextTrip ? { id: 55, status: 3, type: 1 } : {})
  },
)

test('an accepted trip is handed to its screen as a trip record', async () => {
  answerByPath(answers)
  await mount({ body })
  await expect.element(page.getByText('Type : Sedan')).toBeVisible()
  await button('ACCEPT').click()
  const record = {
    trip_status: 1,
    pickup_latitude: '4',
    pickup_longitude: '5',
    dropoff_latitude: '6',
    dropoff_longitude: '7',
    pickup_location: 'Mill Lane 4',
    dropoff_location: 'Quay 1',
    id: 55,
    driver_id: 7,
    user_id: 21,
    trip_type: 1,
    vehicle_type: 'Sedan',
  }
  await expect.poll(route).toEqual(['OnTrip', { trip: record }])
})

test.each([
  ['was refused', [refused(2002)]],
  ['came too late, though the record names no driver,', [refused(2004), { trip: { trip_status: 3 } }]],
])('an accept that %s leads back, and nothing more is sent', async (_what, given) => {
  const replies = [...given]
  const { sent } = answerByPath({ 'trip/55': () => replies.shift(), ...answers })
  await mount({ body })
  await button('ACCEPT').click()
  await expect.poll(route).toEqual(home)
  expect(replies).toEqual([])
  expect(stepsIn(sent)).toEqual([accepted])
  // The server's own message has told the driver.
  expect(notifications.sendNotification).not.toHaveBeenCalled()
})

const JOB_LOST = 'This job was called off, or went to another driver.'
const notices = () => vi.mocked(notifications.sendNotification).mock.calls.map(([{ message }]) => message)

test.each([
  ['has accepted', 61, { trip_status: 3, driver_id: '7' }, 'OnTrip', []],
  ['has given to another driver', 62, { trip_status: 3, driver_id: 8 }, 'Home', [JOB_LOST]],
  ['has cancelled', 63, { trip_status: 7, driver_id: 7 }, 'Home', [JOB_LOST]],
  ['refuses to show', 64, refused(2004), 'Home', [JOB_LOST]],
])(
  'after a lost reply to an accept, a trip that the server %s opens, or its loss is told',
  async (_what, trip_id, known, name, told) => {
    const replies = [lost, 'trip_status' in known ? { trip: known } : known]
    answerByPath({ [`trip/${trip_id}`]: () => replies.shift(), ...answers })
    await mount({ body: { ...body, trip: { ...trip, trip_id } } })
    await button('ACCEPT').click()
    await expect.poll(() => route()[0]).toBe(name)
    expect(replies).toEqual([])
    expect(notices()).toEqual(told)
  },
)

test.each<[string, ...(object | typeof lost)[]]>([
  ['is lost as the server goes under maintenance', lost, { ...refused(-1), under_maintainance: 'Y' }],
  ['is lost as the server refuses without a reason', lost, refused(500)],
  ['says that the server is under maintenance', { ...refused(-1), under_maintainance: 'Y' }, lost],
])('an accept whose reply %s waits until the server answers', async (_what, ...given) => {
  const replies: (object | typeof lost)[] = [...given]
  const his = { trip: { trip_status: 3, driver_id: 7 } }
  answerByPath({ 'trip/66': () => replies.shift() ?? his, ...answers })
  const asked = { ...body, trip: { ...trip, trip_id: 66 } }
  store.dispatch(setTripField('newTripRequest', { id: 66, status: 1, type: 1, body: asked }))
  await mount({ body: asked })
  await button('ACCEPT').click()
  await until(() => replies.length === 0 && route()[0] === home[0])
  await pass(3)
  await expect.poll(() => route()[0]).toBe('OnTrip')
  expect(notices()).toEqual([])
})

test('if an accept has not reached the server in time, the driver is told that the job is lost, and gets it if a slow server gives it to him after all', async () => {
  let answer: object | typeof lost = lost
  let active = {}
  const { sent } = answerByPath({ 'trip/65': () => answer, active_trip: () => active, ...answers })
  const late = { ...body, trip: { ...trip, trip_id: 65 } }
  store.dispatch(setTripField('newTripRequest', { id: 65, status: 1, type: 1, body: late }))
  await mount({ body: late }, 28)
  await button('ACCEPT').click()
  await until(() => route()[0] === home[0])
  answer = { trip: { trip_status: 1 } }
  await pass(3)
  await until(() => notices().length > 0)
  expect(notices()).toEqual([JOB_LOST])
  answer = { trip: { trip_status: 3, driver_id: 7 } }
  active = { id: 65, type: 1 }
  await pass(40)
  await expect.poll(() => route()[0]).toBe('OnTrip')
  // The driver has accepted the trip, so the phone does not refuse it for him.
  expect(sent('trip/65').filter(Boolean)).toEqual([accepted])
})

/** Milliseconds for which the driver waits for the answer to his accept. */
const ACCEPT_PATIENCE = 20_000

/** Stores the request as the live channel does. */
const keep = () => store.dispatch(setTripField('newTripRequest', { id: 55, status: 1, type: 1, body }))

test('if an accept never reached the server, the request opens again with the time that is left', async () => {
  const reading = answerLater()
  const replies = [lost, () => reading.promise, {}]
  const { sent } = answerByPath({ 'trip/55': () => replies.shift(), ...answers })
  keep()
  await mount({ body })
  await button('ACCEPT').click()
  await until(() => replies.length === 1)
  expect(replies).toHaveLength(1)
  await pass(4)
  reading.resolve({ trip: { trip_status: 1 } })
  await until(() => timer.elements().length > 0)
  await expect.element(timer).toHaveTextContent('26')
  await button('ACCEPT').click()
  await expect.poll(() => route()[0]).toBe('OnTrip')
  expect(sent('trip/55').filter(Boolean)).toEqual([accepted, accepted])
  expect(keptRequests()).toEqual([])
})

test('an accept on which a slow server acts just as the phone asks about it leads to the trip', async () => {
  shortenWait(ACCEPT_PATIENCE)
  const [accept, question] = [answerLater(), answerLater()]
  const replies = [accept, question]
  const his = { trip: { trip_status: 3, driver_id: 7 } }
  answerByPath({ 'trip/55': () => replies.shift()?.promise ?? his, ...answers })
  keep()
  await mount({ body })
  await button('ACCEPT').click()
  await until(() => replies.length === 0)
  accept.resolve({})
  await until(() => outlastingCalls(55).length === 0)
  question.resolve({ trip: { trip_status: 1 } })
  await expect.poll(() => route()[0]).toBe('OnTrip')
})

test('if the server does not answer after an accept, the driver can go on, and the request comes back', async () => {
  let answer: object | typeof lost = lost
  const { sent } = answerByPath({ 'trip/55': () => answer, ...answers })
  keep()
  await mount({ body })
  await button('ACCEPT').click()
  await until(() => route()[0] === home[0])
  expect(route()).toEqual(home)
  await pass(3)
  answer = { trip: { trip_status: 1 } }
  await pass(3)
  await until(() => timer.elements().length > 0)
  await expect.element(timer).toHaveTextContent('24')
  expect(openRoutes()).toEqual(['Home', 'NewRequestScreen'])
  await pass(24)
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(sent('trip/55').filter(Boolean)).toEqual([accepted])
})

test.each([
  ['is his', { trip_status: 3, driver_id: 7 }, 'OnTrip', []],
  // The request came 40 seconds ago, so its time is up.
  ['is still open', { trip_status: 1 }, 'NewRequestScreen', [JOB_LOST]],
])(
  'if the page ends during an accept, the next page asks the server: the trip %s',
  async (_what, known, name, told) => {
    const { sent } = answerByPath({ 'trip/55': { trip: known }, ...answers })
    keep()
    keepAccept({ id: 55, type: 1 })
    await mount({ body }, 40)
    await expect.poll(() => sent('trip/55')).toEqual([undefined])
    await expect.poll(() => route()[0]).toBe(name)
    if (told.length > 0) await pass(1)
    await expect.poll(notices).toEqual(told)
    expect(stepsIn(sent)).toEqual([])
  },
)

test.each([
  ['to another driver', { trip_status: 3, driver_id: 8 }, [], [JOB_LOST]],
  ['to him after all', { trip_status: 3, driver_id: 7 }, ['OnTrip'], []],
])(
  'a trip that rings again after a lost accept is not lost because a newer one takes its place; it goes %s',
  async (_whom, end, beneath, told) => {
    const offered = { trip: { trip_status: 1 } }
    const replies = [lost, offered, offered]
    answerByPath({ 'trip/55': () => replies.shift() ?? { trip: end }, ...answers })
    keep()
    await mount({ body })
    await button('ACCEPT').click()
    await until(() => replies.length === 1)
    await expect.element(button('ACCEPT')).toBeEnabled()
    const newer = { ...body, request_time_out: 60, trip: { ...trip, trip_id: 56 } }
    store.dispatch(setTripField('newTripRequest', { id: 56, status: 1, type: 1, body: newer }))
    NavigationService.reset('NewRequestScreen', { body: newer })
    await until(() => replies.length === 0)
    await pass(10)
    expect(notices()).toEqual([])
    await pass(21)
    await expect.poll(notices).toEqual(told)
    await expect.poll(openRoutes).toEqual([...beneath, 'NewRequestScreen'])
  },
)

test('a driver who has signed in since reads nothing of a trip that the driver before him has accepted', async () => {
  const call = answerLater()
  vi.mocked(outlastingCalls).mockReturnValueOnce([call.promise.then(() => {})])
  const { sent } = answerByPath(answers)
  await mount({ body }, 30)
  // The server does not seem to have heard him, so it rings again.
  askFor({ id: 55, type: 1 })
  hearAnswer({ id: 55, type: 1 }, false)
  await pass(1)
  await expect.poll(() => vi.mocked(outlastingCalls).mock.calls.length).toBe(1)
  signInDriver({ user: { id: 9 }, token: 'Token 9' })
  const before = sent('trip/55').length
  call.resolve({})
  await expect.poll(() => sent('trip/55').length).toBe(before + 1)
  await pass(1)
  expect(notices()).toEqual([])
})

test('without a network nothing is sent, and the driver can press again', async () => {
  const { sent } = answerByPath(answers)
  await mount({ body })
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  await button('ACCEPT').click()
  await expect.element(page.getByText('Please check your internet connection.')).toBeVisible()
  await expect.element(button('Reject')).toBeEnabled()
  expect(sent('trip/55')).toEqual([])
})

test('the back button asks before it refuses the request', async () => {
  const { sent } = answerByPath(answers)
  await mount({ body })
  await userEvent.keyboard('{Escape}')
  await button('NO').click()
  await expect.element(button('NO')).not.toBeInTheDocument()
  expect(route()[0]).toBe('NewRequestScreen')
  await userEvent.keyboard('{Escape}')
  await button('YES').click()
  await expect.poll(route).toEqual(home)
  expect(sent('trip/55')).toEqual([{ ...rejected, is_schedule: 0 }])
})

test('an older request that ends does not take countdown, sound, notice or screen from a newer one', async () => {
  const { sent } = answerByPath(answers)
  await mount({ body }, 10)
  await expect.element(timer).toHaveTextContent('20')

  FlashMessage.show({ message: 'An earlier trip was cancelled' })
  ring()
  const playing = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  const newer = { ...body, trip: { ...trip, trip_id: 56 } }
  store.dispatch(setTripField('newTripRequest', { id: 56, status: 1, type: 1, body: newer }))
  NavigationService.reset('NewRequestScreen', { body: newer })
  await expect.poll(() => stepsIn(sent)).toEqual([{ ...rejected, auto_reject: 'K', is_schedule: 0 }])
  await expect.element(timer).toHaveTextContent('30')
  await pass(3)
  await expect.element(timer).toHaveTextContent('27')
  const { bottom } = page.getByText('An earlier trip').element().getBoundingClientRect()
  expect(bottom).toBeLessThan(button('ACCEPT').element().getBoundingClientRect().top)
  expect(route()[0]).toBe('NewRequestScreen')
  expect(playing).not.toHaveBeenCalled()
  expect(endJobNotices).not.toHaveBeenCalledWith(expect.objectContaining({ id: 56 }), 'look')
})

test('a job that another driver got while it rang is not refused when the time is up', async () => {
  const { sent } = answerByPath({ 'trip/55': { trip: { trip_status: 3, driver_id: 8 } }, ...answers })
  await mount({ body }, 27)
  await pass(3)
  await expect.poll(route).toEqual(home)
  await expect.poll(() => sent('trip/55')).toHaveLength(1)
  await pass(5)
  expect(stepsIn(sent)).toEqual([])
})

test.each([
  ['taken', () => {}, {}, { id: 55, status: 3, type: 1 }, ['New Trip Request']],
  ['cancelled, after it was accepted', () => dropJob({ id: 55, type: 1 }), {}, {}, []],
  ['refused', () => {}, refused(2002), {}, [expect.stringContaining('was called off')]],
])(
  'with a rider aboard, a popup without an answer to its accept closes soon; the trip is later %s',
  async (_what, happen, answer, nextTrip, told) => {
    const reply = answerLater()
    answerByPath({ 'trip/55': () => reply.promise, ...answers })
    store.dispatch(setTripField('trip', { id: 3 }))
    store.dispatch(setTripField('currentTrip', { id: 3, type: 1, status: 5 }))
    keep()
    const showInRed = vi.spyOn(Snackbar, 'show')
    await mount({ body })
    await button('ACCEPT').click()
    await expect.element(button('Reject')).toBeDisabled()
    await pass(5)
    await expect.poll(route).toMatchObject(['OnTrip', { trip: { id: 3 } }])
    expect(areHandsFull(), 'while it may become his next one').toBe(true)
    happen()
    reply.resolve(answer)
    await expect.poll(() => [keptRequests(), slice().nextTrip, notices()]).toEqual([[], nextTrip, told])
    expect(showInRed, 'above the running trip').not.toHaveBeenCalled()
  },
)

test('an accept that came too late leads back home, even if the next reply is lost', async () => {
  const replies: (object | typeof lost)[] = [refused(2004), lost]
  answerByPath({ 'trip/55': () => replies.shift() ?? { trip: { trip_status: 3 } }, ...answers })
  keep()
  await mount({ body })
  await button('ACCEPT').click()
  await until(() => replies.length === 0 && route()[0] === home[0])
  await pass(3)
  await expect.poll(keptRequests).toEqual([])
  expect(route()).toEqual(home)
})

test("a job that becomes the driver's while it rings is not refused when the time is up", async () => {
  const { sent } = answerByPath({ 'trip/55': { trip: { trip_status: 3, driver_id: 7 } }, ...answers })
  await mount({ body }, 27)
  await pass(3)
  await expect.poll(() => route()[0]).toBe('OnTrip')
  expect(stepsIn(sent)).toEqual([])
  expect(slice().currentTrip).toEqual({ id: 55, status: 3, type: 1 })
})

test('a trip that was accepted just before a newer request came is not lost', async () => {
  const reply = answerLater()
  const { sent } = answerByPath({ 'trip/55': () => reply.promise, ...answers })
  await mount({ body })
  await button('ACCEPT').click()
  await expect.poll(() => sent('trip/55')).not.toEqual([])
  ring()
  NavigationService.reset('NewRequestScreen', { body: { ...body, trip: { ...trip, trip_id: 56 } } })
  await expect.element(button('ACCEPT')).toBeEnabled()
  reply.resolve({})
  await expect.poll(() => slice().currentTrip).toEqual({ id: 55, status: 3, type: 1 })
  expect(route()[0]).toBe('NewRequestScreen')

  await button('ACCEPT').click()
  await expect.poll(route).toMatchObject(['OnTrip', { trip: { id: 55 } }])
  expect(slice().nextTrip).toEqual({ id: 56, status: 3, type: 1 })
})

test.each([
  [55, 56],
  [56, 55],
])('of two accepted trips %i is cancelled, and the driver goes on with %i', async (gone, left) => {
  const reply = answerLater()
  answerByPath({ 'trip/55': () => reply.promise, 'trip/56': {}, ...answers })
  keep()
  await mount({ body })
  await button('ACCEPT').click()
  await expect.poll(() => isAskedFor({ id: 55, type: 1 })).toBe(true)
  ring()
  const newer = { ...body, trip: { ...trip, trip_id: 56 } }
  store.dispatch(setTripField('newTripRequest', { id: 56, status: 1, type: 1, body: newer }))
  NavigationService.reset('NewRequestScreen', { body: newer })
  await expect.element(button('ACCEPT')).toBeEnabled()
  await button('ACCEPT').click()
  await expect.poll(areHandsFull).toBe(true)

  dropJob({ id: gone, type: 1 })
  expect(areHandsFull(), 'and there is room again').toBe(false)
  if (left === 55) reply.resolve({})
  await expect.poll(route).toMatchObject(['OnTrip', { trip: { id: left } }])
  // The late answer changes nothing.
  reply.resolve({})
  await expect.poll(keptRequests).toEqual([])
  expect(slice()).toMatchObject({ currentTrip: { id: left }, nextTrip: {} })
})

test.each<[EventBusKey, object, string]>([
  ['onUserCancel', { trip_id: '55' }, 'Rider has cancelled the trip.'],
  ['onAdminCancel', {}, 'Admin has cancelled the trip.'],
])('%s %j closes the request, that of another trip does not', async (event, data, text) => {
  const { sent } = answerByPath(answers)
  await mount({ body })
  EventBus.post(event, { trip_id: 54 })
  await pass(1)
  await expect.element(timer).toHaveTextContent('29')
  EventBus.post(event, data)
  await expect.element(page.getByText(text)).toBeVisible()
  expect(route()).toEqual(home)
  await expect.element(button('ACCEPT')).not.toBeInTheDocument()
  expect(sent('trip/55')).toEqual([])
  expect(endJobNotices).toHaveBeenCalledWith(expect.objectContaining({ id: 55, type: 1 }), 'look')
})

const noticesShown = () =>
  vi.mocked(notifications.sendNotification).mock.calls.map(([{ title, message }]) => `${title} ${message}`)

test.each([
  ['reads nothing if a trip is cancelled that he was only asked about', 1, 'ACCEPT', []],
  [
    'reads by a notice with its number that a trip is cancelled that he was given',
    3,
    'OKAY',
    ['#T-9 Rider has cancelled the trip.'],
  ],
])('a driver with a rider aboard %s', async (_what, status, answer, notices) => {
  answerByPath(answers)
  store.dispatch(setTripField('currentTrip', { id: 3, status: 5, type: 1 }))
  await mount({ body: { ...body, trip: { ...trip, status } } })
  await expect.element(button(answer)).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 55 })
  await expect.element(button(answer)).not.toBeInTheDocument()
  expect(page.getByText('Rider has cancelled the trip.').query()).toBeNull()
  expect(noticesShown()).toEqual(notices)
})

test('a trip that was given to the driver and has put down his order is named when it is cancelled', async () => {
  answerByPath(answers)
  store.dispatch(setTripField('currentTrip', { id: 3, status: 4, type: 7 }))
  await mount({ body: { ...body, trip: { ...trip, status: 3 } } })
  await expect.element(button('OKAY')).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 55 })
  await expect.element(button('OKAY')).not.toBeInTheDocument()
  expect(noticesShown()).toEqual(['#T-9 Rider has cancelled the trip.'])
})

test.each([
  [['ParcelOnTrip'], 'ParcelOnTrip'],
  [[], 'Home'],
] as const)(
  'a request that was cancelled before its popup opened above %j leads to %s',
  async (beneath, next) => {
    answerByPath(answers)
    ring()
    loseJob({ id: 55, type: 1 }, { isSilent: true })
    await mountStack({ NewRequestScreen, ParcelOnTrip: Elsewhere }, [
      ...beneath.map(name => ({ name })),
      { name: 'NewRequestScreen', params: { body } },
    ])
    await expect.poll(openRoutes).toEqual([next])
  },
)

test('a request that ends beneath another one does not close that one', async () => {
  answerByPath(answers)
  await mount({ body })
  NavigationService.push('FoodNewRequest', { body: { id: 3 } })
  await expect.poll(() => route()[0]).toBe('FoodNewRequest')
  EventBus.post('onUserCancel', { trip_id: 55 })
  await expect.poll(openRoutes).toEqual(['FoodNewRequest'])
})

test('a trip that was given to the driver only asks for his OKAY', async () => {
  const { sent } = answerByPath(answers)
  await mount({ body: { ...body, trip: { ...trip, status: 3 } } })
  expect(slice().currentTrip).toEqual({ id: 55, status: 3, type: 1 })
  expect(timer.query()).toBeNull()
  expect(button('Reject').query()).toBeNull()
  await userEvent.keyboard('{Escape}')
  await pass(40)
  await button('OKAY').click()
  await expect.poll(() => route()[0]).toBe('OnTrip')
  expect(sent('trip/55')).toEqual([])
})

test('a trip that was given to the driver and is cancelled no longer counts as his job', async () => {
  answerByPath(answers)
  await mount({ body: { ...body, trip: { ...trip, status: 3 } } })
  EventBus.post('onUserCancel', { trip_id: 55 })
  await expect.poll(route).toEqual(home)
  expect(slice().currentTrip).toEqual({})
})

test('popups that lie on each other count and close separately, and the requests beneath are kept', async () => {
  const { sent } = answerByPath(answers)
  const offer = (id: number) => {
    const request = { ...body, trip: { ...trip, trip_id: id, trip_number: id } }
    coverRequests({ isStacked: true })
    store.dispatch(setTripField('newTripRequest', { id, status: 1, type: 1, body: request }))
    return { body: request }
  }
  await mount(offer(55), 10)
  for (const id of [56, 57]) {
    ring()
    NavigationService.push('NewRequestScreen', offer(id))
    await expect.element(page.getByText(`#${id}`)).toBeVisible()
  }
  await pass(2)
  EventBus.post('onUserCancel', { trip_id: 56 })
  await expect.element(page.getByText('#56')).not.toBeInTheDocument()
  const keptIds = () => keptRequests().map(({ request }) => request.id)
  expect(keptIds()).toEqual([55, 57])
  EventBus.post('onUserCancel', { trip_id: 57 })
  await expect.element(page.getByText('#57')).not.toBeInTheDocument()
  await expect.element(timer).toHaveTextContent('18')
  expect(keptIds()).toEqual([55])
  expect([55, 56, 57].flatMap(id => sent(`trip/${id}`))).toEqual([])
})

test.each([
  ['a parcel of the same id', {}, 'onUserCancel' as const],
  ['a parcel, with a trip waiting behind it', { id: 4, status: 3, type: 1 }, undefined],
])('a request during %s does not change it, and leads back to it', async (_what, next, event) => {
  const { sent } = answerByPath(answers)
  const parcel = { id: 55, status: 5, type: 8 }
  store.dispatch(setTripField('currentTrip', parcel))
  store.dispatch(setTripField('nextTrip', next))
  await mount({ body })
  if (event) EventBus.post(event, { trip_id: 55 })
  await expect.poll(route).toEqual(['ParcelOnTrip', { trip: { id: 55 } }])
  expect(slice()).toMatchObject({ currentTrip: parcel, nextTrip: next })
  await expect.poll(() => stepsIn(sent)).toEqual('id' in next ? [{ ...rejected, is_schedule: 0 }] : [])
})
