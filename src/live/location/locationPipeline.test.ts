/*
 * Hands single positions to `handleLocationFix` and checks what follows from them: events, the
 * report published over the bridge, requests to the server and changes in the store. A test
 * usually fills the store with `setUp`, decides how the server answers, sends positions with
 * `handle` and then reads the results. `jobChecks` remembers the last job it told the server
 * about, and when the last good position came, even from one test to the next. So a job whose
 * request stays open or fails needs an id of its own, or the next test with the same job would be
 * kept waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LocationFix } from '#/base/geo'
import { readCompanyConfig } from '#/config/company/readCompanyConfig'
import { EventBus } from '#/core/EventBus'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { JobRecord } from '#/core/records/job'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip, TripSlice } from '#/core/store/TripSlice'
import { liveState } from '#/live/channel/liveState'
import type { MqttBridge } from '#/live/channel/MqttBridge'
import { answerByPath, refused } from '#/testing/answerByPath'
import { configOf, region } from '#/testing/session'
import { keepSilent } from '#/testing/stubServer'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { goOnByHand } from './jobChecks'
import { handleLocationFix } from './locationPipeline'

/**
 * The state before any test. `setUp` builds on it, so nothing that an earlier test left in the
 * session or the trip remains.
 */
const first = store.getState()
const fix: LocationFix = { latitude: 30, longitude: -40, speed: 8.9, accuracy: 5, isMock: false }
/**
 * Only right for places near latitude 30, where `fix` is: 200 m are about 0.0018 degrees.
 */
const northOf = (metres: number) => 30 + metres / 110_852.45

const publish = vi.fn(async (_topic: string, _payload: string) => {})
const report = () => JSON.parse(publish.mock.lastCall?.[1] ?? '{}')

/** Waits until everything that was started has been done. */
const settle = () => new Promise(resolve => setTimeout(resolve, 10))

function setUp(trip: Partial<TripSlice> = {}, session: Partial<SessionRecord> = {}): void {
  const online = { isOnline: true, is_logged_in: true, user: { id: 9 }, company: { company_id: 900 } }
  const HomeArray = [{ service_type_id: 1 }, { service_type_id: 8 }]
  const config = readCompanyConfig()
  // The cases about a free driver, at 299 m and 302 m, are measured against these 300 m.
  const company_config = { ...config, trip_config: { ...config.trip_config, dropoff_radius: 300 } }
  const payload = {
    session: { ...first.session, ...online, HomeArray, company_config, ...session },
    trip: { ...first.trip, ...trip },
  }
  store.dispatch({ type: RESTORE_SLICES, payload })
}

async function handle(change: Partial<LocationFix> = {}): Promise<string[]> {
  // Spying again on the same method gives the same spy, so the list also holds the events of
  // earlier calls in this test. A check that an event is missing must come before the step that
  // posts it.
  const post = vi.spyOn(EventBus, 'post')
  handleLocationFix({ ...fix, ...change })
  // This waits with a real timer. Under fake timers it would never end, so such tests either fake
  // only the clock or call `handleLocationFix` themselves.
  await settle()
  return post.mock.calls.map(([key, data]) => (typeof data === 'boolean' ? `${key} ${data}` : key))
}

beforeEach(() => {
  // `publish` is shared by all tests, so without this the reports of earlier ones would be counted
  // too.
  publish.mockClear()
  vi.spyOn(Snackbar, 'show').mockImplementation(() => {})
  liveState.bridge = { isConnected: async () => true, publish } as Partial<MqttBridge> as MqttBridge
  liveState.locationTopic = 'local_driver_location'
  liveState.onlineHoursStamp = 0
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each<
  [name: string, session: Partial<SessionRecord>, isMock: boolean, posted: string[], reports: number]
>([
  ['at work', {}, false, ['location_ismock false', 'current_location'], 1],
  ['with a faked position', {}, true, ['location_ismock true'], 0],
  ['offline', { isOnline: false }, false, ['location_ismock false'], 0],
  ['signed out', { is_logged_in: false }, false, ['location_ismock false'], 0],
])('what is reported of a driver %s', async (_name, session, isMock, posted, reports) => {
  setUp({}, session)
  // The whole list is compared, so any further event and any other order would fail. Whether the
  // position is faked is posted in each case, even for a driver who is signed out.
  expect(await handle({ isMock })).toEqual(posted)
  expect(publish).toHaveBeenCalledTimes(reports)
  const { current_location } = store.getState().session
  // The position is only kept in the session where it is also reported.
  expect(current_location).toEqual(reports ? { region: { ...fix, isMock } } : undefined)
})

test.each([
  [false, 1],
  [true, 0],
])(
  'a position also reports the hours of past days for a driver who is offline, unless it is faked: %s',
  async (isMock, times) => {
    const total = vi.spyOn(OnlineHoursStore, 'getUncountedHours').mockResolvedValue([])
    setUp({}, { isOnline: false })
    // The stamp is in seconds, so this is exactly one day ago.
    liveState.onlineHoursStamp = Date.now() / 1000 - 86_400
    await handle({ isMock })
    expect(total).toHaveBeenCalledTimes(times)
  },
)

test('a driver only counts as outside his area by an exact position', async () => {
  const { company, geoData } = region
  // Shrinks the region to a thousandth and moves it, so that what was at 0/0 now lies at the
  // position of `fix`.
  const around = geoData.map(({ latitude, longitude }) => ({
    latitude: fix.latitude + latitude / 1000,
    longitude: fix.longitude + longitude / 1000,
  }))
  // `isServedAt` only counts regions whose owner has the `company_uuid` of the session's company,
  // so both get the same company here.
  setUp(
    {},
    { company, opearation_region: { geofences: [{ company, service_type_ids: '', geoData: around }] } },
  )
  liveState.OperationAreaTimer = 0
  await handle()
  await handle({ latitude: northOf(1500), accuracy: 800 })
  // Without the remembered good position, the next vague one has to be judged alone.
  store.dispatch(setSessionField('good_location', undefined))
  await handle({ latitude: northOf(1500), accuracy: 2000 })
  // Checked after all three positions, so neither the one inside nor the two vague ones may start
  // the timer. The last position has the accuracy of `fix`, 5 m, and does start it.
  expect(liveState.OperationAreaTimer).toBe(0)
  await handle({ latitude: northOf(1500) })
  expect(liveState.OperationAreaTimer).toBeGreaterThan(0)
})

test.each([
  ['in the area, with positions that may be off by 80 m', 80, 1],
  ['near the area, with positions that may be off by 800 m', 800, 0],
])('whether a driver is put into the queue who seems to be %s', async (_, accuracy, times) => {
  // The corners run from the south-west over the north-west and north-east to the south-east,
  // which makes a rectangle 200 m high with its southern edge at latitude 30.
  const geofence = [0, 200, 200, 0].map((metres, corner) => ({
    latitude: northOf(metres),
    longitude: fix.longitude + (corner < 2 ? -0.01 : 0.01),
  }))
  // Replaces the whole configuration that `setUp` would give. The key must be spelled just like
  // this.
  const company_config = configOf('queue_servivce_enabled')
  setUp({}, { company_config, queueList: [{ queue_id: 1, title: 'Airport', vehicle_type_id: -1, geofence }] })
  const { sent } = answerByPath({ 'queue/enter': { sequance_number: 4 } })
  // First 50 m south of the area, then 50 m inside it, so that the second position is an entry.
  await handle({ latitude: northOf(-50) })
  await handle({ latitude: northOf(50), accuracy })
  expect(sent('queue/enter')).toHaveLength(times)
})

test("the server gets the driver's position and his job", async () => {
  setUp()
  await handle()
  expect(publish.mock.lastCall?.[0]).toBe('local_driver_location')
  const idle = {
    user_id: 9,
    lat: 30,
    long: -40,
    speed: 8,
    service_type: '1,8',
    company_id: 900,
    trip_id: '-1',
    trip_type: '-1',
    trip_user: '',
    accuracy: 5,
    time: expect.any(Number),
  }
  // The speed of 8.9 is reported as 8, and the ids from `HomeArray` are joined to one string.
  // Without a job, its id and type are the string -1, while those of a real job are numbers.
  expect(report()).toEqual(idle)

  setUp({ currentTrip: { id: 7, type: 8, status: 5 }, trip: { id: 7, requested_by: 31 } })
  await handle()
  expect(report()).toEqual({ ...idle, trip_id: 7, trip_type: 8, trip_user: 31 })
})

const taxi = { id: 7, type: 1, status: 5 }
const dropoff = { id: 7, dropoff_latitude: String(northOf(0)), dropoff_longitude: '-40' }

// Only the first case is free. From the third on, the driver stands right at the place of
// `dropoff`, so it is not the distance that keeps him from counting as free.
test.each<[name: string, metres: number, trip: Partial<TripSlice>, is_free?: 1]>([
  ['near the end of a taxi trip', 299, { currentTrip: taxi, trip: dropoff }, 1],
  ['farther away from the end', 302, { currentTrip: taxi, trip: dropoff }],
  ['with a next trip', 0, { currentTrip: taxi, trip: dropoff, nextTrip: { id: 8 } }],
  ['before the rider is aboard', 0, { currentTrip: { ...taxi, status: 9 }, trip: dropoff }],
  ['on a rental', 0, { currentTrip: { ...taxi, type: 2 }, trip: dropoff }],
  ['on a trip without destination', 0, { currentTrip: taxi, trip: { id: 7 } }],
])('whether a driver counts as free: %s', async (_name, metres, trip, is_free) => {
  setUp(trip)
  await handle({ latitude: northOf(metres) })
  expect(report().is_free).toBe(is_free)
})

test.each<[job: CurrentTrip, isRecorded: boolean]>([
  [{ id: 7, type: 1, status: 4 }, false],
  [{ id: 7, type: 1, status: 5 }, true],
  [{ id: 7, type: 8, status: 16 }, true],
  [{ id: 7, type: 8, status: 17 }, true],
  [{ id: 7, type: 7, status: 5 }, true],
])('the path of %j is recorded: %s', async (currentTrip, isRecorded) => {
  setUp({ currentTrip, trip: { id: 7 } })
  await handle()
  // The first position only opens the path with a single point. It has no distance yet, because
  // there is nothing to measure from.
  expect(store.getState().trip.tripPath).toHaveLength(isRecorded ? 1 : 0)
})

const atTrip = { pickup_latitude: '30', pickup_longitude: '-40' }
/**
 * Parcels and cargo have the pickup in an object of its own and as numbers, trips and rentals
 * directly in the record and as strings.
 */
const atGoods = { location_info: { pickup_location_latitude: 30, pickup_location_longitude: -40 } }
const people = { id: 7, driver_id: 9, user_id: 31 }

/** An accepted job of each service, and how the server is told that the driver is near the pickup. */
const accepted = {
  taxi: { type: 1, place: atTrip, path: '/trip/7', status: 'trip_status' },
  rental: { type: 2, place: atTrip, path: '/rental/7', status: 'trip_status' },
  parcel: { type: 8, place: atGoods, path: '/parcel/7', status: 'parcel_status' },
  cargo: { type: 9, place: atGoods, path: '/cargo/7', status: 'cargo_status' },
}

test.each(Object.entries(accepted))(
  'a %s driver who comes near the pickup counts as arrived without a press',
  async (_name, job) => {
    const { type, place, path, status } = job
    const server = answerByPath({ [path]: {} })
    setUp({ currentTrip: { id: 7, type, status: 3 }, trip: { ...people, ...place, [status]: 3 } })
    // Beyond the usual radius of 200 m. The accuracy of 5 m is not added, or 202 would be within
    // 205: it only counts after half a minute without a good position.
    await handle({ latitude: northOf(202) })
    expect(server.sent(path)).toEqual([])

    await handle({ latitude: northOf(199) })
    expect(server.sent(path)).toEqual([{ driver_id: 9, user_id: 31, [status]: 4 }])
    const { trip } = store.getState()
    // The status stands in two places, in `currentTrip` and in the record under the name that this
    // service uses. Both must change together.
    expect(trip).toMatchObject({
      currentTrip: { id: 7, type, status: 4 },
      trip: { [status]: 4 },
    })
    // With status 4 the job is no longer on the way to the pickup, so the same place leads to no
    // second request.
    await handle()
    expect(server.sent(path)).toHaveLength(1)
  },
)

test('under a roof a driver counts as near if he may be there, but only after half a minute', async () => {
  // Only the clock is faked. `setTimeout` stays real, because `handle` waits with it.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const { sent } = answerByPath({ '/trip/3': {} })
  setUp({ currentTrip: { id: 3, type: 1, status: 3 }, trip: { ...people, ...atTrip, id: 3, trip_status: 3 } })
  const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)
  const roof = { latitude: northOf(900), accuracy: 800 }
  // A good position, from which the half minute is counted. It is too far away to count as near
  // itself.
  await handle({ latitude: northOf(2000) })
  wait(29)
  await handle(roof)
  // He has looked at another application, and the first positions after that are always vague.
  document.dispatchEvent(new Event('resume'))
  // The return to the page starts the half minute anew, so after 58 seconds in all only 29 of them
  // count.
  await settle()
  wait(29)
  await handle(roof)
  wait(1)
  // Now 30 seconds are over and the accuracy is added: 200 + 800 = 1000 m. So 1005 m is still too
  // far, and the 900 m of `roof` are near enough.
  await handle({ ...roof, latitude: northOf(1005) })
  expect(sent('/trip/3')).toEqual([])
  await handle(roof)
  expect(sent('/trip/3')).toHaveLength(1)
})

test.each(Object.entries(accepted))(
  'a %s driver counts as arrived if the server does not say where the pickup is',
  async (_name, { type, path, status }) => {
    const server = answerByPath({ [path]: {} })
    const currentTrip = { id: 7, type, status: 3 }
    // A record with nothing but the id has not been read yet. A missing place then does not mean
    // that the driver is near.
    setUp({ currentTrip, trip: { id: 7 } })
    await handle()
    expect(server.sent(path)).toEqual([])

    // Coordinates of 0/0 count as not known, so the driver arrives although he is far from there.
    setUp({ currentTrip, trip: { ...people, [status]: 3, pickup_latitude: 0, pickup_longitude: 0 } })
    await handle()
    expect(store.getState().trip.currentTrip.status).toBe(4)
  },
)

test('the server is told only once that the driver is near, even if more positions come before the answer', async () => {
  // The answer never comes, so the turn stays taken and the second position must not send
  // anything.
  const server = answerByPath({ '/trip/9': () => new Promise(() => {}) })
  const job = { ...people, ...atTrip, id: 9, trip_status: 3 }
  setUp({ currentTrip: { id: 9, type: 1, status: 3 }, trip: job })
  await handle()
  await handle()
  expect(server.sent('/trip/9')).toHaveLength(1)
})

test('if the server does not answer, it is told with the next position after 20 seconds, and the driver reads nothing of that', async () => {
  const hide = vi.spyOn(Snackbar, 'hide')
  const fetch = keepSilent()
  const told = () => fetch.mock.calls.filter(([, init]) => init?.method === 'PUT').length
  vi.useFakeTimers()
  setUp({ currentTrip: { id: 4, type: 1, status: 3 }, trip: { ...people, ...atTrip, id: 4, trip_status: 3 } })
  // Each round sends one position and then lets 20 seconds pass. The count must rise by exactly
  // one a round, so the silent request has to be given up and the pause after it must be over by
  // then.
  for (const times of [1, 2, 3, 4]) {
    handleLocationFix(fix)
    await vi.advanceTimersByTimeAsync(20_000)
    expect(told()).toBe(times)
  }
  const shown = vi.mocked(Snackbar.show).mock.calls.map(([{ text }]) => text)
  // Each message that was shown for a missing answer is taken away again, by the same text and in
  // the same order.
  expect(hide.mock.calls.flat()).toEqual(shown)
})

/** The driver arrives, and `meanwhile` is called before the server answers. */
async function answerLate(answer: object, meanwhile: () => void, id = 7): Promise<TripSlice> {
  let reply = () => {}
  const late = new Promise<object>(resolve => {
    // Puts the answer into the hands of the test. `handle` can return while the request is still
    // open, and `meanwhile` changes the store before the reply.
    reply = () => resolve(answer)
  })
  answerByPath({ [`/trip/${id}`]: () => late })
  const job: JobRecord = { ...people, ...atTrip, id, trip_status: 3 }
  setUp({ currentTrip: { id, type: 1, status: 3 }, trip: job })
  await handle()
  meanwhile()
  reply()
  await settle()
  return store.getState().trip
}

function become(currentTrip: CurrentTrip): void {
  store.dispatch(setTripField('trip', { id: currentTrip.id, trip_status: currentTrip.status }))
  store.dispatch(setTripField('currentTrip', currentTrip))
}

// Each of these jobs differs from the one that was told, in its status or its id. `isStillAt`
// compares just these, and the type.
test.each([
  ['who has pressed that he has arrived', { id: 7, type: 1, status: 9 }],
  ['who is already driving his rider', { id: 7, type: 1, status: 5 }],
  ['who has another job', { id: 8, type: 1, status: 3 }],
])('a late answer changes nothing for a driver %s', async (_name, currentTrip) => {
  const slice = await answerLate({}, () => become(currentTrip))
  expect(slice).toMatchObject({ currentTrip, trip: { trip_status: currentTrip.status } })
})

test('if the server says that the job is cancelled, it ends on the phone, unless another one has begun', async () => {
  const reset = vi.spyOn(NavigationService, 'reset').mockImplementation(() => {})
  const next = { id: 8, type: 1, status: 3 }
  expect(await answerLate(refused(2002), () => become(next))).toMatchObject({ currentTrip: next })
  expect(reset).not.toHaveBeenCalled()

  // The job is the same when the refusal comes, so now it is cleared, together with its path, and
  // the driver is led back to the home screen.
  const ended = await answerLate(refused(2002), () => {}, 5)
  expect(ended).toMatchObject({ trip: {}, currentTrip: {}, tripPath: [] })
  expect(reset).toHaveBeenCalledExactlyOnceWith('Home', { screen: 'MainHome' })
})

test('any other refusal does not change the job, and the driver sees it only once for several positions', async () => {
  const server = answerByPath({ '/trip/6': refused(1) })
  const job = { ...people, ...atTrip, id: 6, trip_status: 3 }
  setUp({ currentTrip: { id: 6, type: 1, status: 3 }, trip: job })
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  const stand = () => handleLocationFix(fix)
  stand()
  // The faked clock stands still while this polls in real time, so the failure falls on second 0.
  await expect.poll(() => Snackbar.show).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(2000)
  stand()
  await vi.advanceTimersByTimeAsync(1000)
  // The position at second 2 fell into the pause and sent nothing. The one at second 3 is refused
  // again and shown, so the first pause lasts more than two seconds and no more than three.
  expect(server.sent('/trip/6')).toHaveLength(1)
  stand()
  await expect.poll(() => Snackbar.show).toHaveBeenCalledTimes(2)
  expect(store.getState().trip.currentTrip.status).toBe(3)

  answerByPath({ '/trip/6': {} })
  // Enough for the pause after the second failure, too. That the job goes on to status 4 shows
  // that refusals never block it for good.
  vi.advanceTimersByTime(6000)
  stand()
  await expect.poll(() => store.getState().trip.currentTrip.status).toBe(4)
})

test('if a session ends before the answer comes, the next session tells the server at once', async () => {
  const { sent } = answerByPath({ '/trip/8': () => new Response('', { status: 401 }) })
  const job = { ...people, ...atTrip, id: 8, trip_status: 3 }
  // The second round has the same job and token, so it falls into the pause after the first
  // failure. The third has a new token, which gives the job a new turn at once: two requests for
  // three positions.
  for (const token of ['Token 1', 'Token 1', 'Token 2']) {
    setUp({ currentTrip: { id: 8, type: 1, status: 3 }, trip: job }, { token })
    await handle()
  }
  expect(sent('/trip/8')).toHaveLength(2)
})

test('a courier counts as near if the places of the vendor and the customer are not known', async () => {
  answerByPath({ '/delivery/7': {} })
  const order: JobRecord = { id: 7, delivery_status: 4 }
  setUp({ currentTrip: { id: 7, type: 7, status: 4 }, trip: order })
  // Here the vendor is missing altogether, which means that he has not been looked up yet. An
  // empty vendor, as below, is one whose place the server did not tell, and then the courier
  // counts as near.
  expect(await handle()).not.toContain('DELonApproaching')
  store.dispatch(setTripField('trip', { ...order, vendor: {} }))
  expect(await handle()).toContain('DELonApproaching')
  store.dispatch(setTripField('currentTrip', { id: 7, type: 7, status: 7 }))
  expect(await handle()).toContain('ArrivingAtDelivery')
})

test('a step of his load does not keep the phone from telling that a courier is near the vendor', async () => {
  answerByPath({ '/delivery/7': {} })
  setUp({ currentTrip: { id: 7, type: 7, status: 4 }, trip: { id: 7, delivery_status: 4, vendor: {} } })
  // The load is not the job in hand, so this returns without taking the turn. If it took it, the
  // order's own approach would not be told.
  goOnByHand({ type: 9, id: 8 })
  expect(await handle()).toContain('DELonApproaching')
})

test('the phone notices when a courier comes near the vendor, and then near the customer', async () => {
  const server = answerByPath({ '/delivery/7': {} })
  const order: JobRecord = {
    id: 7,
    customer_id: 31,
    delivery_status: 4,
    vendor: { latitude: '30', longitude: '-40' },
    delivery_location_details: { delivery_latitude: northOf(1000), delivery_longitude: -40 },
  }
  setUp({ currentTrip: { id: 7, type: 7, status: 4 }, trip: order })
  expect(await handle()).toContain('DELonApproaching')
  // `user_id` is the `customer_id` of the order, and the order's id is only in the path of the
  // request.
  expect(server.sent('/delivery/7')).toEqual([{ delivery_status: 5, driver_id: 9, user_id: 31 }])
  const { trip } = store.getState()
  expect(trip).toMatchObject({ currentTrip: { status: 5 }, trip: { delivery_status: 5, customer_id: 31 } })

  // Only an order that has been picked up is checked against the customer's place, so the test
  // moves the status on by itself.
  store.dispatch(setTripField('currentTrip', { id: 7, type: 7, status: 7 }))
  // 100 m from the customer, who is 1000 m north of the vendor. The position before it, at the
  // vendor, is too far away.
  const there = { latitude: northOf(900) }
  expect(await handle()).not.toContain('ArrivingAtDelivery')
  expect(store.getState().trip.isArrivingAtDelivery).toBeFalsy()
  expect(await handle(there)).toContain('ArrivingAtDelivery')
  // Unlike the approach to the vendor, this one takes no turn: the event is posted with each
  // position near the customer, and the mark in the store simply stays true.
  expect(await handle(there)).toContain('ArrivingAtDelivery')
  expect(store.getState().trip.isArrivingAtDelivery).toBe(true)
})
