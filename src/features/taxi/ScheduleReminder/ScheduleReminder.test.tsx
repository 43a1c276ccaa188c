import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { sendAnswers } from '#/live/inHand/answerBooking'
import { holdJob } from '#/live/inHand/heldJobs'
import { unheardAnswers } from '#/live/inHand/keptRequests'
import { forgetKnownLoss } from '#/live/inHand/lastWord'
import { readLists } from '#/live/inHand/readLists'
import * as notifications from '#/live/notifications/PushNotificationHandler'
import { lost, refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountScreen } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { routeName, serverTrip, setUp, trip } from '#/testing/taxiTrip'
import { ScheduleReminder } from './ScheduleReminder'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

async function remind(body: object, age = 0, answers = {}) {
  const usual = { 'trip/schedule_': {}, active_trip: {} }
  // Forgets an earlier loss of this trip, as the code does that rings for the reminder.
  forgetKnownLoss({ id: 51, type: 1 })
  const server = setUp({}, { newTripTimestamp: Date.now() - age }, { ...usual, ...answers })
  await mountScreen('ScheduleReminder', ScheduleReminder, {
    body: {
      driver_id: 7,
      request_time_out: 600,
      trip: { trip_id: 51, trip_number: 2051, status: 3 },
      ...body,
    },
  })
  return server
}

test('the time to confirm begins anew each time the reminder shows; at its end the trip is given back', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  const { sent } = await remind({ confirmation: 'Y', request_time_out: 20 }, 700_000)
  const timer = page.getByRole('timer')
  await expect.element(timer).toHaveTextContent('20')
  await pass(5)
  await expect.element(timer).toHaveTextContent('15')
  NavigationService.push('FoodNewRequest', { body: { id: 3 } })
  await expect.poll(routeName).toBe('FoodNewRequest')
  await pass(60)
  closeRequest()
  await expect.element(timer).toHaveTextContent('20')
  expect(sent('schedule_cancel/51')).toEqual([])
  await pass(20)
  await expect.poll(routeName).toBe('Home')
  expect(sent('schedule_cancel/51')).toEqual([{ driver_id: 7 }])
})

const LOSS = /changed the driver/

test.each([
  ['takes the answer', {}, {}, { id: 51, status: 3, type: 1 }],
  ['has taken it before', refused(500), {}, { id: 51, status: 3, type: 1 }],
  ['has given the trip to another driver', refused(500), { driver_id: 8 }, {}],
])(
  'OKAY opens the trip even if the reply is lost; the answer is sent again until the server %s',
  async (_what, answer, change, inHand) => {
    let reply: object | typeof lost = lost
    const { sent } = await remind({ confirmation: 'Y' }, 700_000, { 'trip/schedule_': () => reply })
    await button('OKAY').click()
    await expect.poll(routeName).toBe('OnTrip')
    await expect.element(page.getByText('Your answer is kept')).toBeVisible()
    expect(trip()).toMatchObject({ currentTrip: { id: 51 }, bookingAnswers: [{ id: 51, isComing: true }] })
    reply = answer
    Object.assign(serverTrip, change)
    sendAnswers()
    await expect.poll(unheardAnswers).toEqual([])
    expect(trip().currentTrip).toEqual(inHand)
    const told = vi.mocked(notifications.sendNotification).mock.calls.map(([{ message }]) => message)
    expect(told).toEqual('driver_id' in change ? [expect.stringMatching(LOSS)] : [])
    expect(sent('schedule_cancel')).toEqual([])
  },
)

test('a trip that is cancelled while the answer OKAY is being sent does not open', async () => {
  // After five seconds the trip opens without the server's answer.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const confirmation = heldAnswers<object>()
  await remind({ confirmation: 'Y' }, 0, { 'trip/schedule_': confirmation.ask })
  await button('OKAY').click()
  EventBus.post('onUserCancel', { trip_id: 51 })
  await expect.poll(routeName).toBe('Home')
  await confirmation.give(0, {})
  await expect.poll(unheardAnswers).toEqual([])
  expect([routeName(), trip().currentTrip]).toEqual(['Home', {}])
})

test('an ignored reminder gives the trip back, even later, but not if the driver has begun it by then', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  const { sent } = await remind({ confirmation: 'Y', request_time_out: 5 }, 0, { 'trip/schedule_': lost })
  await vi.advanceTimersByTimeAsync(5000)
  await expect.poll(routeName).toBe('Home')
  await expect.poll(() => sent('schedule_cancel/51')).toHaveLength(1)
  expect(unheardAnswers()).toMatchObject([{ id: 51, isComing: false }])
  holdJob({ id: 51, type: 1, status: 4 })
  await expect
    .poll(() => {
      sendAnswers()
      return unheardAnswers()
    })
    .toEqual([])
  expect(sent('schedule_cancel/51')).toHaveLength(1)
})

test('a trip that the driver gives back is not told as lost, even if his list still names it for a while', async () => {
  const trips = [{ id: 51, trip_status: 3 }]
  const taxi = { active: { type: 1 } }
  await remind({ confirmation: 'Y' }, 0, { 'trip/scheduled': () => ({ trips }) })
  await button('Reject').click()
  await button('YES').click()
  await expect.poll(routeName).toBe('Home')
  await readLists(taxi)
  expect(trip().listedJobs).toEqual([])
  trips.pop()
  serverTrip.trip_status = 1
  await readLists(taxi)
  expect(trip().listedJobs).toEqual([])
  expect(notifications.sendNotification).not.toHaveBeenCalled()
})

test('only the cancellation of this trip closes the reminder, and the trip is not given back', async () => {
  const { sent } = await remind({ confirmation: 'Y' })
  await expect.element(page.getByRole('timer')).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 52 })
  expect(routeName()).toBe('ScheduleReminder')
  EventBus.post('onAdminCancel', { trip_id: '51' })
  await expect.element(page.getByText('Admin has cancelled the trip.')).toBeVisible()
  await expect.element(page.getByText('The screen Home')).toBeVisible()
  expect(sent('schedule_')).toEqual([])
})

test('a driver with a load aboard reads by a notice that the trip of which he is reminded was cancelled', async () => {
  await remind({ confirmation: 'Y' })
  await expect.element(page.getByRole('timer')).toBeVisible()
  holdJob({ id: 60, type: 9, status: 5 })
  EventBus.post('onUserCancel', { trip_id: 51 })
  const notices = vi.mocked(notifications.sendNotification).mock.calls.map(([{ id }]) => id)
  expect(notices).toEqual(['lost/1/51'])
})

test.each([
  ["LET'S PICK A PASSENGER", 'OnTrip', { id: 51, status: 3, type: 1 }],
  ['Close', 'Home', {}],
])('a reminder without a question sends no answer: %s leads to %s', async (name, route, inHand) => {
  const { sent } = await remind({ confirmation: 'N' })
  await expect.element(page.getByText('#2051')).toBeVisible()
  await expect.element(page.getByRole('timer')).not.toBeInTheDocument()
  await button(name).click()
  await expect.poll(routeName).toBe(route)
  expect(trip().currentTrip).toEqual(inHand)
  expect(sent('schedule_')).toEqual([])
})
