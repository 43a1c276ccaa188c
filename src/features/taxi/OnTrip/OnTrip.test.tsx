import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { note } from '#/core/store/jobNotes'
import { pStore, setSessionField, setTripField, store } from '#/core/store/store'
import { increaseLocationFrequency } from '#/live/channel/LiveChannelService'
import { forgetWords } from '#/live/inHand/lastWord'
import { getAddressFromLatLng } from '#/live/location/LocationService'
import { handleLocationFix } from '#/live/location/locationPipeline'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { AwsUtils } from '#/platform/AwsUtils'
import { repeatPosition } from '#/platform/locationStream'
import { lost, refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen, mountStack } from '#/testing/mount'
import { setOnline } from '#/testing/setOnline'
import {
  mountTrip,
  notes,
  refusal,
  rider,
  routeName,
  serverTrip,
  session,
  setUp,
  trip,
} from '#/testing/taxiTrip'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { OnTrip } from './OnTrip'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
vi.mock('#/live/location/LocationService', () => ({
  getAddressFromLatLng: vi.fn(),
  getLatestLocation: vi.fn(),
}))
vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })
vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))

const next = { id: 60, status: 3, type: 1 }
const edition: { endTripConfirmation?: boolean } = EditionConfig

beforeEach(() => {
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Platform Road 4')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  edition.endTripConfirmation = true
})

test('leads a trip through all its steps to the payment', async () => {
  const { sent } = setUp()
  // A notice names the trip by a text, but the server gets its own id.
  await mountTrip({ trip: { id: '51' } })
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await expect.element(page.getByText('12 Harbour Street').first()).toBeVisible()
  await expect.element(button('ARRIVED')).toBeDisabled()

  // The phone itself notices that the driver is near. The record on the screen still has the old status.
  store.dispatch(setTripField('currentTrip', { id: 51, status: 4, type: 1 }))
  await button('ARRIVED').click()
  await expect.element(page.getByRole('timer')).toBeVisible()
  expect(trip().currentTrip).toEqual({ id: 51, status: 9, type: 1 })
  expect(notes().arrivedTimeStamp).toBeGreaterThan(0)

  await button('PICK UP').click()
  await expect.element(page.getByText('Central Station').first()).toBeVisible()
  expect(sent('trip/51').filter(Boolean)).toEqual([
    { trip_status: 9, driver_id: 7, user_id: 9, is_schedule: 0 },
    { trip_status: 5, driver_id: 7, user_id: 9, is_schedule: 0 },
  ])

  const path = { trip_id: '51', path: [], distance: 3.456, pickUpDistance: 0, duration: 0 }
  store.dispatch(setTripField('tripPath', [path]))
  store.dispatch(setTripField('nextTrip', next))
  const reset = vi.spyOn(NavigationService, 'reset').mockImplementation(() => {
    // Nothing may be removed from the store before the next screen is opened.
    expect(trip()).toMatchObject({ currentTrip: { id: 51 }, tripPath: [path], nextTrip: next })
  })
  await button('COMPLETE').click()
  await button('Yes').click()
  await expect.poll(() => reset.mock.calls.length).toBe(1)
  // Without a toll in doubt nobody waits for the server's list.
  expect(sent('tolls')).toEqual([])
  expect(sent('trip/end')).toEqual([
    {
      trip_id: 51,
      driver_id: 7,
      distance: '3.46',
      dropoff_location: 'Platform Road 4',
      dropoff_latitude: 0,
      dropoff_longitude: 0,
      currency: 'usd',
    },
  ])
  expect(reset.mock.lastCall).toEqual([
    'Ratings',
    expect.objectContaining({ trip: expect.objectContaining({ id: 51, trip_status: 8 }) }),
  ])
  await expect.poll(() => sent('trip_image')).toEqual([{ trip_id: '51', trip_type: 1, trip_path: '' }])
  expect(trip()).toMatchObject({ trip: {}, tripPath: [], currentTrip: next, nextTrip: {}, jobNotes: {} })
})

test.each([
  ['the rider', () => EventBus.post('onUserCancel', { trip_id: '51' }), 'Rider has cancelled the trip.'],
  [
    'an administrator',
    () => EventBus.post('onAdminCancel', { trip_id: 51 }),
    'Admin has cancelled the trip.',
  ],
  [
    'a change of driver',
    () => EventBus.post('driver_change', { trip_id: 51 }),
    'Admin has changed the driver for your trip.',
  ],
])('after an end by %s, the next trip opens', async (_who, cancel, notice) => {
  forgetWords()
  setUp({}, { nextTrip: next })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 4 })
  expect(trip().currentTrip.id).toBe(51)

  serverTrip.id = 60
  cancel()
  await expect.poll(trip).toMatchObject({ currentTrip: { id: 60 }, nextTrip: {} })
  // On the next trip's screen, he would take the text for news of that one.
  expect(vi.mocked(sendNotification).mock.lastCall?.[0]).toMatchObject({ message: notice })
  expect(page.getByText(notice).query()).toBeNull()
  expect(NavigationService.getRoute()).toMatchObject({ name: 'OnTrip', params: { trip: { id: 60 } } })
})

test('a cancellation that names no trip changes nothing until the server shows the trip as ended', async () => {
  const pathOf = (trip_id: number) => ({ trip_id, path: [], distance: 2, pickUpDistance: 0, duration: 0 })
  const kept = {
    trip: { id: 51, trip_status: 5 },
    tripPath: [pathOf(40), pathOf(51)],
    jobNotes: { '1 51': { waitingTimers: [{ trip_status: 5, start: 1, end: 31 }] } },
  }
  setUp({ trip_status: 5 }, kept)
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  serverTrip.dropoff_location = 'Quay 1'
  EventBus.post('onUserCancel', {})
  await expect.element(page.getByText('Quay 1').first()).toBeVisible()
  expect(trip()).toMatchObject(kept)

  serverTrip.trip_status = 12
  EventBus.post('onUserCancel', undefined)
  await expect.element(page.getByText('Admin has cancelled the trip.')).toBeVisible()
  expect(trip()).toMatchObject({ currentTrip: {}, tripPath: [pathOf(40)], jobNotes: {} })
})

const away = { dropoff_location: 'Airport', dropoff_latitude: '31', dropoff_longitude: '-41' }

test.each([
  [away, 'Destination is changed by passenger!', 'OnTrip'],
  [{ driver_id: 8 }, 'Admin has changed the driver for your trip.', 'Home'],
  [{ trip_status: 7 }, 'Rider has cancelled the trip.', 'Home'],
])('a change without a message (%j) is found when the trip is read again', async (change, notice, route) => {
  setUp({ trip_status: 4 })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  Object.assign(serverTrip, change)
  EventBus.post('catch_up', undefined)
  await expect.element(page.getByText(notice)).toBeVisible()
  expect(routeName()).toBe(route)
})

test('after a refused step the driver learns that another driver has the trip', async () => {
  let isTaken = false
  const answer = () => (isTaken ? refused(2004) : { trip: { ...serverTrip } })
  setUp({ trip_status: 9 }, {}, { 'trip/51': answer })
  await mountTrip()
  await expect.element(button('PICK UP')).toBeEnabled()
  isTaken = true
  await button('PICK UP').click()
  await expect.element(page.getByText('Admin has changed the driver for your trip.')).toBeVisible()
  expect(routeName()).toBe('Home')
})

test('a record that is older than the last step does not undo that step', async () => {
  // After five seconds such a record would count.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { asked } = setUp({ trip_status: 9 })
  await mountTrip()
  refusal.step = {}
  const before = asked('v3.2/trip/51').length
  await button('PICK UP').click()
  // One call for the step, and one for the record after it.
  await expect.poll(() => asked('v3.2/trip/51').length).toBe(before + 2)
  await expect.element(button('COMPLETE')).toBeVisible()
  expect(trip().currentTrip.status).toBe(5)
})

test("a step whose reply was lost is found in the trip's record", async () => {
  setUp({ trip_status: 9 })
  await mountTrip()
  refusal.step = async () => {
    serverTrip.trip_status = 5
    throw new TypeError('Failed to fetch')
  }
  await button('PICK UP').click()
  await expect.element(button('COMPLETE')).toBeVisible()
  expect(trip().currentTrip.status).toBe(5)
})

test.each([
  ['succeeds', {}],
  ['is refused', refused(1, 'Too late')],
  ['is lost', lost],
])(
  'if the record already shows a step, the next one can begin; the late reply, which %s, changes nothing',
  async (_, late) => {
    setUp({ trip_status: 4 })
    await mountTrip()
    let answer = () => {}
    refusal.step = () =>
      new Promise(resolve => {
        answer = () => resolve(late)
      })
    await button('ARRIVED').click()
    await expect.element(page.getByRole('button', { name: 'ARRIVED' })).toHaveAttribute('aria-busy', 'true')
    serverTrip.trip_status = 9
    EventBus.post('catch_up', undefined)
    await expect.element(button('PICK UP')).toBeEnabled()
    refusal.step = undefined
    await button('PICK UP').click()
    await expect.element(button('COMPLETE')).toBeEnabled()
    answer()
    await new Promise(requestAnimationFrame)
    expect(trip().currentTrip.status).toBe(5)
    await expect.element(button('COMPLETE')).toBeEnabled()
    expect(page.getByRole('alert').query()).toBeNull()
  },
)

test("an end that the trip's record shows as done opens the payment only once", async () => {
  edition.endTripConfirmation = false
  let answer = (_reply: object) => {}
  const reply = new Promise<object>(resolve => {
    answer = resolve
  })
  const { sent } = setUp({ trip_status: 5 }, {}, { 'trip/end': () => reply })
  await mountTrip()
  await button('COMPLETE').click()
  await expect.poll(() => sent('trip/end')).toHaveLength(1)
  const reset = vi.spyOn(NavigationService, 'reset')
  EventBus.post('catch_up', undefined)
  serverTrip.trip_status = 8
  EventBus.post('catch_up', undefined)
  await expect.element(page.getByText('The screen Ratings')).toBeVisible()
  answer(refused(1, 'Too late'))
  await new Promise(requestAnimationFrame)
  expect(reset).toHaveBeenCalledOnce()
  expect(page.getByRole('alert').query()).toBeNull()
})

test.each([
  ['asked for', 'Ratings', true],
  ['never asked for', 'Home', false],
])('a completed trip, whose end the phone has %s, leads to %s', async (_case, name, isEndAskedFor) => {
  setUp({ trip_status: 8 }, { trip: { id: 51, trip_status: 5 }, jobNotes: { '1 51': { isEndAskedFor } } })
  await mountTrip()
  await expect.element(page.getByText(`The screen ${name}`)).toBeVisible()
  expect(trip().jobNotes).toEqual({})
})

const never = () => new Promise(() => {})

test.each([
  ['is sent first, and the end follows', {}, ['tolls', 'tolls', 'end']],
  ['does not hold up the end for long, and the driver reads of it', never, ['tolls', 'end']],
])('a toll in doubt %s', async (_case, tolls, calls) => {
  edition.endTripConfirmation = false
  const toll = { driver_id: 7, amount: '25', latitude: 0, longitude: 0 }
  setUp({ trip_status: 5 }, {}, { tolls })
  await mountTrip()
  await expect.element(button('COMPLETE')).toBeEnabled()
  note({ type: 1, id: 51 }, { sentTolls: { '25.00': { booked: 0, isInDoubt: true, toll, time: 0 } } })
  await button('COMPLETE').click()
  await expect.poll(routeName).toBe('Ratings')
  const paths = vi.mocked(window.fetch).mock.calls.map(([address]) => String(address).split('?')[0])
  expect(paths.flatMap(path => path?.match(/tolls$|end$/)?.[0] ?? [])).toEqual(calls)
  const warning = page.getByText(/^Your toll of USD 25.* may be missing/)
  if (tolls === never) await expect.element(warning).toBeVisible()
  else expect(warning.query()).toBeNull()
})

test('the phone saves that the end is asked for before it sends the request', async () => {
  const saved: unknown[] = []
  vi.spyOn(pStore, 'flush').mockImplementation(async () => void saved.push(notes().isEndAskedFor))
  const end = vi.fn(() => ({ savedBefore: [...saved] }))
  setUp({ trip_status: 5 }, {}, { 'trip/end': end })
  await mountTrip()
  await button('COMPLETE').click()
  await button('Yes').click()
  await expect.poll(() => end.mock.results[0]?.value).toEqual({ savedBefore: expect.arrayContaining([true]) })
  // Waited for here, because otherwise it would end the trip of the next test.
  await expect.element(page.getByText('The screen Ratings')).toBeVisible()
})

test.each([
  ['loses', lost, true],
  ['is under maintenance for', { ...refused(-1), under_maintainance: 'Y' }, true],
  ['refuses', refused(1), false],
])('if the server %s the end, the next press sends the same place: %j', async (_what, answer, isSame) => {
  edition.endTripConfirmation = false
  const answers = [answer, {}]
  const { sent } = setUp({ trip_status: 5 }, {}, { 'trip/end': () => answers.shift() })
  await mountTrip()
  await button('COMPLETE').click()
  await expect.poll(() => answers).toHaveLength(1)
  store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude: 1 } }))
  if (routeName() !== 'OnTrip') NavigationService.goBack()
  await expect.element(button('COMPLETE')).toBeEnabled()
  await button('COMPLETE').click()
  await expect.poll(() => sent('trip/end')).toHaveLength(2)
  expect(sent('trip/end')[1]).toMatchObject({ dropoff_longitude: isSame ? 0 : 1 })
  await expect.element(page.getByText('The screen Ratings')).toBeVisible()
})

test.each([
  [7, 'Rider has cancelled the trip.'],
  [12, 'Admin has cancelled the trip.'],
  [2, undefined],
])('a trip that the server has ended with status %d leads home', async (trip_status, notice) => {
  setUp({ trip_status }, { trip: { id: '51', trip_status: 3 } })
  await mountTrip()
  await expect.element(page.getByText('The screen Home')).toBeVisible()
  expect(trip()).toMatchObject({ trip: {}, currentTrip: {} })
  expect(increaseLocationFrequency).toHaveBeenLastCalledWith(false)
  if (notice) await expect.element(page.getByText(notice)).toBeVisible()
  else expect(page.getByRole('alert').query()).toBeNull()
})

test('a step that is refused as too late ends the trip; any other refusal changes nothing', async () => {
  setUp({ trip_status: 4 })
  await mountTrip()
  refusal.step = refused(1, 'Try again')
  await button('ARRIVED').click()
  await expect.element(page.getByText('Try again')).toBeVisible()
  expect(trip().currentTrip.status).toBe(4)

  refusal.step = refused(2002)
  await expect.element(button('ARRIVED')).toBeEnabled()
  await button('ARRIVED').click()
  await expect.element(page.getByText('The screen Home')).toBeVisible()
})

test('if the trip is cancelled during a chat, the chat stays open, and going back leads home', async () => {
  setUp()
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  NavigationService.push('Chat', { tripId: 51 })
  await expect.element(page.getByText('The screen Chat')).toBeVisible()
  EventBus.post('onUserCancel', { trip_id: 51 })
  expect(trip().currentTrip).toEqual({})
  expect(routeName()).toBe('Chat')
  NavigationService.goBack()
  await expect.element(page.getByText('The screen Home')).toBeVisible()
})

test('a reply that comes after the trip has ended does not bring it back', async () => {
  setUp({ trip_status: 4 })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  let answer = (_reply: object) => {}
  refusal.step = () =>
    new Promise(resolve => {
      answer = resolve
    })
  await button('ARRIVED').click()
  await expect.element(page.getByRole('button', { name: 'ARRIVED' })).toHaveAttribute('aria-busy', 'true')
  EventBus.post('onUserCancel', { trip_id: 51 })
  answer({})
  await expect.element(page.getByText('The screen Home')).toBeVisible()
  await new Promise(requestAnimationFrame)
  expect(trip()).toMatchObject({ trip: {}, currentTrip: {} })
})

/** Moves the phone to so many metres north of the pickup, so many seconds after its last position. */
function driveTo(metres: number, seconds: number): void {
  vi.advanceTimersByTime(seconds * 1000)
  handleLocationFix({ latitude: 30 + metres / 110_852.45, longitude: -40 })
}

test.each([
  ['no position, because the page is hidden,', {}, []],
  ['positions, and is then lost', lost, [[20, 2]]],
] as const)(
  'the distance counts from the press on PICK UP, even if before the reply come %s',
  async (_, reply, meanwhile) => {
    vi.useFakeTimers({ toFake: ['Date', 'performance'] })
    vi.spyOn(AwsUtils, 'getDirections').mockRejectedValue(new Error('None'))
    setUp({ trip_status: 9 }, { currentTrip: { id: 51, status: 9, type: 1 } })
    await mountTrip()
    let answer = () => {}
    refusal.step = () =>
      new Promise(resolve => {
        answer = () => {
          serverTrip.trip_status = 5
          resolve(reply)
        }
      })
    driveTo(-900, 0)
    driveTo(0, 100)
    await button('PICK UP').click()
    await expect.element(page.getByRole('button', { name: 'PICK UP' })).toHaveAttribute('aria-busy', 'true')
    for (const [metres, seconds] of meanwhile) driveTo(metres, seconds)
    answer()
    await expect.element(button('COMPLETE')).toBeVisible()
    driveTo(700, 60)
    driveTo(720, 2)
    expect(trip().tripPath).toMatchObject([{ distance: expect.closeTo(0.72, 9) }])
  },
)

test.each<[first: string, next: string, answer: object, kilometres: number]>([
  ['had no reply', 'goes through', {}, 1.02],
  ['had no reply', 'is refused, because the server has noted the first', refused(1), 1.02],
  ['was refused', 'goes through', {}, 0.02],
])(
  'when the first PICK UP %s and the next %s, the trip has its full distance',
  async (first, _, answer, km) => {
    vi.useFakeTimers({ toFake: ['Date', 'performance'] })
    vi.spyOn(AwsUtils, 'getDirections').mockRejectedValue(new Error('None'))
    const isLost = first === 'had no reply'
    const currentTrip = { id: 51, status: 9, type: 1 }
    const { sent } = setUp({ trip_status: 9 }, { currentTrip }, { 'trip/51': reply })
    const isStep = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'PUT'
    const steps = () => sent('trip/51').filter(Boolean).length
    function reply() {
      const isFirst = steps() === 1
      if (isStep() && (isLost || !isFirst)) serverTrip.trip_status = 5
      // Until the next press nothing gets through. Else the phone may read first that the rider is aboard.
      if (isLost && isFirst) return lost
      if (!isStep()) return { trip: { ...serverTrip } }
      return isFirst ? refused(1) : answer
    }
    await mountTrip()
    driveTo(-900, 0)
    driveTo(0, 100)
    await button('PICK UP').click()
    await expect.poll(steps).toBe(1)
    await expect.element(button('PICK UP')).toBeEnabled()
    for (let metres = 100; metres <= 1000; metres += 100) driveTo(metres, 10)
    await button('PICK UP').click()
    await expect.element(button('COMPLETE')).toBeVisible()
    driveTo(1020, 2)
    expect(steps()).toBe(2)
    expect(trip().tripPath).toMatchObject([{ distance: expect.closeTo(km, 9) }])
  },
)

test("after a PICK UP without an answer, a busy server's refusal does not lose the distance since", async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  vi.spyOn(AwsUtils, 'getDirections').mockRejectedValue(new Error('None'))
  const { sent } = setUp({ trip_status: 9 }, { currentTrip: { id: 51, status: 9, type: 1 } })
  const steps = () => sent('trip/51').filter(Boolean).length
  await mountTrip()
  driveTo(-900, 0)
  driveTo(0, 100)
  for (const [index, answer] of [lost, refused(500, 'Busy')].entries()) {
    refusal.step = answer
    await button('PICK UP').click()
    await expect.poll(steps).toBe(index + 1)
    await expect.element(button('PICK UP')).toBeEnabled()
    for (let metres = 100; metres <= 500; metres += 100) driveTo(500 * index + metres, 10)
  }
  refusal.step = undefined
  await button('PICK UP').click()
  await expect.element(button('COMPLETE')).toBeVisible()
  driveTo(1020, 3)
  expect(trip().tripPath).toMatchObject([{ distance: expect.closeTo(1.02, 9) }])
})

test('if a trip opens while it runs, its path begins at once, not with the next position', async () => {
  vi.mocked(repeatPosition).mockClear()
  setUp({ trip_status: 5, is_manual: 1 })
  await mountTrip()
  await expect.element(button('COMPLETE')).toBeVisible()
  expect(repeatPosition).toHaveBeenCalledOnce()
})

test("a record without a status does not change the trip's status", async () => {
  setUp({ trip_status: 5 })
  await mountTrip()
  await expect.element(button('COMPLETE')).toBeVisible()
  Object.assign(serverTrip, { trip_status: null, dropoff_location: 'Quay 1' })
  EventBus.post('catch_up', undefined)
  await expect.element(page.getByText('Quay 1').first()).toBeVisible()
  await expect.element(button('COMPLETE')).toBeVisible()
  expect(trip().currentTrip.status).toBe(5)
})

test("the driver can go on before the rider's record has loaded", async () => {
  setUp({ trip_status: 9 }, {}, { 'auth/user': () => new Promise<object>(() => {}) })
  await mountTrip()
  await button('PICK UP').click()
  await expect.element(button('COMPLETE')).toBeEnabled()
})

test("a rider's record that could not be loaded is loaded when the link is back", async () => {
  const answer = vi.fn((): object => ({ user: rider })).mockReturnValueOnce(refused(1))
  setUp({}, {}, { 'auth/user': answer })
  await mountTrip()
  await expect.element(page.getByText('Guest')).toBeVisible()
  EventBus.post('catch_up', undefined)
  await expect.element(button('Call')).toBeVisible()
})

test('a passenger from the street without a phone number can only be reached by a chat', async () => {
  setUp({ trip_status: 5, is_manual: 1 }, {}, { 'auth/user': { user: { first_name: 'Passenger' } } })
  await mountTrip()
  await expect.element(page.getByText('Passenger')).toBeVisible()
  await page.getByRole('button', { expanded: false }).click()
  await expect.element(page.getByText('Trip', { exact: true })).toBeVisible()
  await expect.element(button('CHAT')).toBeVisible()
  for (const name of ['Call', 'MESSAGE']) expect(button(name).elements()).toEqual([])
})

test("a rider's record that could not be loaded is loaded at the next step", async () => {
  const answer = vi.fn((): object => ({ user: rider })).mockReturnValueOnce(refused(1))
  setUp({ trip_status: 4 }, {}, { 'auth/user': answer })
  await mountTrip()
  await expect.element(page.getByText('Guest')).toBeVisible()
  await button('ARRIVED').click()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await expect.element(button('Call')).toBeVisible()
})

test("if the trip's record could not be loaded, the request's data shows, and the record loads later", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const answer = vi.fn((): object => ({ trip: serverTrip })).mockReturnValueOnce(refused(1))
  setUp({ price_type: 3 }, {}, { 'v3.2/trip/51': answer })
  await mountTrip({ trip: { id: 51, trip_status: 1, user_id: 9, pickup_location: 'Mill Lane 4' } })
  await expect.element(page.getByText('Mill Lane 4').first()).toBeVisible()
  await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0)
  vi.advanceTimersByTime(5000)
  await expect.poll(() => trip().trip).toMatchObject({ price_type: 3 })
})

test.each([
  [3, 'OnTrip'],
  [1, 'Home'],
])(
  'if the server still shows an accepted trip as offered, it is asked again: status %d leads to %s',
  async (trip_status, route) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const { asked } = setUp({ trip_status: 1 })
    await mountTrip({ trip: { id: 51, trip_status: 1, user_id: 9 } })
    await expect.poll(() => asked('v3.2/trip/51').length).toBe(1)
    Object.assign(serverTrip, { trip_status, dropoff_location: 'Quay 1' })
    const askAgain = () => {
      vi.advanceTimersByTime(5000)
      return asked('v3.2/trip/51').length
    }
    await expect.poll(askAgain).toBe(2)
    if (route === 'OnTrip') await expect.element(page.getByText('Quay 1').first()).toBeVisible()
    await expect.poll(routeName).toBe(route)
  },
)

test('without a network the driver is told so once, and the trip is loaded when the network is back', async () => {
  setUp({ trip_status: 4 })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  const notice = vi.spyOn(Snackbar, 'show')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  setOnline(false)
  EventBus.post('catch_up', undefined)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(notice).toHaveBeenCalledOnce()
  serverTrip.dropoff_location = 'Quay 1'
  setOnline(true)
  await expect.poll(() => trip().trip).toMatchObject({ dropoff_location: 'Quay 1' })
})

test('a trip that opens beneath a request keeps the request stored, so that a new start brings it back', async () => {
  const newTripRequest = { id: 60, status: 1, type: 1 as const, body: { trip: { trip_id: 60 } } }
  setUp({}, { newTripRequest })
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  expect(trip().newTripRequest).toEqual(newTripRequest)
})

test('a driver who has reached his rider leaves the queue only once', async () => {
  const { sent } = setUp({ trip_status: 9 }, { trip: { id: 51, trip_status: 9 } })
  store.dispatch(setSessionField('is_in_queue', true))
  store.dispatch(setSessionField('queue_id', 4))
  await mountTrip()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  await expect.poll(() => session().is_in_queue).toBe(false)
  expect(sent('queue/leave')).toEqual([expect.objectContaining({ queue_id: 4, driver_id: 7 })])
})

test('shows nothing of another trip that is still stored', async () => {
  const left = { id: 40, trip_status: 5, user: { first_name: 'Old' }, pricing: { capacity: 4 } }
  setUp({}, { trip: left })
  await mountTrip()
  expect(page.getByText('Old').query()).toBeNull()
  await expect.element(page.getByText('Mia Okafor')).toBeVisible()
  expect(trip().trip).not.toHaveProperty('pricing')
})

test('without params the stored trip shows at once, even if the server does not answer', async () => {
  setUp({}, { trip: { id: 51, trip_status: 9, user: { first_name: 'Kept' } } })
  vi.mocked(window.fetch).mockRejectedValue(new TypeError('Failed to fetch'))
  await mountScreen('OnTrip', OnTrip)
  await expect.element(page.getByText('Kept')).toBeVisible()
  await expect.element(button('PICK UP')).toBeEnabled()
})

test.each([
  [{ nextTrip: next }, 'OnTrip', { trip: { id: 60 } }],
  [{}, 'Home', { screen: 'MainHome' }],
])('if there is no trip to show, the next screen opens (%o)', async (slice, name, params) => {
  setUp({ id: 60 }, slice)
  await mountStack({ OnTrip }, [{ name: 'Chat' }])
  await expect.element(page.getByText('The screen Chat')).toBeVisible()
  NavigationService.reset('OnTrip')
  await expect.poll(() => NavigationService.getRoute()).toMatchObject({ name, params })
})
