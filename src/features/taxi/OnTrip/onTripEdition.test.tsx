/*
 * Runs the taxi's on-trip screen in a browser against a simulated server, and checks what the
 * driver sees, what is sent and what the store holds. A test prepares the server's record, the
 * store and special replies with setUp, opens the screen with mountTrip, then presses buttons,
 * posts events or alters serverTrip and polls for the outcome. A change to serverTrip reaches the
 * screen when the trip is next loaded. The edition settings are shared by the tests, so the hooks
 * put them back, along with timers and mocks.
 */
import { Linking } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showSessionExpireDailog } from '#/actions/sessionEnd'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { note } from '#/core/store/jobNotes'
import { setSessionField, store } from '#/core/store/store'
import { restartMqttService } from '#/live/channel/LiveChannelService'
import { sendMessageOverMqtt } from '#/live/channel/peerMessages'
import { holdJob } from '#/live/inHand/heldJobs'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { isPushAllowed } from '#/platform/push'
import { refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { closeRequest } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { mountTrip, notes, refusal, routeName, serverTrip, session, setUp, trip } from '#/testing/taxiTrip'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
vi.mock('#/live/location/LocationService', () => ({
  getAddressFromLatLng: vi.fn(),
  getLatestLocation: vi.fn(),
}))
// With spy the real module still runs and its calls are recorded, so a test can count the
// messages.
vi.mock('#/live/channel/peerMessages', { spy: true })
vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))
vi.mock('#/platform/push', { spy: true })

/**
 * The same object as EditionConfig, typed without readonly. An assignment to it changes the
 * settings that the app itself reads.
 */
const edition: { -readonly [Key in keyof typeof EditionConfig]?: (typeof EditionConfig)[Key] } = EditionConfig
/**
 * A copy from before the first test. A test that changes a setting not listed in afterEach must
 * add its key there, or the change leaks into the tests that follow.
 */
const usual = { ...EditionConfig }

/**
 * Must run after setUp, because without a company_config in the session it changes nothing.
 */
function changeConfig(change: (config: CompanyConfig) => CompanyConfig): void {
  const { company_config } = session()
  if (company_config) store.dispatch(setSessionField('company_config', change(company_config)))
}

const expectRatings = () => expect.element(page.getByText('The screen Ratings')).toBeVisible()

beforeEach(() => {
  // Ending a trip needs an address: with an empty one the end is not sent.
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Platform Road 4')
})
afterEach(() => {
  // Done here and not in the tests, so that a failed test does not leave its fake time to the next
  // one.
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.clearAllMocks()
  for (const key of ['waitingTimerEnabled', 'endTripConfirmation', 'onTripSwipButton'] as const)
    Object.assign(edition, { [key]: usual[key] })
})

test('the trip is loaded again while the link is down, and whenever messages may have been missed', async () => {
  // Only the interval functions are faked. Polling and replies go on in real time while the test
  // advances the reloads by hand.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const { asked, sent } = setUp({ trip_status: 5 }, {}, { 'alert/sos': {} })
  store.dispatch(setSessionField('fcmToken', 'token'))
  const screen = await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  const calls = () => asked('v3.2/trip/51').length
  // Opening the screen may load the trip more than once, so the later loads are counted from here.
  const opening = calls()
  // The event causes one load, and the minute after it adds none while the link is up.
  EventBus.post('catch_up', undefined)
  vi.advanceTimersByTime(60_000)
  await expect.poll(calls).toBe(opening + 1)

  // The second event must not start a second timer. One minute adds two loads, which makes 1 + 2 =
  // 3 since the opening.
  EventBus.post('MqttDisconnect', undefined)
  EventBus.post('MqttDisconnect', undefined)
  vi.advanceTimersByTime(60_000)
  await expect.poll(calls).toBe(opening + 3)
  EventBus.post('disconnectOnDelay', undefined)
  // The SOS button on the map is covered.
  await button('SOS').click()
  await expect.poll(() => sent('alert/sos')).not.toEqual([])
  await button('RETRY').click()
  expect(restartMqttService).toHaveBeenCalledOnce()
  await expect.element(button('RETRY')).not.toBeInTheDocument()

  // Once the link is back the repeated loading stops, so another minute leaves the count at 3.
  EventBus.post('MqttConnect', undefined)
  vi.advanceTimersByTime(60_000)
  await expect.poll(calls).toBe(opening + 3)

  EventBus.post('MqttDisconnect', undefined)
  serverTrip.trip_status = 7
  // Half a minute is enough for one load, which brings the new status and closes the screen.
  vi.advanceTimersByTime(30_000)
  await expect.element(page.getByText('The screen Home')).toBeVisible()
  await screen.unmount()
})

// A row holds the case, the push token, whether notifications are allowed, and the event that
// tells the state of the link.
test.each([
  ['there was no link from the start', 'token', true, 'disconnectOnDelay'],
  ['the link is up and the driver has refused notifications', undefined, true, 'MqttConnect'],
  ['the link is up and the driver has blocked notifications since', 'token', false, 'MqttConnect'],
] as const)('the trip is also loaded again when %s', async (_, fcmToken, isAllowed, event) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  setUp()
  store.dispatch(setSessionField('fcmToken', fcmToken))
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  // Set after the screen has opened, so the last row covers a permission that was withdrawn in the
  // meantime.
  vi.mocked(isPushAllowed).mockReturnValue(isAllowed)
  EventBus.post(event, undefined)
  serverTrip.trip_status = 7
  vi.advanceTimersByTime(30_000)
  await expect.element(page.getByText('The screen Home')).toBeVisible()
})

test('the waiting time is noted, charged and sent to the rider', async () => {
  edition.waitingTimerEnabled = true
  edition.endTripConfirmation = false
  const { sent } = setUp({ trip_status: 4 })
  await mountTrip()
  await button('ARRIVED').click()
  // Arriving opens a waiting period, which has a start but no end yet.
  await expect.poll(() => notes().waitingTimers).toEqual([{ trip_status: 9, start: expect.any(Number) }])
  // 125 seconds are 2 minutes and 5 seconds, so the button reads 02:05. The pattern accepts up to
  // 02:09, in case the test runs slowly.
  const start = Math.floor(Date.now() / 1000) - 125
  note({ type: 1, id: 51 }, { waitingTimers: [{ trip_status: 9, start }] })
  await expect.element(button(/^02:0\d$/)).toBeVisible()

  // Picking the rider up closes the first period, and the button starts again from zero.
  await button('PICK UP').click()
  await expect.element(button('00:00')).toBeVisible()
  const [atPickup] = notes().waitingTimers ?? []
  expect(atPickup).toMatchObject({ trip_status: 9, start, end: expect.any(Number) })
  // The rider gets the whole list of periods as JSON text, not just the time that was added.
  expect(vi.mocked(sendMessageOverMqtt).mock.lastCall).toEqual([
    'onWaitingTimer',
    51,
    9,
    JSON.stringify([atPickup]),
  ])

  // A message that is not from this rider gets no answer.
  vi.mocked(sendMessageOverMqtt).mockClear()
  EventBus.post('onWaitingTimer', { trip_id: 51, from_id: 66 })
  expect(sendMessageOverMqtt).not.toHaveBeenCalled()
  // The rider's id is 9 in the trip and arrives here as text, which must count as the same id.
  EventBus.post('onWaitingTimer', { trip_id: 51, from_id: '9' })
  expect(sendMessageOverMqtt).toHaveBeenCalledOnce()
  // This event names no sender, yet the rider is told again, which makes the second message.
  EventBus.post('clock_set', 1_800_000)
  expect(sendMessageOverMqtt).toHaveBeenCalledTimes(2)

  // The list is replaced by one closed period of 30 seconds. The 10 seconds that have passed since
  // its end must not be charged.
  const began = Math.floor(Date.now() / 1000) - 40
  note({ type: 1, id: 51 }, { waitingTimers: [{ trip_status: 5, start: began, end: began + 30 }] })
  await button('COMPLETE').click()
  await expect.poll(() => sent('trip/end')).toEqual([expect.objectContaining({ waiting_timeout: 30 })])
  await expectRatings()
})

test.each([
  ['that trip goes on', 51, 1],
  ['another trip begins', 52, 0],
])('an hour after a session that ended in a wait, %s: trip %i pays %i', async (_case, id, hours) => {
  // The clock is faked but the timers are not, so an hour can pass at once while the screen keeps
  // working.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  edition.waitingTimerEnabled = true
  edition.endTripConfirmation = false
  const { sent } = setUp({ trip_status: 5 })
  const screen = await mountTrip()
  await button('00:00').click()
  await expect.poll(() => notes().waitingTimers).toHaveLength(1)
  // The session ends while the waiting period is still open.
  showSessionExpireDailog()
  await screen.unmount()

  // 3,600,000 milliseconds are 3,600 seconds. Trip 51 still has its open period and pays for them,
  // whereas trip 52 must not inherit it.
  vi.advanceTimersByTime(3_600_000)
  signIn({ isOnline: true, current_location: { region: { latitude: 0, longitude: 0 } } })
  serverTrip.id = id
  await mountTrip({ trip: { id } })
  await button('COMPLETE').click()
  // Whole hours are compared: 3,600 to 7,199 seconds give 1, and anything shorter gives 0.
  const hoursPaid = () => sent('trip/end').map(({ waiting_timeout }) => Math.trunc(waiting_timeout / 3600))
  await expect.poll(hoursPaid).toEqual([hours])
  await expectRatings()
})

test('after a restart the waiting time still counts from the arrival', async () => {
  const arrivedTimeStamp = Math.floor(Date.now() / 1000) - 3600
  // The key of a note is the job's type and id, here 1 and 51. The note holds just the arrival, so
  // the timer has to count from that.
  setUp({ trip_status: 9 }, { trip: { id: 51, trip_status: 9 }, jobNotes: { '1 51': { arrivedTimeStamp } } })
  await mountTrip()
  await expect.element(page.getByRole('timer')).toHaveTextContent(/^01:00:0\d$/)
})

test('a metered trip ends with the fare that the driver has typed and confirmed', async () => {
  const { sent } = setUp({ trip_status: 5, price_type: '3' })
  await mountTrip()
  await button('COMPLETE').click()
  const field = page.getByLabelText('Add Meter Fare')
  // Pressed with the field still empty, which brings up the message.
  await button('Add').click()
  await expect.element(page.getByText('Please enter fare showing in your meter.')).toBeVisible()
  // Typing anything clears the message, even a lone point that is not yet a number.
  await field.last().fill('.')
  await expect.element(page.getByText('Please enter fare showing in your meter.')).not.toBeInTheDocument()
  await field.last().fill('17.5')
  await expect.element(button('Add')).toBeEnabled()
  await button('Add').click()
  await expect.element(page.getByText(/You have entered/)).toHaveTextContent('You have entered USD 17.5')
  await button('OKAY').click()
  // The fare goes out as the text that was typed, not as a number.
  await expect.poll(() => sent('trip/end')).toEqual([expect.objectContaining({ trip_fare: '17.5' })])
  await expectRatings()
})

test('if no address is found, the end is not sent, and the driver can try again', async () => {
  edition.endTripConfirmation = false
  // Applies to the first look-up alone. The second attempt gets the address from beforeEach.
  vi.mocked(getAddressFromLatLng).mockResolvedValueOnce('')
  const { sent } = setUp({ trip_status: 5 })
  await mountTrip()
  await button('COMPLETE').click()
  await expect.element(page.getByText(/Can't locate you/)).toBeVisible()
  expect(sent('trip/end')).toEqual([])
  await expect.element(button('COMPLETE')).toBeEnabled()
  await button('COMPLETE').click()
  await expectRatings()
})

test('a request that rings as the trip ends is answered before the money is collected', async () => {
  edition.endTripConfirmation = false
  setUp({ trip_status: 5 })
  await mountTrip()
  await button('COMPLETE').click()
  // The request's screen takes over while the end of the trip is still under way.
  NavigationService.reset('NewRequestScreen', { body: {} })
  // The ended trip is kept in jobEnd, so its money can be collected after the request has been
  // dealt with.
  await expect.poll(() => trip().jobEnd).toBeDefined()
  expect(routeName()).toBe('NewRequestScreen')
  holdJob({ id: 60, status: 3, type: 1 })
  closeRequest()
  await expectRatings()
  // Trip 60 has moved up to be the current one, and no trip is left waiting behind it.
  expect(trip()).toMatchObject({ currentTrip: { id: 60 }, nextTrip: {} })
})

test('the driver can cancel with a listed reason or in his own words', async () => {
  const { sent } = setUp()
  await mountTrip()
  await button(/On the way/).click()
  await button('CANCEL TRIP').click()
  await expect.element(page.getByText("Are you sure you want to cancel Mia Okafor's trip?")).toBeVisible()
  await button('YES, CANCEL').click()
  // The reasons are chosen on another screen, which gets onCancel as a parameter. The test calls
  // it directly.
  const { params } = NavigationService.getRoute() ?? {}
  expect(params).toMatchObject({ tripStatus: 3, showOtherReason: true })
  const { onCancel } = params as { onCancel: (reason: string, isOther?: boolean) => void }

  // A refused cancellation must leave the trip in place, so that the driver can try once more.
  refusal.step = refused(5, 'Not now')
  onCancel('3')
  await expect.element(page.getByText('Not now')).toBeVisible()
  refusal.step = undefined
  onCancel(' no petrol ', true)
  await expect.poll(() => trip().currentTrip).toEqual({})
  const step = { trip_status: 6, driver_id: 7, user_id: 9, is_schedule: 0 }
  // Entries without a body are dropped. The refused attempt is listed as well, because it was
  // sent. A listed reason and the driver's own words go out under different names, the words with
  // their spaces kept.
  expect(sent('trip/51').filter(Boolean)).toEqual([
    { ...step, reason_for_cancel: '3' },
    { ...step, other_cancel: ' no petrol ' },
  ])
})

test.each([
  ['before the reply is lost', false],
  ['only after the phone has given the call up', true],
])('a driver who cancels is not told that he has lost the trip, if the server acts %s', async (_, isLate) => {
  const play = vi.spyOn(RequestSoundPlayer, 'playSound')
  setUp()
  await mountTrip()
  await button(/On the way/).click()
  await button('CANCEL TRIP').click()
  await button('YES, CANCEL').click()
  const { params } = NavigationService.getRoute() ?? {}
  const { onCancel } = params as { onCancel: (reason: string) => void }
  // The driver of these tests has the id 7, so the record now belongs to somebody else.
  const act = () => void Object.assign(serverTrip, { driver_id: 8 })
  // The call fails in both cases. They differ in whether the server's record has changed by then.
  refusal.step = async () => {
    if (!isLate) act()
    throw new TypeError('Failed to fetch')
  }
  onCancel('3')
  if (isLate) {
    await expect.element(page.getByText('Something went wrong')).toBeVisible()
    act()
    // Makes the phone load the trip again, which shows it the late change.
    EventBus.post('catch_up', {})
  }
  await expect.poll(() => trip().currentTrip).toEqual({})
  // The sound would be the sign that the driver is being told of a lost trip.
  expect(play).not.toHaveBeenCalled()
})

test('the screen names and calls the person who travels, not the one who booked', async () => {
  const openURL = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  const passenger = { first_name: 'Noor', dial_code: '+44', phone_number: '777' }
  // The passenger is sent as JSON text inside the trip's record.
  setUp({ additional_passenger_info: JSON.stringify(passenger) })
  await mountTrip()
  await expect.element(page.getByText('Noor')).toBeVisible()
  await button('Call').click()
  await expect.poll(() => openURL.mock.lastCall).toEqual(['tel:+44777'])
})

test('a passenger without an account shows as a guest, without a button to call him', async () => {
  setUp({ user_id: undefined, trip_status: 5, dropoff_location: '' })
  await mountTrip()
  await expect.element(page.getByText('Guest')).toBeVisible()
  // query looks once and does not wait, so these checks must follow the one that waits for the
  // guest's name.
  expect(button('Call').query()).toBeNull()
  expect(button('Navigation').query()).toBeNull()
  expect(page.getByText('Drop off').query()).toBeNull()
})

test('tolls are typed, confirmed and sent if the company has them', async () => {
  const { sent } = setUp({ trip_status: 5 })
  // Set before the screen is mounted, so that the Tolls button is there from the start.
  changeConfig(config => ({ ...config, trip_config: { ...config.trip_config, tolls_enabled: 'Y' } }))
  await mountTrip()
  await button('Tolls').click()
  await button('Add Toll').click()
  await page.getByLabelText('Add Toll').last().fill('2.5')
  await button('Add').last().click()
  await button('OKAY').click()
  await expect.element(page.getByText('Tolls added sucessfully')).toBeVisible()
  expect(sent('trip/tolls').filter(Boolean)).toEqual([
    {
      trip_request_id: 51,
      driver_id: 7,
      trip_tolls_amount: '2.5',
      tolls_latitude: 0,
      tolls_longitude: 0,
    },
  ])
})

test('if the server has already completed the trip, the payment opens', async () => {
  edition.endTripConfirmation = false
  setUp({ trip_status: 5 }, {}, { 'trip/end': refused(2003, 'Already completed') })
  await mountTrip()
  await expect.element(button('COMPLETE')).toBeEnabled()
  // Changed after the screen has opened, so the phone still offers COMPLETE for a trip that the
  // server has finished.
  serverTrip.trip_status = 8
  await button('COMPLETE').click()
  await expectRatings()
})

test('the rider stays on screen if the trip is loaded again without his record', async () => {
  // The trip's record carries no user, so the name has to come from the separate request for the
  // rider.
  const { asked } = setUp({ user: null as never })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  const calls = () => asked('v3.2/trip/51').length
  const opening = calls()
  serverTrip.dropoff_location = 'Quay 1'
  EventBus.post('destination_change', {})
  await expect.poll(calls).toBe(opening + 1)
  // Waits until the second record is in the store. Checked earlier, the name could still be the
  // one from before the reload.
  await expect.poll(() => trip().trip).toMatchObject({ dropoff_location: 'Quay 1' })
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await expect.element(button('Call')).toBeVisible()
})

const none = { dropoff_location: '', dropoff_latitude: '', dropoff_longitude: '' }
const region = { latitude: 1, longitude: 2 }
const stop = { address: 'Old Pier', ...region }
/**
 * Some 300 kilometres from region, far beyond the 20 metres within which two places count as the
 * same.
 */
const airport = { dropoff_location: 'Airport', dropoff_latitude: 3, dropoff_longitude: 4 }

// A row holds the name of the case, the server's first record, what the driver has chosen, and the
// change that the rider makes later.
test.each([
  ['whose request had named no stops', { way_points: [stop] }, {}, airport],
  ['without a destination', none, {}, airport],
  ['with a destination of his own choice', none, { destination: { address: 'Pier', region } }, airport],
  ['that had no stops', {}, {}, { way_points: [stop] }],
  ['that had a stop', { way_points: [stop] }, {}, { way_points: [] }],
])('on a trip %s the driver is told only when the rider has changed the way', async (...row) => {
  const [, first, chosen, change] = row
  // The trip's record as the request has left it on the phone.
  const request = { id: 51, trip_status: 3, dropoff_latitude: 5, dropoff_longitude: 6 }
  // A street pickup starts without a request, so the phone holds no record of the trip beforehand.
  const isStreet = 'destination' in chosen
  const { asked } = setUp(
    first,
    isStreet ? {} : { trip: request, currentTrip: { id: 51, type: 1, status: 3 } },
  )
  await mountTrip({ trip: { id: 51 }, ...chosen })
  const changed = page.getByText('Destination is changed by passenger!')
  const readAgain = async () => {
    const calls = () => asked('v3.2/trip/51').length
    const before = calls()
    EventBus.post('destination_change', {})
    await expect.poll(calls).toBe(before + 1)
  }
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await readAgain()
  // Loaded a second time, because the first reply has surely been handled once the second one has come.
  await readAgain()
  await expect.element(changed).not.toBeInTheDocument()
  // A stop added or removed changes the number of places, and the airport moves the last one.
  // Either makes it a different way.
  Object.assign(serverTrip, change)
  await readAgain()
  await expect.element(changed).toBeVisible()
})

test('a new destination replaces the one that was chosen at the start', async () => {
  setUp({ trip_status: 5, ...none })
  await mountTrip({ trip: { id: 51 }, destination: { address: 'Old Pier', region } })
  await expect.element(page.getByText('Old Pier').first()).toBeVisible()
  // The server's record has no destination, so the driver's choice is filled into the stored trip.
  expect(trip().trip).toMatchObject({
    dropoff_location: 'Old Pier',
    dropoff_latitude: 1,
    dropoff_longitude: 2,
  })

  // Now the server names a destination itself, and the driver's choice is no longer filled in.
  Object.assign(serverTrip, airport)
  EventBus.post('destination_change', {})
  await expect.element(page.getByText('Destination is changed by passenger!')).toBeVisible()
  await expect.element(page.getByText('Airport').first()).toBeVisible()
})

test('a street pickup shows the time and the distance that the phone has measured', async () => {
  const road = { trip_id: 51, path: [], distance: 2, pickUpDistance: 0, duration: 0 }
  // The trip began 180.5 seconds ago, so three full minutes have passed.
  const jobNotes = { '1 51': { startTimeStamp: Date.now() - 3 * 60_000 - 500 } }
  setUp({ trip_status: 5, is_manual: 1 }, { jobNotes, tripPath: [road] })
  changeConfig(config => ({ ...config, format_config: { distance_unit: 2 } }))
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  EventBus.post('current_location', { latitude: 0, longitude: 0 })
  await expect.element(page.getByText('2.00 miles')).toBeVisible()
  await expect.element(page.getByText('3.00 min(s)')).toBeVisible()
})

test('a booked trip without a destination shows no distance, because none is measured', async () => {
  // The phone holds a distance of 2 here as well, so an empty result shows that it is withheld and
  // not merely missing.
  const road = { trip_id: 51, path: [], distance: 2, pickUpDistance: 0, duration: 0 }
  setUp(
    { trip_status: 5, dropoff_location: '', dropoff_latitude: '', dropoff_longitude: '' },
    { tripPath: [road] },
  )
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  EventBus.post('current_location', { latitude: 0, longitude: 0 })
  await expect.element(page.getByRole('button', { name: 'Details', exact: true })).toBeVisible()
  // Runs once the Details button is there, because elements() does not wait for the screen to be
  // drawn.
  expect(page.getByText(/ km$| min\(s\)$/).elements()).toEqual([])
})
