/*
 * Pins down what the driver sees and what the caller hears when a server operation is refused or
 * accepted. The spinner, the toast and both callbacks are replaced by recorders that write into
 * one list, `events`, so a test can compare their order as well as their arguments. The tables run
 * many operations against the same stubbed answer, so the differences between rows come from the
 * operations themselves. The last tests look at promises, at the requests sent and at the session.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RESTORE_SLICES } from '#/app/store/actions'
import { type SessionRecord, store } from '#/app/store/store'
import { BuildSettings } from '#/config/BuildSettings'
import { ProgressDialog } from '#/ui/ProgressDialog'
import { Snackbar } from '#/ui/Snackbar'
import { DashboardApi } from './DashboardApi'
import { DriverProfileApi } from './DriverProfileApi'
import { DriverVehicleApi } from './DriverVehicleApi'
import { loginApi } from './loginApi'
import { AROUND, data, nothing, operation } from './operation'
import { registerApi } from './registerApi'
import { stubServer } from './stubServer'

/**
 * The session as it was when the tests were loaded, before any of them changed it.
 */
const first = store.getState().session

/**
 * Builds on `first` and not on the present session, so a company that one test sets is gone when
 * `beforeEach` runs for the next.
 */
const setSession = (change: Partial<SessionRecord>) =>
  store.dispatch({ type: RESTORE_SLICES, payload: { session: { ...first, ...change } } })

/** What the driver sees and the caller hears, in order. */
let events: unknown[][] = []
/**
 * Makes a recorder that keeps its arguments too. `['spinner']` therefore also says that `show` was
 * called without any.
 */
const note =
  (name: string) =>
  (...details: unknown[]) => {
    // Looks up `events` at the time of the call, so recorders made once still write to the new
    // list after it has been replaced.
    events.push([name, ...details])
  }
const ok = note('ok')
const fail = note('fail')

beforeEach(() => {
  events = []
  // Some operations take the driver from the session and not from an argument: the 7 in the path
  // of `setDriverVehicleType` comes from here.
  setSession({ user: { id: 7 } })
  vi.spyOn(ProgressDialog, 'show').mockImplementation(note('spinner'))
  vi.spyOn(ProgressDialog, 'hide').mockImplementation(note('no spinner'))
  vi.spyOn(Snackbar, 'show').mockImplementation(({ text }) => note('toast')(text))
})

afterEach(() => vi.restoreAllMocks())

/**
 * The callbacks are called some time after `ask` returns, so the comparison is repeated until it
 * holds or the time is up.
 */
const expectEvents = (expected: unknown[][]) => vi.waitFor(() => expect(events).toEqual(expected))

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
const papers = { type_id: 7, type: 1 as const, documents: '[]' }
const message = 'Not now'
/**
 * What some operations show for the code 1001 in place of the server's own message.
 */
const codeText = 'User does not exist!'

// Each row gives the name for the title, the call, and the events in order. The rows differ on
// purpose: `getVehicleBrands` leaves the spinner showing when it fails, `getExtraFields` hides it
// before `fail`, and `getToken` shows nothing but passes a third argument, `false`.
test.each<[name: string, ask: () => unknown, expected: unknown[][]]>([
  [
    'getActiveRideAPI',
    () => DashboardApi.getActiveRideAPI({ driver_id: 7 }, ok, fail),
    [['toast', message], ['fail']],
  ],
  ['getVehicleDetail', () => DriverProfileApi.getVehicleDetail(5, ok, fail), [['toast', codeText], ['fail']]],
  [
    'updateDriverApi',
    () => DriverProfileApi.updateDriverApi(change, ok, fail),
    [['spinner'], ['no spinner'], ['fail', message, 1001]],
  ],
  ['getToken', () => DriverProfileApi.getToken(7, ok, fail), [['fail', message, 1001, false]]],
  [
    'getDriverVehicleList',
    () => DriverVehicleApi.getDriverVehicleList(1, ok, fail),
    [['spinner'], ['no spinner'], ['toast', message], ['fail']],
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
])('a refused %s', async (_name, ask, expected) => {
  // Carries both a message and a code, so that a row shows which of the two its operation uses.
  stubServer({ body: { status: 0, message, error_code: 1001 } })
  ask()
  await expectEvents(expected)
})

// The second column is the `data` of the answer. `getUserProfileAPI` passes it on whole, while
// `login` passes on just the user. In both, the password `hash` must not reach the caller.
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
])('an accepted %s', async (_name, received, ask, expected) => {
  stubServer({ body: { status: 1, data: received } })
  ask()
  await expectEvents(expected)
})

test('a row may leave it to the caller whether the spinner shows', async () => {
  stubServer()
  const update = operation({
    method: 'put',
    endPoint: 'v3.2/trip',
    baseUrl: '/api/',
    // The arguments of `send` come first in a call of the operation, followed by the two callbacks
    // and then the wish for a spinner.
    send: (status: number) => ({ trip_status: status }),
    answer: data<unknown>,
    failure: nothing,
    spinner: ['only if asked', ...AROUND],
  })
  update(3, ok, fail)
  // `undefined` has to be written out, because `toEqual` compares the lengths of lists: `['ok']`
  // would not match.
  await expectEvents([['ok', undefined]])
  events = []
  update(3, ok, fail, true)
  await expectEvents([['spinner'], ['no spinner'], ['ok', undefined]])
})

test('a promised operation resolves with the data and rejects with the message', async () => {
  stubServer({ body: { status: 1, data: { operator_id: 4 } } })
  await expect(registerApi.getDriverDetails(7)).resolves.toEqual({ operator_id: 4 })
  // The same call without callbacks, now refused. `toBe` asks for the bare text, not for an
  // `Error` around it.
  stubServer({ body: { status: 0, message } })
  await expect(registerApi.getDriverDetails(7)).rejects.toBe(message)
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
      // Has to happen inside the call. The rows are built when the file is loaded, and
      // `beforeEach` would set the session back before the test runs.
      setSession({ company: { company_id: 12 } })
      return registerApi.getVehicleModels()
    },
    { path: '/api/v3.2/vehicle/model/12', search: '' },
  ],
])('%s', async (_name, ask, expected) => {
  const server = stubServer()
  await ask()
  // If no request was sent, the page's own address is compared instead, so the test fails with a
  // readable difference and not with a `TypeError`.
  const [{ url, body } = { url: location, body: undefined }] = server.requests
  // `toMatchObject` checks just the keys that a row names. A row without `search` says nothing
  // about the query.
  expect({ path: url.pathname, search: url.search, body }).toMatchObject(expected)
})

test('the token is in the session before the caller hears of it', async () => {
  stubServer({ body: { status: 1, data: { token_detail: { type: 'Bearer', token: 'abc' } } } })
  const heard = await new Promise(resolve => {
    // Reads the store inside the callback. Read after the `await`, a token stored too late could
    // go unnoticed.
    registerApi.generateToken({ user_id: 7 }, () => resolve(store.getState().session.token))
  })
  expect(heard).toBe('Bearer abc')
})
