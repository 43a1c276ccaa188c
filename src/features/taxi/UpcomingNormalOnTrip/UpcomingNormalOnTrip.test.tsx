/*
 * Runs the screen of a booked trip against a simulated server, whose record `serverTrip` the tests
 * change in mid-course. They cover three things: when the start button opens, what a start does if
 * the trip has changed meanwhile, and how cancellations by the driver or the rider end the screen.
 * Many cases depend on order, since a reply is held open or the server's record is altered between
 * two steps.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { noteHis } from '#/live/inHand/lastWord'
import { readLists } from '#/live/inHand/readLists'
import * as notifications from '#/live/notifications/PushNotificationHandler'
import { refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { refusal, rider, routeName, serverTrip, setUp, trip } from '#/testing/taxiTrip'
import { UpcomingNormalOnTrip } from './UpcomingNormalOnTrip'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
// With `spy` the real functions still run, but their calls are recorded, so the tests can count
// the notifications.
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => {
  // Several tests fake the clock. Left in place, it would stand still for the tests that follow.
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const mount = () => mountScreen('UpcomingNormalOnTrip', UpcomingNormalOnTrip, { trip: { id: 51 } })
const start = button(/^LET'S PICK UP$/)

/** Goes through the cancellation up to the question for a reason. That screen is above this one. */
async function askToCancel() {
  // Must read `onCancel` from the params before going back, since `getRoute` then returns another
  // route. The caller can so choose the moment of the cancellation and the reason.
  await button('On the way to pick up rider').click()
  await button('CANCEL TRIP').click()
  await button('YES, CANCEL').click()
  await expect.poll(routeName).toBe('CancelTrip')
  const { params } = NavigationService.getRoute() ?? {}
  NavigationService.goBack()
  return (params as { onCancel: (reason: number) => void }).onCancel
}

test('a booking that the driver cancels is not told as lost, even if his list lacks it before the reply', async () => {
  // Both bookings are the driver's, but the server's list is empty, so both look lost. Their start
  // lies so far ahead that neither falls due during the test.
  const booked = [51, 52].map(id => ({ id, type: 1, status: 3, startsAt: Number.MAX_SAFE_INTEGER }))
  setUp({}, { listedJobs: booked }, { 'trip/scheduled': { trips: [] } })
  await mount()
  const cancel = await askToCancel()
  // Replaced by the real `resolve` once the step is sent. Until then the reply is held open, which
  // gives the list time to arrive first.
  let answer = (_answer: object) => {}
  refusal.step = () =>
    new Promise(resolve => {
      answer = resolve
    })
  // The cancellation has to be under way before the lists are read. In the other order, trip 51
  // would rightly be told as lost.
  cancel(3)
  serverTrip.trip_status = 7
  await readLists()
  // The other booking is told as lost.
  expect(notifications.sendNotification).toHaveBeenCalledOnce()
  // Left open, the call would fail after 20 seconds, in the midst of another test.
  answer({})
  await expect.poll(routeName).toBe('Home')
})

test("the start button waits for the trip's time, but not for the rider's record", async () => {
  // Only `Date` is faked. It stands still until it is set, while real timers go on, so that
  // polling and redrawing still work.
  vi.useFakeTimers({ toFake: ['Date'] })
  // 75,000 ms are 75 seconds, which the button shows as 00:01:15.
  const trip_request_time = new Date(Date.now() + 75_000).toISOString()
  // The rider's record never arrives, so a button that opens has not waited for it.
  setUp({ trip_request_time }, {}, { 'auth/user': () => new Promise<object>(() => {}) })
  await mount()
  await expect.element(button("LET'S PICK UP IN 00:01:15 MINS")).toBeDisabled()
  // Moves the clock exactly to the trip's time, so the button must open at that moment and not
  // just after it.
  vi.setSystemTime(Date.now() + 75_000)
  await expect.element(start).toBeEnabled()
})

test('the start of a trip that was just accepted waits, too, even if its record still says "offered"', async () => {
  // The clock is real here, so the hour soon falls below 60 minutes and the label begins with 00.
  setUp({ trip_status: 1, trip_request_time: new Date(Date.now() + 3_600_000).toISOString() })
  // Noted before the screen opens, so the trip counts as the driver's although its record still
  // has the status of an offer.
  noteHis({ id: 51, type: 1 })
  await mount()
  await expect.element(button(/^LET'S PICK UP IN 00:/)).toBeDisabled()
})

test('a phone whose clock is slow does not delay the start', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  // The phone is 20 minutes behind the server. A trip set for 20 minutes from now by the phone's
  // clock is therefore due at once.
  const clockAhead = -20 * 60_000
  setUp({ trip_request_time: new Date(Date.now() - clockAhead).toISOString() }, { clockAhead })
  await mount()
  await expect.element(start).toBeEnabled()
})

test('a driver who is at the pickup early sees how long it is until the trip is due', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  setUp({ trip_status: 9, trip_request_time: new Date(Date.now() + 75_000).toISOString() })
  await mount()
  await expect.element(page.getByRole('timer')).toHaveTextContent('01:15')
})

test('while the trip is loaded again, its rider and its start button stay', async () => {
  // The first answer comes at once and the second never does. A name that still shows after the
  // reload can only be the one loaded before.
  const answer = vi.fn(async () => ({ user: rider }))
  setUp({}, {}, { 'auth/user': answer })
  await mount()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  answer.mockReturnValue(new Promise(() => {}))
  serverTrip.pickup_location = 'Quay 1'
  // Makes the screen load the trip again. The new pickup proves that the trip has arrived, and the
  // two calls prove that the rider was asked for again.
  EventBus.post('catch_up', undefined)
  await expect.element(page.getByText('Quay 1').first()).toBeVisible()
  expect(answer).toHaveBeenCalledTimes(2)
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await expect.element(start).toBeEnabled()
})

test('a manual trip that is running shows the time and distance that the phone has measured', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  // The distance comes from the measured road. Its duration is 0, so the time must come from the
  // noted start: 200 seconds ago makes 3 full minutes, shown as 3.00. The note's key is made of
  // type and id.
  const road = { trip_id: 51, path: [], distance: 2.5, pickUpDistance: 0, duration: 0 }
  const currentTrip = { id: 51, status: 5, type: 1 }
  setUp(
    { trip_status: 5, is_manual: 1 },
    { currentTrip, tripPath: [road], jobNotes: { '1 51': { startTimeStamp: Date.now() - 200_000 } } },
  )
  await mount()
  await expect.element(button(/2\.50 km.*3\.00 min/)).toBeVisible()
})

/**
 * What a start must send: the new status together with driver and rider.
 */
const step = { trip_status: 4, driver_id: 7, user_id: 9 }

// A record that lacks its driver or status does not stop the start. One that names another driver
// does, and no step is sent. A trip already under way is taken up as it is, again without a step.
// If the step itself is refused with 2002, the driver ends up at Home with no current trip.
test.each([
  ['as it was', {}, undefined, 'OnTrip', [step], 4],
  ['his without a word of its driver', { driver_id: undefined }, undefined, 'OnTrip', [step], 4],
  ['his without a word of its status', { trip_status: null }, undefined, 'OnTrip', [step], 4],
  ['given to another driver', { driver_id: 8 }, undefined, 'Home', [], undefined],
  ['under way already', { trip_status: 5 }, undefined, 'OnTrip', [], 5],
  ['cancelled at the last moment', {}, refused(2002), 'Home', [step], undefined],
])('the start of a trip that is %s', async (_case, meanwhile, answer, route, steps, status) => {
  const { sent } = setUp({ is_schedule: 1 })
  await mount()
  await expect.element(start).toBeEnabled()
  // Changed only after the button is open, so the screen still holds the old record. The press has
  // to look at the server again to notice.
  Object.assign(serverTrip, meanwhile)
  refusal.step = answer
  await start.click()
  await expect.poll(routeName).toBe(route)
  // Requests to this path without a body are dropped, which leaves the steps.
  expect(sent('trip/51').filter(Boolean)).toEqual(steps)
  expect(trip().currentTrip.status).toBe(status)
})

test('a refused cancellation says why, and changes nothing', async () => {
  setUp({})
  await mount()
  const cancel = await askToCancel()
  refusal.step = refused(4001)
  cancel(3)
  await expect.element(page.getByText('No data found!')).toBeVisible()
  expect(routeName()).toBe('UpcomingNormalOnTrip')
  // The trip is still the driver's, so he is told if he loses it.
  vi.mocked(notifications.sendNotification).mockClear()
  // A cancellation under way silences the news of a lost trip. After the refusal that must no
  // longer hold, so this event has to raise a notification.
  EventBus.post('onUserCancel', { trip_id: 51 })
  expect(notifications.sendNotification).toHaveBeenCalledOnce()
})

test('a cancellation closes the screen once the driver leaves the chat, and his running trip goes on', async () => {
  const running = { trip: { id: 40, trip_status: 5 }, currentTrip: { id: 40, status: 5, type: 1 } }
  const booked = { id: 51, type: 1, status: 3, number: 2051, startsAt: Number.MAX_SAFE_INTEGER }
  setUp({}, { ...running, listedJobs: [booked] })
  // An earlier test has lost this trip.
  noteHis({ id: 51, type: 1 })
  await mount()
  await expect.element(start).toBeEnabled()
  // News about another trip must leave this screen alone.
  EventBus.post('onUserCancel', { trip_id: 52 })
  expect(routeName()).toBe('UpcomingNormalOnTrip')

  // With the chat on top, the screen may not close at once, or it would disturb the chat. It
  // closes when the driver comes back.
  NavigationService.push('Chat')
  await expect.element(page.getByText('The screen Chat')).toBeVisible()
  vi.mocked(notifications.sendNotification).mockClear()
  // The id comes as text here while the booking holds a number, and both must count as the same
  // trip.
  EventBus.post('onUserCancel', { trip_id: '51' })
  // On the screen he would take this for news of the running trip.
  expect(notifications.sendNotification).toHaveBeenCalledWith(expect.objectContaining({ title: '#2051' }))
  await expect.element(page.getByText('User has cancelled the trip.')).not.toBeInTheDocument()
  expect(routeName()).toBe('Chat')
  NavigationService.goBack()
  // Trip 40 is still running, so the way out leads to it and not to Home.
  await expect.poll(routeName).toBe('OnTrip')
  expect(trip()).toMatchObject(running)
})

// Such an event could concern any trip, so the server's record decides. The same event is posted
// twice: the first leaves the screen open, and the second closes it because the status has changed
// in between.
test('a cancellation that names no trip closes the screen only if the server shows the trip as ended', async () => {
  setUp({})
  await mount()
  await expect.element(start).toBeEnabled()
  EventBus.post('onUserCancel', undefined)
  expect(routeName()).toBe('UpcomingNormalOnTrip')

  serverTrip.trip_status = 1
  EventBus.post('onUserCancel', undefined)
  await expect.poll(routeName).toBe('Home')
})
