import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { BuildSettings } from '#/base/BuildSettings'
import type { SavedPlace } from '#/core/navigation/params/home'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { DriverVehicleApi } from '#/net/clients/DriverVehicleApi'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { loginApi } from '#/net/clients/loginApi'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { registerApi } from '#/net/clients/registerApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { RemoteLogModule } from '#/net/reports/RemoteLogModule'
import { Slack } from '#/net/reports/Slack'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { awaited, nothing, operation, params, promised } from './operation'

const first = store.getState().session

const setSession = (change: Partial<SessionRecord>) =>
  store.dispatch({ type: RESTORE_SLICES, payload: { session: { ...first, ...change } } })

/** What the driver sees and what the caller is told, in order. */
let events: unknown[][] = []
const note =
  (name: string) =>
  (...details: unknown[]) => {
    events.push([name, ...details])
  }
const ok = note('ok')
const fail = note('fail')

beforeEach(() => {
  events = []
  setSession({ user: { id: 7 } })
  vi.spyOn(ProgressDialog, 'show').mockImplementation(() => {
    note('spinner')()
    return () => {}
  })
  vi.spyOn(ProgressDialog, 'hide').mockImplementation(note('no spinner'))
  vi.spyOn(Snackbar, 'show').mockImplementation(({ text }) => note('toast')(text))
  vi.spyOn(DriverHomeApi, 'updateOnlineHrs').mockResolvedValue()
  vi.spyOn(Slack, 'postTripDetailsError').mockImplementation(note('report'))
  // The log takes a while to compress, and would be sent in the middle of a later test.
  vi.spyOn(RemoteLogModule, 'remoteLog').mockReturnValue()
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const expectEvents = (expected: unknown[][]) => waitFor(() => expect(events).toEqual(expected))

const change = { _path: 7, chat_id: 'c' }
const credentials = {
  phone_number: '1',
  dial_code: '+1',
  user_type: 2,
  password: 'p',
  device_id: '',
  device_info: '{}',
  device_type: 'A' as const,
}
const step = { _path: 3, driver_id: 7 }
const dropoff = { dropoff_location: 'Quay', dropoff_latitude: 1, dropoff_longitude: 2 }
const delivered = { ...dropoff, parcel_id: 3, driver_id: 7, distance: '1.00', parcel_fare: 5 }
const place = { _path: 7, location_id: 1, type: 3, location: 'Quay', latitude: 1, longitude: 2 }
/** The published example for the format in which roads are written as text. */
const road = [
  { latitude: 38.5, longitude: -120.2 },
  { latitude: 40.7, longitude: -120.95 },
  { latitude: 43.252, longitude: -126.453 },
]
const papers = { type_id: 7, type: 1 as const, documents: '[]' }
const message = 'Not now'
const codeText = 'User does not exist!'

test.each<[name: string, ask: () => unknown, expected: unknown[][]]>([
  [
    'getActiveRideAPI',
    () => DashboardApi.getActiveRideAPI({ driver_id: 7 }, ok, fail),
    [['toast', message], ['fail']],
  ],
  [
    'getVehicleDetail',
    () => DriverProfileApi.getVehicleDetail(5).catch(fail),
    [
      ['toast', codeText],
      ['fail', message],
    ],
  ],
  [
    'updateDriverApi',
    () => DriverProfileApi.updateDriverApi(change, ok, fail),
    [['spinner'], ['no spinner'], ['fail', message, 1001]],
  ],
  ['getToken', () => DriverProfileApi.getToken(7, ok, fail), [['fail', message, 1001, false]]],
  [
    'getDriverVehicleList',
    () => DriverVehicleApi.getDriverVehicleList(1, ok, fail),
    [['spinner'], ['no spinner'], ['toast', message], ['fail', 1001]],
  ],
  ['login', () => loginApi.login(credentials, ok, fail), [['fail', message, 1001]]],
  ['logout', () => loginApi.logout(7, ok, fail), [['spinner'], ['no spinner'], ['fail'], ['toast', message]]],
  [
    'getExtraFields',
    () => registerApi.getExtraFields(ok, fail),
    [['spinner'], ['no spinner'], ['fail'], ['toast', codeText]],
  ],
  [
    'getExtraFields without callbacks',
    () => registerApi.getExtraFields(),
    [['spinner'], ['no spinner'], ['toast', codeText]],
  ],
  [
    'getVehicleBrands',
    () => registerApi.getVehicleBrands(ok, fail),
    [['spinner'], ['fail'], ['toast', codeText]],
  ],
  ['getVehicleModels', () => registerApi.getVehicleModels(ok, fail), [['fail'], ['toast', codeText]]],
  [
    'step of a trip that the phone takes by itself',
    () => tripApi.updateTripStatus({ ...step, trip_status: 4 }, ok, fail),
    [
      ['toast', message],
      ['fail', message, 1001, false],
    ],
  ],
  [
    'step of an order that the driver takes',
    () => FoodDeliveryApi.updateTripStatus({ ...step, delivery_status: 4 }, ok, fail, true),
    [['spinner'], ['no spinner'], ['toast', message], ['fail', message, 1001, false]],
  ],
  [
    'getTripDetails of a taxi trip',
    () => tripApi.getTripDetails(3, ok, fail),
    [
      ['report', message, 1001, 3, 1],
      ['fail', message, 1001],
    ],
  ],
  [
    'getTripDetails of a parcel',
    () => ParcelTripApi.getTripDetails(3, ok, fail),
    [
      ['report', message, 1001, 3, 8],
      ['fail', message, 1001],
    ],
  ],
  [
    'getTripFare of a taxi trip, whose screen has shown the spinner',
    () => tripApi.getTripFare({ trip_id: 3 }, ok, fail),
    [['no spinner'], ['toast', message], ['fail']],
  ],
  [
    'completeTrip of a parcel',
    () => ParcelTripApi.completeTrip(delivered, ok, fail),
    [['spinner'], ['no spinner'], ['toast', message], ['fail', 1001]],
  ],
  [
    'getVehicleTypeDetail of parcels',
    () => ParcelTripApi.getVehicleTypeDetail(3, ok, fail),
    [['toast', codeText], ['fail']],
  ],
  [
    'getRentalTripHistoryDetails',
    () => rentalTripApi.getRentalTripHistoryDetails({ trip_id: 3 }, ok, fail),
    [['fail', message]],
  ],
  ['getFavLocations', () => DashboardApi.getFavLocations(7, ok, fail), [['fail']]],
  [
    'getSurgeLocation',
    () => DashboardApi.getSurgeLocation({ company_id: 1 }, ok, fail),
    [['fail', message, 1001, false]],
  ],
  [
    'getSubscriptionAssigned',
    () => DriverHomeApi.getSubscriptionAssigned({ service_type_id: 1, driver_id: 7 }).then(ok, fail),
    [
      ['toast', message],
      ['fail', message],
    ],
  ],
])('a refused %s', async (_name, ask, expected) => {
  stubServer({ body: { status: 0, message, error_code: 1001 } })
  ask()
  await expectEvents(expected)
})

test.each<[name: string, received: unknown, ask: () => unknown, expected: unknown[][]]>([
  [
    'getUserProfileAPI',
    { user: { id: 7, password: 'hash' } },
    () => DriverProfileApi.getUserProfileAPI(7, ok, fail),
    [['no spinner'], ['ok', { user: { id: 7 } }]],
  ],
  [
    'updateDriverApi',
    { user: { id: 7 } },
    () => DriverProfileApi.updateDriverApi(change, ok, fail),
    [['spinner'], ['no spinner'], ['ok', { id: 7 }]],
  ],
  [
    'login',
    { user: { id: 7, password: 'hash' } },
    () => loginApi.login(credentials, ok, fail),
    [['ok', { id: 7 }]],
  ],
  [
    'getVehicleBrands',
    { vehicle_brand_list: [{ id: 1, title: 'A' }] },
    () => registerApi.getVehicleBrands(ok, fail),
    [['spinner'], ['ok', [{ id: 1, title: 'A' }]]],
  ],
  [
    'saveDriverDocuments',
    {},
    () => registerApi.saveDriverDocuments(papers, ok, fail),
    [['spinner'], ['ok', {}]],
  ],
  [
    'saveVehicleDocuments',
    {},
    () => registerApi.saveVehicleDocuments(papers, ok, fail),
    [['spinner'], ['no spinner'], ['ok', {}]],
  ],
  [
    'updateFavLocation',
    {},
    () => DashboardApi.updateFavLocation(place, ok, fail),
    [['spinner'], ['ok', {}], ['no spinner']],
  ],
  [
    'getRentalWeeklyEarningsAPI',
    { total_earning: 12.5, total_rides: 3, total_online_time: 3600 },
    () =>
      rentalTripApi.getRentalWeeklyEarningsAPI(
        { start_date: 1, end_date: 2, driver_id: 7, service_type: 2 },
        ok,
        fail,
      ),
    [['ok', { total_earning: 12.5, total_jobs: 3, online_hours: 3600 }]],
  ],
])('an accepted %s', async (_name, received, ask, expected) => {
  stubServer({ body: { status: 1, data: received } })
  ask()
  await expectEvents(expected)
})

test('the saved places arrive in the order of their types, under one name', async () => {
  const location = [3, 1, 2].map(type => ({ id: type, type, address: 'Quay', latitude: 1, longitude: 2 }))
  stubServer({ body: { status: 1, data: { location } } })
  const places = await new Promise<{ location: SavedPlace[] }>(resolve => {
    DashboardApi.getFavLocations(7, resolve)
  })
  expect(places.location.map(({ type, name }) => [type, name])).toEqual([
    [1, 'Other'],
    [2, 'Other'],
    [3, 'Other'],
  ])
})

test('the callback for the picture of a road is only called if there is one', async () => {
  stubServer({ body: { status: 1, data: {} } })
  await tripApi.getTripImage(3, ok)
  stubServer({ body: { status: 1, data: { image_url: '/road.png' } } })
  tripApi.getTripImage(3, ok)
  await expectEvents([['ok', '/road.png']])
})

test('a promised operation resolves with the data and rejects with the message', async () => {
  stubServer({ body: { status: 1, data: { operator_id: 4 } } })
  await expect(registerApi.getDriverDetails(7)).resolves.toEqual({ operator_id: 4 })
  stubServer({ body: { status: 0, message } })
  await expect(registerApi.getDriverDetails(7)).rejects.toBe(message)
})

test('the success callback is found, whichever of the optional arguments are given', async () => {
  const server = stubServer()
  const save = promised({
    method: 'post',
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    endPoint: ApiEndpoints.API_TRIP,
    send: (name?: string, size = 1) => ({ name, size }),
    answer: () => 'saved',
  })
  await expect(save()).resolves.toBe('saved')
  await expect(save('Ada', 2)).resolves.toBe('saved')
  expect(server.requests.map(({ body }) => body)).toEqual([{ size: 1 }, { name: 'Ada', size: 2 }])
})

test.each<[name: string, ask: () => unknown, expected: object]>([
  [
    'the vehicle types of a service lie under the driver',
    () => DriverVehicleApi.setDriverVehicleType({ vehicle_type_ids: '4,5' }, 1),
    { path: '/api/v3.2/driver/vehicle_types/7/1', body: { vehicle_type_ids: '4,5' } },
  ],
  [
    'a driver without a company registers with that of the build',
    () => registerApi.getVehicleExtraFields(),
    { path: '/api/v3.2/base/extra_fields_type', search: `?company_id=${BuildSettings.COMPANY_ID}&type=2` },
  ],
  [
    'a driver with a company registers with his own',
    () => {
      setSession({ company: { company_id: 12 } })
      return registerApi.getVehicleModels()
    },
    { path: '/api/v3.2/vehicle/model/12', search: '' },
  ],
  [
    'a trip without a rider names none',
    () => tripApi.updateTripStatus({ ...step, user_id: undefined, trip_status: 4 }),
    { method: 'PUT', path: '/api/v3.2/trip/3', body: { driver_id: 7, trip_status: 4 } },
  ],
  [
    'the picture of a taxi road is asked for by parameter',
    () => tripApi.getTripImage(3, ok),
    { path: '/api/v3.2/trip/trip_image', search: '?trip_id=3' },
  ],
  [
    'the picture of a parcel road is asked for by path',
    () => ParcelTripApi.getTripImage(3, ok),
    { path: '/api/v3.2/parcel/trip_image/3', search: '' },
  ],
  [
    'the road driven goes as a short text',
    () => tripApi.addTripPath(3, 1, road),
    { method: 'POST', body: { trip_id: 3, trip_type: 1, trip_path: '_p~iF~ps|U_ulLnnqC_mqNvxq`@' } },
  ],
  [
    'a job without a recorded road sends an empty one',
    () => FoodDeliveryApi.addDeliveryPath(3, undefined),
    { method: 'POST', body: { order_id: 3, delivery_path: '' } },
  ],
])('%s', async (_name, ask, expected) => {
  const server = stubServer()
  await ask()
  const [{ url, method, body } = { url: location }] = server.requests
  const sent = { method, path: url.pathname, search: url.search, body }
  expect(sent).toEqual({ ...sent, ...expected })
})

test('the token is in the session before the success callback is called', async () => {
  stubServer({ body: { status: 1, data: { token_detail: { type: 'Bearer', token: 'abc' } } } })
  const heard = await new Promise(resolve => {
    registerApi.generateToken({ user_id: 7 }, () => resolve(store.getState().session.token))
  })
  expect(heard).toBe('Bearer abc')
})

const lose = () => Promise.reject(new TypeError('Failed to fetch'))
const refuse = async () => Response.json({ status: 0, error_code: 4 })
const accept = async () => Response.json({ status: 1 })

type Told = 'done' | 'not done' | 'no answer'

/** An operation whose calls get these replies. Each question about what has happened gets the next of these answers. */
function createSave(replies: (() => Promise<Response>)[], told: Told[], refusesRepeats?: true) {
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(() => (replies.shift() ?? lose)())
  const save = operation({
    method: 'post',
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    endPoint: ApiEndpoints.API_TRIP,
    send: params<{ name: string }>,
    answer: () => 'saved',
    failure: nothing,
    refusesRepeats,
    findOut(_given, onDone, onNotDone, onNoAnswer) {
      const answer = told.shift()
      if (answer === 'done') onDone('found')
      else if (answer === 'not done') onNotDone()
      else onNoAnswer()
    },
  })
  return { save, requests: () => fetch.mock.calls.length }
}

test.each<{ reply: string; told: Told[]; refusesRepeats?: true; heard: unknown[] }>([
  { reply: 'lost', told: ['done'], heard: ['ok', 'found'] },
  { reply: 'lost', told: ['not done'], heard: ['fail'] },
  { reply: 'lost', told: ['no answer', 'no answer', 'done'], heard: ['ok', 'found'] },
  { reply: 'lost', told: [], heard: ['fail'] },
  { reply: 'refused', told: ['done'], heard: ['fail'] },
  { reply: 'refused', told: ['done'], refusesRepeats: true, heard: ['ok', 'found'] },
  { reply: 'refused', told: ['not done'], refusesRepeats: true, heard: ['fail'] },
])(
  'after a $reply reply, asked what has happened, the server tells $told: the caller is told $heard',
  async ({ reply, told, refusesRepeats, heard }) => {
    vi.useFakeTimers()
    const { save } = createSave([reply === 'lost' ? lose : refuse], [...told], refusesRepeats)
    save({ name: 'Ada' }, ok, fail)
    await vi.advanceTimersByTimeAsync(15_000)
    await expectEvents([heard])
  },
)

test('a request without an answer is sent again only after the server has said that it was not done', async () => {
  vi.useFakeTimers()
  const { save, requests } = createSave([lose, accept, accept], ['not done', 'no answer', 'not done'])
  save({ name: 'Ada' }, ok, fail)
  await expectEvents([['fail']])
  save({ name: 'Ada' }, ok, fail)
  await expectEvents([['fail'], ['fail']])
  expect(requests()).toBe(1)
  save({ name: 'Ada' }, ok, fail)
  await expectEvents([['fail'], ['fail'], ['ok', 'saved']])
  save({ name: 'Ada' }, ok, fail)
  await waitFor(() => expect(requests()).toBe(3))
})

test('after a sign-out, the application no longer asks what an earlier request has done', async () => {
  const { save } = createSave([lose], ['done'])
  save({ name: 'Ada' }, ok, fail)
  setSession({ token: 'Token 2' })
  await expectEvents([['fail']])
})

/** An operation for which the driver waits. Its reply comes when the test calls `answer`. */
function createLateSave(reply: () => Promise<Response>, looks: boolean[] = []) {
  let answer = () => {}
  vi.spyOn(window, 'fetch').mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        answer = () => reply().then(resolve, reject)
      }),
  )
  const save = operation({
    method: 'post',
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    endPoint: ApiEndpoints.API_TRIP,
    ...awaited,
    send: params<{ name: string }>,
    answer: () => 'saved',
    lookWhenLate: (_given, onDone) => looks.shift() && onDone('found'),
  })
  return { save, answer: () => answer() }
}

test.each([
  ['a success', accept],
  ['a refusal', refuse],
  ['a failure', lose],
])(
  'once the server shows that it is done, the caller goes on, and %s that comes late changes nothing',
  async (_, reply) => {
    vi.useFakeTimers()
    const { save, answer } = createLateSave(reply, [false, true, true])
    save({ name: 'Ada' }, ok, fail)
    await vi.advanceTimersByTimeAsync(8000)
    expect(events).toEqual([['spinner']])
    await vi.advanceTimersByTimeAsync(1000)
    const heard = [['spinner'], ['no spinner'], ['ok', 'found']]
    expect(events).toEqual(heard)
    answer()
    await vi.advanceTimersByTimeAsync(60_000)
    expect(events).toEqual(heard)
  },
)

test('after the reply, a late answer to the question what has happened changes nothing', async () => {
  vi.useFakeTimers()
  const { save, answer } = createLateSave(accept, [true])
  save({ name: 'Ada' }, ok, fail)
  await vi.advanceTimersByTimeAsync(2000)
  answer()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(events).toEqual([['spinner'], ['no spinner'], ['ok', 'saved']])
})

test.each([
  ['the third call', 2],
  ['the first call', 0],
])(
  'a question that hangs is sent again, two calls at a time, and the answer to %s counts',
  async (_, answered) => {
    vi.useFakeTimers()
    const calls: { answer: () => void; signal: AbortSignal | null | undefined }[] = []
    vi.spyOn(window, 'fetch').mockImplementation(
      (_address, init) =>
        new Promise(resolve => {
          calls.push({ answer: () => accept().then(resolve), signal: init?.signal })
        }),
    )
    const ask = operation({
      method: 'get',
      baseUrl: ApiEndpoints.BASE_URL_DRIVER,
      endPoint: ApiEndpoints.API_TRIP_FARE,
      send: params<{ trip_id: number }>,
      answer: () => 'fare',
      failure: nothing,
      lookWhenLate: 'again',
    })
    ask({ trip_id: 3 }, ok, fail)
    await vi.advanceTimersByTimeAsync(9000)
    expect(calls.map(({ signal }) => signal?.aborted)).toEqual([false, true, false])
    calls[answered]?.answer()
    await vi.advanceTimersByTimeAsync(60_000)
    expect(events).toEqual([['ok', 'fare']])
    expect(calls).toHaveLength(3)
    expect(calls[2 - answered]?.signal?.aborted).toBe(true)
  },
)

test('a caller that has ended its own waiting gets no callback, and no error shows', async () => {
  const { save, answer } = createLateSave(lose)
  const giveUp = await save({ name: 'Ada' }, ok, fail)
  giveUp?.()
  answer()
  giveUp?.()
  await new Promise(requestAnimationFrame)
  expect(events).toEqual([['spinner'], ['no spinner']])
})

test.each([
  ['disappears after a lost reply', lose, [['taken back', 'Something went wrong']]],
  ['stays after a refusal', refuse, []],
])(
  'when a caller knows that its call has gone through, an error that shows for it %s',
  async (_, reply, end) => {
    vi.spyOn(Snackbar, 'hide').mockImplementation(note('taken back'))
    const { save, answer } = createLateSave(reply)
    const giveUp = await save({ name: 'Ada' }, ok, fail)
    answer()
    await waitFor(() => expect(events.at(-1)).toEqual(['fail']))
    const before = events.length
    giveUp?.()
    expect(events.slice(before)).toEqual(end)
  },
)
