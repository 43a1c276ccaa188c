import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { readLists } from '#/live/inHand/readLists'
import * as notifications from '#/live/notifications/PushNotificationHandler'
import { lost } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { routeName, serverTrip, setUp, trip } from '#/testing/taxiTrip'
import { ScheduleReminder } from './ScheduleReminder'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function remind(body: object, age = 0, answers = {}) {
  const usual = { 'trip/schedule_': {}, active_trip: {} }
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

test('the time to confirm begins when he sees it, and gives the trip back only as it runs out before his eyes', async () => {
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

test.each([
  ['is on the trip', { id: 51, type: 1 }, 'OnTrip'],
  ['is on another', { id: 51, type: 8 }, 'Home'],
  ['is free', {}, 'ScheduleReminder'],
])('after a confirmation without a reply the server says that he %s', async (_what, active_trip, name) => {
  const { asked } = await remind({ confirmation: 'Y' }, 0, { 'trip/schedule_': lost, active_trip })
  await button('OKAY').click()
  await expect.poll(() => asked('active_trip')).toHaveLength(1)
  await expect.poll(routeName).toBe(name)
  // Of this trip it has said nothing bad.
  expect(notifications.sendNotification).not.toHaveBeenCalled()
  if (name === 'ScheduleReminder') await expect.element(button('Reject')).toBeEnabled()
})

test('a confirmation that reached nobody gives no booking back, however long ago he was reminded', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  let active_trip: object = lost
  const answers = { 'trip/schedule_': lost, active_trip: () => active_trip }
  const { sent } = await remind({ confirmation: 'Y', request_time_out: 20 }, 700_000, answers)
  store.dispatch(setTripField('newTripRequest', { id: 51, status: 3, type: 1, isReminder: true, body: {} }))
  await button('OKAY').click()
  await expect.poll(routeName).toBe('Home')
  active_trip = {}
  await vi.advanceTimersByTimeAsync(3000)
  await expect.poll(routeName).toBe('ScheduleReminder')
  expect(sent('schedule_cancel/51')).toEqual([])
})

test('one that he gives back is not told as lost, though his list names it until the server has heard him', async () => {
  const trips = [{ id: 51, trip_status: 3 }]
  const taxi = { active: { type: 1 } }
  await remind({ confirmation: 'Y' }, 0, { 'trip/scheduled': () => ({ trips }) })
  await button('Reject').click()
  await button('YES').click()
  await expect.poll(routeName).toBe('Home')
  await readLists(taxi)
  expect(trip().listedJobs).toHaveLength(1)
  trips.pop()
  serverTrip.trip_status = 1
  await readLists(taxi)
  expect(trip().listedJobs).toEqual([])
  expect(notifications.sendNotification).not.toHaveBeenCalled()
})

test('only the cancellation of this trip closes it, and nothing is given back', async () => {
  const { sent } = await remind({ confirmation: 'Y' })
  await expect.element(page.getByRole('timer')).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 52 })
  expect(routeName()).toBe('ScheduleReminder')
  EventBus.post('onAdminCancel', { trip_id: '51' })
  await expect.element(page.getByText('Admin has cancelled the trip.')).toBeVisible()
  await expect.element(page.getByText('The screen Home')).toBeVisible()
  expect(sent('schedule_')).toEqual([])
})

test.each([
  ["LET'S PICK A PASSENGER", 'OnTrip', { id: 51, status: 3, type: 1 }],
  ['Close', 'Home', {}],
])('a mere notice calls nobody: %s leads to %s', async (name, route, inHand) => {
  const { sent } = await remind({ confirmation: 'N' })
  await expect.element(page.getByText('#2051')).toBeVisible()
  await expect.element(page.getByRole('timer')).not.toBeInTheDocument()
  await button(name).click()
  await expect.poll(routeName).toBe(route)
  expect(trip().currentTrip).toEqual(inHand)
  expect(sent('schedule_')).toEqual([])
})
