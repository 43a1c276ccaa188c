/*
 * Sends raw events through readLiveEvent and dispatchLiveEvent and checks what the phone does in
 * response. Spies write field changes in the store, sounds, notices and navigation into one shared
 * list, `steps`, in the order in which they happen. Before each test the session and the trip are
 * put back and the spies are set again. Tests mostly prepare the state with `dispatchAction`,
 * which goes past the spy, so their preparations do not show up among the steps. Server answers
 * come from mocked API methods or from replies by path.
 */
import { AppState } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { STATUS_RIDE_CANCELED } from '#/config/codes/Constants'
import { readCompanyConfig } from '#/config/company/readCompanyConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { JobRecord } from '#/core/records/job'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { readLiveEvent } from '#/live/channel/readLiveEvent'
import { catchUp } from '#/live/inHand/catchUp'
import { LONGEST_CHECK } from '#/live/inHand/checkNextTrip'
import { forgetRequest } from '#/live/inHand/keptRequests'
import { askFor, forgetWords, hearAnswer, isLossKnown } from '#/live/inHand/lastWord'
import { clearNotification, sendNotification } from '#/live/notifications/PushNotificationHandler'
import { REQUEST_SOUND, RequestSoundPlayer } from '#/live/notifications/RequestSoundPlayer'
import { tripApi } from '#/net/clients/tripApi'
import { Slack } from '#/net/reports/Slack'
import { AwsUtils } from '#/platform/AwsUtils'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { hasUnsaved } from '#/platform/unsaved'
import { answerByPath } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { dispatchLiveEvent } from './dispatchLiveEvent'

// The real catchUp still runs; the spy only makes its calls countable.
vi.mock('#/live/inHand/catchUp', { spy: true })
// Both functions are replaced completely, so no notice reaches the system. What sendNotification
// does instead is set before each test.
vi.mock('#/live/notifications/PushNotificationHandler', () => ({
  sendNotification: vi.fn(),
  clearNotification: vi.fn(),
}))

/**
 * The state before any test has touched it. Each test's session and trip are built from this copy.
 */
const first = store.getState()
/**
 * Taken before the spy replaces the method. The spy passes actions on through it, and calling it
 * directly leaves no step.
 */
const dispatchAction = store.dispatch

/** What the phone has done, in order. */
let steps: string[] = []
const note = (step: string) => steps.push(step)

beforeEach(() => {
  forgetWords()
  const config = readCompanyConfig()
  // The driver must be online, or dispatchLiveEvent would return before it looks for a handler.
  // The queue has values other than zero, so that a test can see whether they were cleared.
  const session = { ...first.session, isOnline: true, company_config: config, queue_id: 4, queue_no: 2 }
  const trip = { ...first.trip, trip: { id: 3 }, newTripRequest: {} }
  store.dispatch({ type: RESTORE_SLICES, payload: { session, trip } })

  steps = []
  vi.mocked(catchUp).mockClear()
  // A call without a file counts as the request sound and is noted as "ring". Any other sound is
  // noted by its file name, such as "beep_twice.mp3".
  vi.spyOn(RequestSoundPlayer, 'playSound').mockImplementation((file = REQUEST_SOUND) => {
    note(file === REQUEST_SOUND ? 'ring' : file)
    return () => {}
  })
  // True means that the application did come to the front, so comeToFront sends no notice in its
  // place.
  vi.spyOn(AwsUtils, 'openApp').mockImplementation(() => {
    note('come to front')
    return true
  })
  // The step holds the id and the text but not the title. Tests that care about the title look at
  // the arguments of the call.
  vi.mocked(sendNotification).mockImplementation(({ id, message }) => note(`notify ${id ?? ''}: ${message}`))
  vi.spyOn(NavigationService, 'reset').mockImplementation(name => note(`reset ${name}`))
  vi.spyOn(NavigationService, 'push').mockImplementation(name => note(`push ${name}`))
  vi.spyOn(store, 'dispatch').mockImplementation(action => {
    // Only actions that set a single field have a key. Others, such as adding a chat message,
    // reach the store without leaving a step.
    if ('payload' in action && 'key' in action.payload) note(`store ${action.payload.key}`)
    return dispatchAction(action)
  })
})
afterEach(() => {
  // A plain assignment is not a mock, so restoreAllMocks would leave the next test on the other
  // kind of phone.
  phoneSwitches.system = undefined
  vi.restoreAllMocks()
})

/** Passes an event on like the live channel. */
function receive(
  eventName: string,
  body: unknown = {},
  trip_id: string | number = '',
  age: number | undefined = undefined,
): void {
  // The body is turned into text twice, once by itself and once within the envelope, because
  // bodyOf parses it again after the envelope has been read.
  const event = readLiveEvent(JSON.stringify({ eventName, trip_id, body: JSON.stringify(body) }))
  // The age is not part of the sent text, so it is added after reading. Left undefined, it stands
  // for an event that came without delay.
  if (event) dispatchLiveEvent({ ...event, age })
}

/**
 * Replaces the getter, because callDriver and comeToFront read the state anew at each call.
 */
const goToBackground = () => vi.spyOn(AppState, 'currentState', 'get').mockReturnValue('background')

/**
 * Puts a job in hand, by default the running taxi trip 3. The record and the current trip are
 * separate fields and have to name the same job.
 */
function work(currentTrip: CurrentTrip = { id: 3, type: 1, status: 5 }, job: JobRecord = { id: 3 }): void {
  dispatchAction(setTripField('trip', job))
  dispatchAction(setTripField('currentTrip', currentTrip))
}

/**
 * What each ringing request does first. The time is stored before the sound starts, and the
 * request itself after it.
 */
const arrived = ['store newTripTimestamp', 'ring', 'store newTripRequest']
/**
 * There is no step for queue_no, because an arriving request leaves that number as it is.
 */
const leftQueue = ['store queue_id', 'store is_in_queue', 'store queue_title']

/**
 * Each kind of job has an id of its own, from 55 to 59, so a step that names an id also shows
 * which record it was read from.
 */
const taxi = { driver_id: 9, user_id: 31, trip: { trip_id: 55, status: 1, is_schedule: 0, trip_number: 12 } }
const parcel = { parcel: { parcel_id: 56, status: 1 }, trip_number: 12 }
const cargo = { cargo: { cargo_id: 57, status: 1 } }
const food = { id: 4, details: { id: 58 } }
/**
 * Has its id at the top level and no job record inside. A reminder of this form leads to a notice
 * instead of a popup.
 */
const later = { trip_id: 59, time: 1_800_000_000, trip_number: 12 }
const reminder = 'This is reminder for your scheduled ride.  #12'

type Row = [eventName: string, body: object, steps: string[]]

/**
 * The order of the rows matters: the first six are requests and the last two reminders, and a
 * later test takes the first six by position. Another test picks its rows by the step "store
 * trip".
 */
const requests: Row[] = [
  ['onNewRequest', taxi, [...arrived, ...leftQueue, 'store trip', 'come to front', 'reset NewRequestScreen']],
  ['assignRequest', taxi, [...arrived, 'store trip', 'come to front', 'reset NewRequestScreen']],
  ['DLonNewRequest', parcel, [...arrived, 'store trip', 'come to front', 'reset ParcelNewRequest']],
  ['RTonNewRequest', taxi, [...arrived, 'store trip', 'come to front', 'reset RentalNewRequest']],
  ['CRonNewRequest', cargo, [...arrived, 'come to front', 'reset CargoNewRequest']],
  ['DELonOrder', food, [...arrived, 'come to front', 'push FoodNewRequest']],
  ['Sreminder', taxi, [...leftQueue, ...arrived, 'come to front', 'push ScheduleReminder']],
  ['DLSreminder', parcel, [...arrived, 'come to front', 'push ParcelScheduleReminder']],
]

test.each<Row>([
  ...requests,
  ['DLSreminder', later, [`notify due/8/59: ${reminder}`]],
  ['RSreminder', later, [`notify due/2/59: ${reminder}`]],
  ['CRSreminder', later, [`notify due/9/59: ${reminder}`]],
  ['onBroadcastRequest', { is_scheduled: true }, ['notify open/1/: Newly scheduled trip has been generated']],
  ['onBroadcastRequest', {}, ['notify open/1/: New Broadcast Request']],
  ['DLonBroadcastRequest', {}, ['notify open/8/: New Parcel order Request']],
  ['DELonVendorCancel', {}, ['notify lost/7/: The order is cancelled by vendor']],
  ['DELonVendorReject', {}, ['notify lost/7/: The order is cancelled by vendor']],
  ['DELonVendorPrepared', {}, ['notify ready/7/: The order is ready to be pickup up']],
  ['DELonUserCancel', {}, ['notify lost/7/: The order is cancelled by customer', 'beep_twice.mp3']],
  ['DELonAdminCancel', {}, ['notify lost/7/: Admin has cancelled this order', 'beep_twice.mp3']],
  ['DLonAdminCancel', {}, ['notify lost/8/: Admin has cancelled the delivery.', 'beep_twice.mp3']],
  ['DLonUserCancel', {}, ['notify lost/8/: User has cancelled the delivery.', 'beep_twice.mp3']],
  ['onUserCancel', {}, ['notify lost/1/: Rider has cancelled the trip.', 'beep_twice.mp3']],
  ['RTonUserCancel', {}, ['notify lost/2/: Rider has cancelled the trip.', 'beep_twice.mp3']],
  ['onAdminCancel', {}, ['notify lost/1/: Admin has cancelled the trip.', 'beep_twice.mp3']],
  ['RTonAdminCancel', {}, ['notify lost/2/: Admin has cancelled the trip.', 'beep_twice.mp3']],
  ['RonUserCancel', {}, []],
  ['CRonUserCancel', {}, ['notify lost/9/: User has cancelled the trip.', 'beep_twice.mp3']],
  ['CRonAdminCancel', {}, ['notify lost/9/: Admin has cancelled the trip.', 'beep_twice.mp3']],
  ['constructor', {}, []],
  ['onNewRequest', {}, []],
])('while the application is in the background, "%s" with %j leads to %j', (eventName, body, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  goToBackground()
  receive(eventName, body)
  // Compares the complete list, so an additional step or a changed order fails as well. An empty
  // list means that the event did nothing noticeable, as with a request whose body names no job.
  expect(steps).toEqual(expected)
})

test.each([
  ['is in his list', [7], [{ id: 58, order_number: 'F-8', delivery_status: 4 }], '7/58', '#F-8'],
  ['is in no list yet', [7], [], '7/', undefined],
  ['is in the first list that the phone reads', [], [{ id: 58, delivery_status: 4 }], '7/', undefined],
])(
  'the notice of an order that the driver was given and that %s',
  async (_, read, current_orders, id, title) => {
    // All three cases differ only in what was read before and what the list now holds. The same
    // order 58 is named in the notice if list 7 had been read earlier, and is not named if this is
    // the first reading.
    answerByPath({ 'order/list': { current_orders } })
    dispatchAction(setSessionField('user', { id: 9 }))
    dispatchAction(setSessionField('activeServices', [{ service_type_id: 7 }]))
    dispatchAction(setTripField('readLists', read))
    receive('DELonMultiAssign')
    const words = 'Multiple order has been assigned by administrator'
    await expect.poll(() => steps).toContain(`notify given/${id}: ${words}`)
    expect(sendNotification).toHaveBeenLastCalledWith(expect.objectContaining({ title }))
  },
)

test('the notice of an order whose list loads slowly has no number at first, and is then replaced by one with the number', async () => {
  // Gets its real value in the promise's executor, which runs at once. The list then stays
  // unanswered until the test calls this.
  let answer = (_orders: object) => {}
  const list = new Promise<object>(resolve => {
    answer = resolve
  })
  answerByPath({ 'order/list': () => list })
  dispatchAction(setSessionField('user', { id: 9 }))
  dispatchAction(setSessionField('activeServices', [{ service_type_id: 7 }]))
  dispatchAction(setTripField('readLists', [7]))
  vi.mocked(clearNotification).mockClear()
  // Only timeouts are faked, so the test can pass the waiting time without holding up promises or
  // the date.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  receive('DELonMultiAssign')
  // Five seconds are enough for the phone to give up waiting and to send the notice without a
  // number.
  await vi.advanceTimersByTimeAsync(5000)
  expect(steps.filter(step => step.startsWith('notify'))).toHaveLength(1)
  answer({ current_orders: [{ id: 58, order_number: 'F-8', delivery_status: 4 }] })
  await expect.poll(() => steps.filter(step => step.startsWith('notify'))).toHaveLength(2)
  // The second notice has another id, "given/7/58" instead of "given/7/", and would not replace
  // the first by itself. The first one must be removed, or the driver would see both.
  expect(clearNotification).toHaveBeenCalledExactlyOnceWith('given/7/')
  expect(sendNotification).toHaveBeenLastCalledWith(
    expect.objectContaining({ id: 'given/7/58', title: '#F-8', onlyAlertOnce: true }),
  )
})

test("news from a vendor name the order by its number, though it is in no list yet, and only the driver's own is told", async () => {
  // Driver 9 is signed in, so order 57 with partner 10 belongs to somebody else and its news must
  // stay untold.
  const order = (partner_id: number) => ({ order: { partner_id, delivery_status: 4, order_number: 'F-8' } })
  const { asked } = answerByPath({ 'delivery/57': order(10), 'delivery/58': order(9) })
  dispatchAction(setSessionField('user', { id: 9 }))
  vi.mocked(sendNotification).mockClear()
  receive('DELonVendorPrepared', { details: { id: 57 } })
  receive('DELonVendorAccept', { details: { id: 58 } })
  receive('DELonVendorPrepared', { details: { id: 58 } })
  await expect
    .poll(() => vi.mocked(sendNotification).mock.calls.map(([{ title, message }]) => `${title} ${message}`))
    .toEqual([
      '#F-8 Order has been started by vendor for preparation',
      '#F-8 The order is ready to be pickup up',
    ])
  // Both pieces of news about order 58 are told after a single question to the server.
  expect(asked('delivery/58')).toHaveLength(1)
})

test.each(requests)(
  'while the driver is looking at the application, "%s" does not call him',
  (eventName, body, all) => {
    receive(eventName, body)
    // The application is in front here, so the expected steps are those of the background case
    // without the call to the front. The ringing and the popup stay the same.
    expect(steps).toEqual(all.filter(step => step !== 'come to front'))
  },
)

test.each<[eventName: string, body: object, away: string | undefined, front: string | undefined]>([
  ['onNewRequest', taxi, 'notify request/1/55: New Trip Request', undefined],
  ['assignRequest', taxi, 'notify request/1/55: New Trip Request', undefined],
  [
    'DLonNewRequest',
    parcel,
    'notify request/8/56: New Parcel Request',
    'notify request/8/56: New Parcel Request',
  ],
  [
    'RTonNewRequest',
    taxi,
    'notify request/2/55: New Rental Request',
    'notify request/2/55: New Rental Request',
  ],
  [
    'CRonNewRequest',
    cargo,
    'notify request/9/57: New Cargo Request',
    'notify request/9/57: New Cargo Request',
  ],
  [
    'DELonOrder',
    food,
    'notify request/7/58: New Delivery Request',
    'notify request/7/58: New Delivery Request',
  ],
  ['Sreminder', taxi, `notify due/1/55: ${reminder}`, undefined],
  ['DLSreminder', parcel, undefined, undefined],
])(
  'how "%s" calls the driver on a phone that lets no application come to the front by itself',
  (eventName, body, away, front) => {
    // Finds the first step that calls the driver in either way. On this phone "come to front" must
    // not occur, because comeToFront does nothing unless the phone runs Android.
    const notice = () => steps.find(step => step.startsWith('notify') || step === 'come to front')
    phoneSwitches.system = 'ios'
    receive(eventName, body)
    expect(notice()).toBe(front)
    // Takes the first request away. Otherwise the second event would count as the same request
    // offered again, and would only renew its details without calling the driver.
    store.dispatch(setTripField('newTripRequest', {}))
    steps = []
    goToBackground()
    receive(eventName, body)
    expect(notice()).toBe(away)
  },
)

test('if the browser keeps the page in the background, the driver is called by a notice', () => {
  goToBackground()
  // False means that the phone has refused to bring the application forward, which makes
  // comeToFront send the notice.
  vi.spyOn(AwsUtils, 'openApp').mockReturnValue(false)
  receive('onNewRequest', taxi)
  expect(steps).toContain('notify request/1/55: New Trip Request')
})

test('a driver who is offline gets no requests', () => {
  dispatchAction(setSessionField('isOnline', false))
  receive('onNewRequest', taxi)
  expect(steps).toEqual([])
})

test("a request is passed to its popup and kept for a reload, and the driver's place in the queue stays known", () => {
  // Stops the clock at a known moment, so that the stored arrival time can be compared exactly.
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  receive('onNewRequest', taxi)
  vi.useRealTimers()
  const { trip, session } = store.getState()
  expect(trip).toMatchObject({
    newTripTimestamp: 1_800_000_000_000,
    newTripRequest: { id: 55, status: 1, type: 1, body: taxi },
    trip: {},
  })
  // The queue number stays 2 while the other fields are cleared. This differs from clearQueue,
  // which sets the number to 0 too.
  expect(session).toMatchObject({ queue_id: 0, is_in_queue: false, queue_title: '', queue_no: 2 })
  expect(NavigationService.reset).toHaveBeenCalledWith('NewRequestScreen', { body: taxi })

  receive('DELonOrder', food)
  // For an order, the popup and the store get the inner details. The id is therefore 58 from those
  // details and not the 4 of the record around them.
  expect(store.getState().trip.newTripRequest).toEqual({ id: 58, status: 1, type: 7, body: food.details })
  expect(NavigationService.push).toHaveBeenCalledWith('FoodNewRequest', { body: food.details })
})

test('if the company allows no next trip, a request during a trip is refused and changes nothing', () => {
  work()
  const before = store.getState()
  const report = vi.spyOn(Slack, 'post').mockResolvedValue()
  const update = vi.spyOn(tripApi, 'updateTripStatus').mockReturnValue(undefined as never)
  receive('onNewRequest', taxi)
  expect(steps).toEqual([])
  // Compares the state object itself, so even a change that restores equal values would be
  // noticed.
  expect(store.getState()).toBe(before)
  // The refusal goes to the offered trip 55, not to the running trip 3. Its driver, rider and
  // schedule mark agree with those in the event.
  expect(update.mock.calls).toEqual([
    [{ _path: 55, trip_status: 11, driver_id: 9, user_id: 31, is_schedule: 0 }],
  ])
  expect(report.mock.lastCall?.[0]).toMatchObject({ event: 'RequestOnRide', currentTripId: 3, newTripId: 55 })
})

test.each([
  ['does not allow', 0, 'refused'],
  ['allows', 50, 'ring'],
])(
  'while an accept has no answer yet, and the company %s a next trip (%s m), another request: %s',
  async (_what, dropoff_radius, outcome) => {
    const config = readCompanyConfig()
    // A radius of 0 means that the company allows no next trip; 50 metres allow one. Only this
    // number differs between the two cases.
    const trip_config = { ...config.trip_config, dropoff_radius }
    dispatchAction(setSessionField('company_config', { ...config, trip_config }))
    const request = { id: 54, type: 1, body: {} } as const
    // An accepted request that is still in this list has had no answer from the server, so the
    // driver may or may not be about to get that job.
    dispatchAction(setTripField('coveredRequests', [{ request, arrival: 0, isAccepted: true }]))
    vi.spyOn(Slack, 'post').mockResolvedValue()
    vi.spyOn(tripApi, 'updateTripStatus').mockImplementation(() => void note('refused'))
    receive('onNewRequest', taxi)
    await expect.poll(() => steps).toContain(outcome)
  },
)

test('a request that comes while an accept has no answer yet rings if that accept came too late', async () => {
  const request = { id: 54, type: 1, body: {} } as const
  dispatchAction(setTripField('coveredRequests', [{ request, arrival: 0, isAccepted: true }]))
  receive('onNewRequest', taxi)
  // The new request neither rings nor is lost while the accept is open. Removing the accepted
  // request below frees the driver, and only then does the new one ring.
  expect(steps).not.toContain('ring')
  forgetRequest(request)
  await expect.poll(() => steps).toContain('ring')
})

test.each([
  ['called off', { trip_status: 7, driver_id: 9 }, 'ring'],
  ["still the driver's", { trip_status: 3, driver_id: 9 }, 'refused'],
])('if the driver has two jobs and the next one is %s, another request: %s', async (_case, trip, outcome) => {
  work()
  dispatchAction(setSessionField('user', { id: 9 }))
  dispatchAction(setTripField('nextTrip', { id: 60, type: 1, status: 3 }))
  vi.spyOn(Slack, 'post').mockResolvedValue()
  vi.spyOn(tripApi, 'updateTripStatus').mockImplementation(() => void note('refused'))
  // Answers at once and gives the same trip for any id. Status 7 makes room for another job, while
  // status 3 with driver 9 keeps the place taken.
  vi.spyOn(tripApi, 'getTripDetails').mockImplementation((...[, onTrip]) => void onTrip?.({ trip }))
  receive('assignRequest', taxi)
  await expect.poll(() => steps).toContain(outcome)
})

test.each([
  ['still open', 1, 'refused'],
  ['given to him by now', 3, 'ring'],
])(
  'a late request for a driver without room is only settled once the server has answered that it is %s',
  async (_case, trip_status, outcome) => {
    vi.useFakeTimers({ now: 1_800_000_000_000 })
    onTestFinished(() => void vi.useRealTimers())
    work()
    dispatchAction(setSessionField('user', { id: 9 }))
    vi.spyOn(Slack, 'post').mockResolvedValue()
    vi.spyOn(tripApi, 'updateTripStatus').mockImplementation(() => void note('refused'))
    // The answer takes 6000 ms. That is longer than the 4000 ms after which a late request rings
    // unanswered for a driver who has room.
    vi.spyOn(tripApi, 'getTripDetails').mockImplementation(
      (...[, onTrip]) => void setTimeout(() => onTrip?.({ trip: { trip_status, driver_id: 9 } }), 6000),
    )
    receive('onNewRequest', taxi, '', 5000)
    await vi.advanceTimersByTimeAsync(5000)
    // After 5000 ms the answer is still out, so the request may neither ring nor be refused. The
    // second advance reaches 10,000 ms, well past the answer.
    expect(steps).toEqual([])
    expect(hasUnsaved(), 'only this page has the request').toBe(true)
    await vi.advanceTimersByTimeAsync(5000)
    expect(steps).toContain(outcome)
    expect(hasUnsaved()).toBe(false)
  },
)

/**
 * The age of an event about which nobody can tell how long it has waited.
 */
const ALWAYS = Number.POSITIVE_INFINITY

// `gone` is how many milliseconds of the request's time have passed when it starts to ring.
// Undefined means that it must not ring at all.
test.each<{ name: string; age: number; trip?: JobRecord; refusal?: number; gone: number | undefined }>([
  { name: 'is still open', age: 5000, trip: { trip_status: 1 }, gone: 5000 },
  { name: 'is still open, and may be of any age', age: ALWAYS, trip: { trip_status: '1' }, gone: 15_000 },
  {
    name: 'was accepted for the driver by his operator',
    age: 5000,
    trip: { trip_status: 3, driver_id: 9 },
    gone: 5000,
  },
  { name: 'about which the server gives no answer', age: 5000, gone: 5000 + 4000 },
  { name: 'about which a busy server refuses to tell', age: 5000, refusal: 500, gone: 5000 + 4000 },
  {
    name: 'was given to another driver',
    age: 5000,
    trip: { trip_status: 3, driver_id: 66 },
    gone: undefined,
  },
  { name: 'was called off', age: 5000, trip: { trip_status: 7 }, gone: undefined },
  { name: 'found no driver', age: 5000, trip: { trip_status: 2 }, gone: undefined },
])('a request that has waited for the phone, and that $name', async ({ age, trip, refusal, gone }) => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  onTestFinished(() => void vi.useRealTimers())
  dispatchAction(setSessionField('user', { id: 9 }))
  // Plays three kinds of server: one that answers at once, one that fails with a code, and, if
  // neither is given, one that stays silent. The last two must lead to the same result.
  vi.spyOn(tripApi, 'getTripDetails').mockImplementation((...[, onTrip, onError]) => {
    if (trip) onTrip?.({ trip })
    if (refusal) onError?.('Busy', refusal)
  })
  receive('onNewRequest', taxi, '', age)
  await vi.advanceTimersByTimeAsync(10_000)
  const { newTripTimestamp } = store.getState().trip
  expect(steps.includes('ring')).toBe(gone !== undefined)
  // With an answer the request rings at once, and an age of 5000 puts its start at 5000 ms before
  // now. Without one it rings 4000 ms later with 9000 gone, which gives the same start: 4000 -
  // 9000 = -5000. An endless age is counted as 15,000.
  if (gone !== undefined) expect(newTripTimestamp).toBe(1_800_000_000_000 + (trip ? 0 : 4000) - gone)
})

test('the popup of a late request shows the job as given if the driver has got it by now, so his time cannot run out', async () => {
  dispatchAction(setSessionField('user', { id: 9 }))
  vi.spyOn(tripApi, 'getTripDetails').mockImplementation(
    (...[, onTrip]) => void onTrip?.({ trip: { trip_status: 3, driver_id: 9 } }),
  )
  receive('onNewRequest', taxi, '', 5000)
  // The event said status 1, but the server's answer says 3. The popup must get the newer status
  // within the event's own record.
  const body = { ...taxi, trip: { ...taxi.trip, status: 3 } }
  await expect
    .poll(() => vi.mocked(NavigationService.reset).mock.lastCall)
    .toEqual(['NewRequestScreen', { body }])
})

test.each([false, true])(
  'a late request that proves lost while it rings is not told as a loss, unless the driver has accepted it: %s',
  async hasAccepted => {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers())
    // Is replaced when the phone asks the server, so the test decides when the answer arrives.
    let tell = () => {}
    vi.spyOn(tripApi, 'getTripDetails').mockImplementation((...[, onTrip]) => {
      tell = () => onTrip?.({ trip: { trip_status: STATUS_RIDE_CANCELED } })
    })
    const job = { id: 55, type: 1 }
    receive('onNewRequest', taxi, '', 5000)
    // Lets the longest wait for an answer run out, after which the request rings although its
    // state is unknown.
    await vi.advanceTimersByTimeAsync(LONGEST_CHECK)
    expect(steps).toContain('ring')
    if (hasAccepted) askFor(job)
    tell()
    await vi.advanceTimersByTimeAsync(0)
    // A loss that counts as known needs no telling. If the driver has accepted, he expects the
    // job, so the loss must stay open to be told.
    expect(isLossKnown(job)).toBe(!hasAccepted)
    forgetWords()
  },
)

test('a late request rings once no other one is ringing, if it is still open then', async () => {
  // The mock looks the status up at each question, so a change made during the test shows in the
  // next answer.
  const standing: Record<string, number> = { 55: 1, 56: 1, 57: 1 }
  vi.spyOn(tripApi, 'getTripDetails').mockImplementation(
    (...[id, onTrip]) => void onTrip?.({ trip: { trip_status: standing[id] } }),
  )
  const rung = () => vi.mocked(NavigationService.reset).mock.calls.map(([, params]) => params)
  const offer = (trip_id: number, age?: number) => {
    const body = { ...taxi, trip: { ...taxi.trip, trip_id } }
    receive('onNewRequest', body, '', age)
    return { body }
  }
  const live = offer(55)
  const late = offer(56, 5000)
  offer(57, 5000)
  // This is the request that is ringing already.
  offer(55, 5000)
  // Gives the late requests time to be checked. Without this pause, the next line would pass even
  // if they were about to ring.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(rung()).toEqual([live])
  // Request 57 ends while it waits its turn. It was open when it arrived, so only a new question
  // before ringing can keep it silent.
  standing[57] = 2
  // An empty request means that nothing rings any more, which lets the next waiting one through.
  dispatchAction(setTripField('newTripRequest', {}))
  await expect.poll(rung).toEqual([live, late])
  dispatchAction(setTripField('newTripRequest', {}))
  // Waits again, since there is nothing to poll for: neither 57 nor the repeated 55 may ring.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(rung()).toEqual([live, late])
})

test.each([
  ['a taxi trip', 'onNewRequest', taxi, { ...taxi, trip: { ...taxi.trip, notes: 'Blue door' } }],
  ['an order', 'DELonOrder', food, { ...food, details: { ...food.details, customer_notes: 'Blue door' } }],
])(
  '%s that is offered twice rings once, and the popup shows the newer details',
  (_what, eventName, first, second) => {
    const renew = vi.spyOn(NavigationService, 'renewRequest').mockReturnValue()
    receive(eventName, first)
    // Keeps the first body, because renewRequest needs it to find the popup that gets the new one,
    // and the number of steps up to here.
    const [before, rings] = [store.getState().trip.newTripRequest?.body, steps.length]
    receive(eventName, second)
    const after = store.getState().trip.newTripRequest?.body
    expect(JSON.stringify(after)).toContain('Blue door')
    expect(renew).toHaveBeenCalledExactlyOnceWith(before, after)
    // The arrival time is not stored again and nothing rings, so a repeated offer does not give
    // the driver more time.
    expect(steps.slice(rings)).toEqual(['store newTripRequest'])
  },
)

test.each([
  ["is the driver's", 3, 3, ['notify due/1/55: This is reminder for your scheduled ride.  #12']],
  ['has not begun', 5, 55, []],
  ['was not called off', 7, 3, []],
])(
  'a late reminder only shows a notice, and only if the booking %s',
  async (_what, trip_status, inHand, told) => {
    dispatchAction(setSessionField('user', { id: 9 }))
    work({ id: inHand, type: 1, status: 5 }, { id: inHand })
    // Forgets what the preparation did, so that the list holds only what the reminder causes.
    steps = []
    const read = vi.spyOn(tripApi, 'getTripDetails')
    read.mockImplementation((...[, onTrip]) => void onTrip?.({ trip: { trip_status, driver_id: 9 } }))
    receive('Sreminder', taxi, '', 5000)
    await expect.poll(() => read.mock.calls.length).toBe(1)
    // The answer has been given by now. One more turn of the promise queue lets the code that
    // waits for it finish before the steps are compared.
    await Promise.resolve()
    expect(steps).toEqual(told)
  },
)

test('a late reminder opens its popup if the driver must still confirm the booking', async () => {
  dispatchAction(setSessionField('user', { id: 9 }))
  vi.spyOn(tripApi, 'getTripDetails').mockImplementation(
    (...[, onTrip]) => void onTrip?.({ trip: { trip_status: 3, driver_id: 9 } }),
  )
  // The same late booking without this confirmation would only lead to a notice, as the test
  // before shows.
  receive('Sreminder', { ...taxi, confirmation: 'Y' }, '', 5000)
  await expect.poll(() => steps).toContain('push ScheduleReminder')
})

// Takes the rows that overwrite the trip record when the driver is free. With a job in hand, the
// same events must leave that record alone.
test.each(requests.filter(([, , all]) => all.includes('store trip')))(
  'the running trip stays in hand when "%s" comes',
  (eventName, body) => {
    const config = readCompanyConfig()
    // Allows a next trip. Otherwise these requests would be refused during the running one and
    // could not ring.
    const trip_config = { ...config.trip_config, dropoff_radius: 50 }
    dispatchAction(setSessionField('company_config', { ...config, trip_config }))
    work()
    receive(eventName, body)
    const { trip, session } = store.getState()
    expect(trip).toMatchObject({ trip: { id: 3 }, currentTrip: { id: 3, status: 5 } })
    // The driver's place in the queue stays as well, though the first of these events clears it
    // when he has no job.
    expect(session.queue_id).toBe(4)
    expect(steps).toContain('ring')
  },
)

test.each([
  ['onNewRequest', taxi, 55, 1],
  ['assignRequest', taxi, 55, 1],
  ['RTonNewRequest', taxi, 55, 2],
  ['DLonNewRequest', parcel, 56, 8],
  ['DLSreminder', parcel, 56, 8],
  ['CRonNewRequest', cargo, 57, 9],
  ['DELonOrder', food, 58, 7],
])('"%s" for the running or the next job is ignored', (eventName, body, id, type) => {
  const update = vi.spyOn(tripApi, 'updateTripStatus').mockReturnValue(undefined as never)
  // The id is text here and a number in most of the events, so the comparison must not depend on
  // the type.
  const job = { id: String(id), type, status: 5 }
  work(job)
  receive(eventName, body)
  // Puts trip 3 in front again, so that the second event meets the job as the next one and no
  // longer as the running one.
  work()
  dispatchAction(setTripField('nextTrip', job))
  receive(eventName, body)
  expect(steps).toEqual([])
  // Ignoring is not refusing. A refusal sent to the server would concern a job that the driver
  // already has.
  expect(update).not.toHaveBeenCalled()
})

test('during a trip, a reminder only shows a notice', () => {
  work()
  receive('Sreminder', taxi)
  // For a driver without a job, the same event rings and opens a popup, which would cover the
  // running trip here.
  expect(steps).toEqual([`notify due/1/55: ${reminder}`])
})

test.each<[eventName: string, body: object, job: CurrentTrip]>([
  ['Sreminder', { ...taxi, confirmation: 'Y' }, { id: 55, type: 1, status: 4 }],
  ['RSreminder', later, { id: 59, type: 2, status: 4 }],
  ['DLSreminder', later, { id: 59, type: 8, status: 4 }],
  ['CRSreminder', later, { id: 59, type: 9, status: 4 }],
])('"%s" says nothing of a booking that the driver has begun before its time', (eventName, body, job) => {
  // The booking is itself the job in hand, so a reminder of it would be pointless, even one that
  // asks for confirmation.
  work(job, { id: job.id })
  receive(eventName, body)
  expect(steps).toEqual([])
})

test.each(['onNewRequest', 'assignRequest'])(
  'while one ride runs and another waits, "%s" rings for a ride for later',
  async eventName => {
    work()
    // Fills the second place as well. A ride for now would then depend on whether the next job
    // still stands, but one with is_schedule 1 takes neither place.
    dispatchAction(setTripField('nextTrip', { id: 60, type: 1, status: 3 }))
    const config = readCompanyConfig()
    const trip_config = { ...config.trip_config, dropoff_radius: 50 }
    dispatchAction(setSessionField('company_config', { ...config, trip_config }))
    answerByPath({})
    receive(eventName, { ...taxi, trip: { ...taxi.trip, is_schedule: 1 } })
    await expect.poll(() => steps).toContain('ring')
  },
)

test.each([
  ['asks him if he has to confirm it', 'Y', ['push ScheduleReminder']],
  ['only shows a notice if he has not', 'N', []],
])('with a meal aboard, a reminder of a booked ride %s', (_, confirmation, opened) => {
  // The meal is the only difference from a free driver. The reminder may interrupt this delivery
  // only when an answer is needed from him.
  work({ id: 3, type: 7, status: 7 })
  receive('Sreminder', { ...taxi, confirmation })
  expect(steps.filter(step => step.startsWith('push'))).toEqual(opened)
})

test('once the driver has said that he stops after this job, no request rings, and a job that he is given does', () => {
  work()
  dispatchAction(setSessionField('isGoingOffline', true))
  const update = vi.spyOn(tripApi, 'updateTripStatus').mockReturnValue(undefined as never)
  // These are the six requests without the two reminders. None of their records says that the job
  // is already his.
  for (const [name, body] of requests.slice(0, 6)) receive(name, body)
  expect(steps).toEqual([])
  expect(update).toHaveBeenCalledWith(expect.objectContaining({ _path: 55, trip_status: 11 }))
  // Status 3 marks this parcel, and delivery status 4 the order below, as already given to him. He
  // must hear of both although he takes no new requests. The order's status is text, so it must
  // count like the number.
  receive('DLonNewRequest', { parcel: { parcel_id: 56, status: 3 } })
  receive('DELonOrder', { details: { id: 58, delivery_status: '4' } })
  expect(steps.filter(step => step === 'ring')).toHaveLength(2)
})

test('a reminder that comes twice opens one popup, and none once the driver has accepted', () => {
  receive('Sreminder', taxi)
  receive('Sreminder', taxi)
  // Takes away the request that is in front, so that the third reminder can be stopped only by the
  // accept noted in the next line.
  store.dispatch(setTripField('newTripRequest', {}))
  askFor({ id: taxi.trip.trip_id, type: 1 })
  receive('Sreminder', taxi)
  forgetWords()
  expect(steps.filter(step => step.startsWith('push'))).toEqual(['push ScheduleReminder'])
})

test.each([
  ['onUserCancel', { trip_id: '61' }, 1],
  ['DLonAdminCancel', { parcel_id: 61 }, 8],
])(
  'when "%s" cancels the next job, the driver can tell that it is not the running one',
  (eventName, body, type) => {
    work()
    dispatchAction(setTripField('nextTrip', { id: 61, type, status: 3 }))
    receive(eventName, body)
    expect(store.getState().trip).toMatchObject({ currentTrip: { id: 3 }, nextTrip: {} })
    // The usual words, "Rider has cancelled the trip", would sound as if the running trip were
    // over. The notice of a next job uses other words and names its id.
    expect(steps).toContain(
      `notify lost/${type}/61: One of your jobs was called off, or went to another driver.`,
    )
  },
)

test.each([
  ['of a job that was only offered to him', { trip_id: 62 }, ['beep_twice.mp3'], 0],
  // It may mean the running trip or not, so the phone asks the server.
  ['that names no job', {}, [], 1],
])('a driver on a trip gets no notice of a cancellation %s', (_what, body, expected, questions) => {
  work()
  steps = []
  receive('onUserCancel', body)
  expect(steps).toEqual(expected)
  // The count starts at zero in each test, because catchUp is cleared beforehand. Only a
  // cancellation that names no job needs the server here; one about job 62 can be told apart from
  // trip 3 at once.
  expect(catchUp).toHaveBeenCalledTimes(questions)
})

test.each([
  ['a ride', 'onUserCancel', { trip_id: 62 }, ['notify lost/1/62: Rider has cancelled the trip.']],
  ['another order', 'DELonUserCancel', { details: { id: 62 } }, []],
  ['a parcel', 'DLonUserCancel', { parcel_id: 62 }, []],
])(
  'a courier who has gone home from his order reads that %s was called off only if he cannot take it for that order',
  async (_, eventName, body, notices) => {
    // Shows the home screen while order 3 is still in hand, which is how a courier who has left
    // his order's page looks to the code.
    await mountStack({}, [{ name: 'Home' }])
    work({ id: 3, type: 7, status: 7 })
    steps = []
    receive(eventName, body)
    // The ride gets a notice because it cannot be mistaken for his order. The cancelled order and
    // the parcel only cause the sound.
    expect(steps).toEqual([...notices, 'beep_twice.mp3'])
  },
)

test('a driver whose load waits in his list does not read that another one was called off', () => {
  // No current trip is set; the listed load alone is enough to keep the notice for load 57 away.
  // Only the sound remains.
  dispatchAction(setTripField('listedJobs', [{ id: 58, type: 9, status: 3 }]))
  receive('CRonUserCancel', { cargo_id: 57 })
  expect(steps).toEqual(['beep_twice.mp3'])
})

test.each([
  ['a rider aboard', () => work(), 'onUserCancel', { trip_id: 62 }, 1],
  [
    'a load in his list',
    () => dispatchAction(setTripField('listedJobs', [{ id: 58, type: 9, status: 3 }])),
    'DLonUserCancel',
    { parcel_id: 62 },
    8,
  ],
])(
  'a driver with %s reads that a booking was called off, though it is in no list yet',
  (_, setUp, eventName, body, type) => {
    setUp()
    // Notes that the driver has asked for booking 62 and was given it. This note is all that ties
    // him to the booking, since the lists do not have it yet.
    askFor({ id: 62, type })
    hearAnswer({ id: 62, type }, true)
    steps = []
    receive(eventName, body)
    expect(steps).toEqual([expect.stringContaining(`notify lost/${type}/62`), 'beep_twice.mp3'])
  },
)

test('a booking that was taken back, rings again and is refused is not told as lost', () => {
  dispatchAction(setTripField('listedJobs', [{ id: 58, type: 9, status: 3 }]))
  askFor({ id: 56, type: 8 })
  hearAnswer({ id: 56, type: 8 }, true)
  receive('DLonNewRequest', parcel)
  expect(steps).toContain('ring')
  // Ends the second offer without a job. The earlier agreement must go with it, or the
  // cancellation below would be told as the loss of a booking.
  forgetRequest({ id: 56, type: 8 })
  steps = []
  receive('DLonUserCancel', { parcel_id: 56 })
  expect(steps).toEqual(['beep_twice.mp3'])
})

test('the driver is told once of a cancelled job, and can tell whether it is the running one', () => {
  const cancelled = (id: number) => `notify lost/9/${id}: User has cancelled the trip.`
  receive('CRonUserCancel', { cargo_id: 57 })
  // The same id as text must count as the same job, so the second event causes neither a notice
  // nor a sound.
  receive('CRonUserCancel', { cargo_id: '57' })
  expect(steps).toEqual([cancelled(57), 'beep_twice.mp3'])

  steps = []
  work({ id: 58, type: 9, status: 5 }, { id: 58 })
  // Both jobs are in the list, but only 58 is the running one. Its number 580 has to reach the
  // title of the notice, while the id stays in the step.
  dispatchAction(
    setTripField('listedJobs', [
      { id: 58, type: 9, number: 580 },
      { id: 59, type: 9 },
    ]),
  )
  receive('CRonUserCancel', { cargo_id: 59 })
  receive('CRonUserCancel', { cargo_id: 58 })
  const other = 'notify lost/9/59: One of your jobs was called off, or went to another driver.'
  // Leaves out the changes to the store, because only what the driver reads and hears is compared
  // here.
  const heard = steps.filter(step => !step.startsWith('store'))
  expect(heard).toEqual([other, 'beep_twice.mp3', cancelled(58), 'beep_twice.mp3'])
  expect(sendNotification).toHaveBeenLastCalledWith(expect.objectContaining({ title: '#580' }))
})

/**
 * Fixes the screen that counts as being in front. Calling it again during a test changes that
 * screen.
 */
const route = (name: string, params?: object) =>
  vi.spyOn(NavigationService, 'getRoute').mockReturnValue({ key: '1', name, params })

test.each([
  { about: 'the running trip', body: {}, envelope: '', filed: 3, screen: 'Chat', notified: false },
  { about: 'the running trip', body: {}, envelope: 3, filed: 3, screen: 'OnTrip', notified: true },
  { about: 'another trip', body: {}, envelope: 8, filed: 8, screen: 'Chat', notified: true },
  { about: 'another trip', body: { trip_id: 8 }, envelope: 3, filed: 8, screen: 'OnTrip', notified: true },
])(
  'a chat message about $about, while "$screen" is open',
  async ({ body, envelope, filed, screen, notified }) => {
    work({ id: 3, type: 1, status: 5 }, { id: 3, user_id: '31' })
    route(screen)
    // An id in the body wins over the one on the envelope: with 8 inside and 3 outside, the line
    // is filed under 8. If both are absent, it goes to the running trip 3.
    receive('ReceiveMessage', { message: 'Hi', from_id: 31, ...body }, envelope)
    expect(store.getState().chats.chats.at(-1)).toEqual({
      _id: expect.stringMatching(/^[0-9a-z]+$/),
      text: 'Hi',
      createdAt: expect.any(Date),
      user: { _id: '31' },
      tripId: filed,
    })
    if (notified) await expect.poll(() => steps).toContain(`notify chat//${filed}: Hi`)
    else expect(steps.some(step => step.startsWith('notify'))).toBe(false)
  },
)

test('a late chat message shows a notice, unless its trip is over or the driver has opened the chat by a tap', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  work({ id: 3, type: 1, status: 5 })
  const receiveLate = (message: string, trip: number) => receive('ReceiveMessage', { message }, trip, 9000)
  route('OnTrip')
  // Trip 2 is not in hand, so this message counts as one from a finished trip. The message for
  // trip 3 is the only one that may show.
  receiveLate('Where are you?', 2)
  receiveLate('At the gate', 3)
  await vi.advanceTimersByTimeAsync(1000)
  const notices = () => steps.filter(step => step.startsWith('notify'))
  expect(notices()).toEqual(['notify chat//3: At the gate'])

  receiveLate('By the tree', 3)
  // The chat opens after the message has come but before its notice is due. The screen must
  // therefore be looked at when the wait ends, or a second notice would appear.
  route('Chat')
  await vi.advanceTimersByTimeAsync(1000)
  expect(notices()).toHaveLength(1)
})

test('a message from anybody but the rider is not added to the chat', () => {
  work({ id: 3, type: 1, status: 5 }, { id: 3, user_id: 31 })
  const before = store.getState().chats
  receive('ReceiveMessage', { message: 'Pay me', from_id: 66 }, '3')
  expect(steps).toEqual([])
  // The sender 66 is not the rider 31 of the trip. The chat state must be the very same object,
  // which shows that the text was not filed under any trip.
  expect(store.getState().chats).toBe(before)
})
