/*
 * Sends ordinary API calls to a server that answers 401 or 503 and checks what `handleSessionEnd`
 * makes of it in the store, the navigation and the alert. A 401 ends the session at once, while a
 * 503 does so only after it has lasted and only for a driver without work. Each test starts from
 * the same signed-in driver with a trip, written into the store before it. The handler must be set
 * up before the first call goes out.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { apiCall } from '#/net/request/apiCall'
import { stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { handleSessionEnd } from './sessionEnd'

const period = vi.spyOn(OnlineHoursStore, 'addOfflineEntry')
const navigate = vi.spyOn(NavigationService, 'navigate')
const reset = vi.spyOn(NavigationService, 'reset')
const alert = vi.spyOn(AlertDialog, 'show')

/**
 * Taken before any test has changed the store, so each test can start from the initial fields.
 */
const before = store.getState()
/**
 * What belongs to the phone and not to the session: it has to outlive both kinds of sign-out.
 */
const kept = {
  language: { id: 2, name: 'Español', keyword: 'es' },
  loginAttempts: [{ phoneNumber: '+15550100', attempts: 2 }],
}

beforeEach(() => {
  vi.clearAllMocks()
  // Set up anew for each test. Repeating it must not make one session end show two alerts.
  handleSessionEnd()
  store.dispatch({
    type: RESTORE_SLICES,
    payload: {
      session: {
        ...before.session,
        ...kept,
        user: { id: 7 },
        is_logged_in: true,
        token: 'Token 1',
        isOnline: true,
        vehicle_id: 3,
        vehicle_type_id: 4,
        company: { company_id: 900 },
        company_config: getDefautDriverConfig(),
      },
      trip: {
        ...before.trip,
        trip: { id: 5 },
        currentTrip: { id: 5, type: 1, status: 5 },
        newTripRequest: { id: 6 },
      },
    },
  })
})

afterEach(() => void vi.useRealTimers())

async function endWith(status: number): Promise<void> {
  // `apiCall` reports through callbacks, so the alert is the sign that the end has been handled.
  stubServer({ status })
  apiCall({ endPoint: 'v3.2/trip', baseUrl: '/api/' }, vi.fn(), vi.fn())
  await waitFor(() => expect(alert).toHaveBeenCalledOnce())
}

const signedOut = {
  user: {},
  is_logged_in: false,
  token: '',
  isOnline: false,
  vehicle_id: undefined,
  vehicle_type_id: undefined,
  company: {},
}

test('a driver whom the server no longer knows is signed out and told so', async () => {
  // Runs at the moment the entry is made: the user must still be in the store then, because
  // signing out empties it.
  period.mockImplementationOnce(async () => expect(store.getState().session.user).toEqual({ id: 7 }))
  await endWith(401)
  expect(period).toHaveBeenCalledExactlyOnceWith(7)
  // The check above sits inside an async function. If it fails, it fails this test only because
  // its promise is awaited here.
  await period.mock.results[0]?.value
  const { session, trip } = store.getState()
  expect(session).toMatchObject({ ...signedOut, ...kept, company_config: getDefautDriverConfig() })
  // The trip in hand survives the sign-out, and only the new request is dropped.
  expect(trip).toMatchObject({ trip: { id: 5 }, currentTrip: { id: 5 }, newTripRequest: {} })
  expect(reset).toHaveBeenCalledExactlyOnceWith('Splash')
  expect(alert.mock.lastCall?.[0]).toMatchObject({
    title: 'Session Expired !',
    message: 'Your session has been expired, Please relogin !',
    cancelable: false,
  })
})

/** A driver's call is answered with 503, and so is what the phone asks by itself, unless `works` is in its address. */
async function meetOutage(currentTrip: object, works?: string) {
  vi.useFakeTimers()
  store.dispatch(setTripField('currentTrip', currentTrip))
  // Its text is there at once, because the clock does not wait.
  let isOut = false
  vi.spyOn(window, 'fetch').mockImplementation(async address => {
    const status = !isOut || (works && String(address).includes(works)) ? 200 : 503
    return Object.assign(new Response('', { status }), { text: async () => '{"status":1}' })
  })
  const onError = vi.fn()
  const call = () => apiCall({ endPoint: 'v3.2/trip', baseUrl: '/api/' }, vi.fn(), onError)
  // An answer ends the outage of the test before, which had a clock of its own.
  call()
  // The good answer must be dealt with before the outage begins.
  await vi.advanceTimersByTimeAsync(0)
  isOut = true
  call()
  // The failed call has reached its caller by now, but 29 seconds are not yet enough to sign the
  // driver out. The 11 more below make 40, which is past the limit.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(onError).toHaveBeenCalledOnce()
  expect(store.getState().session.is_logged_in).toBe(true)
  await vi.advanceTimersByTimeAsync(11_000)
}

test('an outage signs a driver without work out once it has lasted, and takes the configuration away', async () => {
  await meetOutage({})
  // The configuration goes too, whereas a 401 leaves it in place.
  expect(store.getState().session).toMatchObject({ ...signedOut, ...kept, company_config: undefined })
  expect(reset).toHaveBeenCalledExactlyOnceWith('Splash')
  expect(alert.mock.lastCall?.[0]).toMatchObject({ message: 'Service Not Available', cancelable: false })
})

// The first driver has a current trip. The second has none, but the request for active rides is
// still answered with 200, so the service is not wholly out.
test.each([
  ['with work in hand', { id: 5, type: 1, status: 5 }, undefined],
  ['who could still work', {}, ApiEndpoints.GET_ACTIVE_RIDES],
])('an outage signs out no driver %s', async (_, currentTrip, works) => {
  await meetOutage(currentTrip, works)
  // One more failure after the 40 seconds, which must not sign him out either.
  apiCall({ endPoint: 'v3.2/trip', baseUrl: '/api/' }, vi.fn(), vi.fn())
  await vi.advanceTimersByTimeAsync(0)
  expect(store.getState().session.is_logged_in).toBe(true)
})

test('a newcomer loses nothing of his registration in an outage', async () => {
  store.dispatch(setSessionField('is_logged_in', false))
  // Taken after the driver is marked as not logged in, so the whole store can be compared. The
  // alert still appears, but nothing is reset.
  const newcomer = store.getState()
  await endWith(503)
  expect(store.getState()).toEqual(newcomer)
  expect(reset).not.toHaveBeenCalled()
})

test('if the splash shows already, it is only told that the session has ended', async () => {
  const route = vi.spyOn(NavigationService, 'getRoute').mockReturnValue({ key: '1', name: 'Splash' })
  await endWith(401)
  // `clearAllMocks` forgets calls but does not bring back the real route, so it is restored here.
  route.mockRestore()
  expect(reset).not.toHaveBeenCalled()
  expect(navigate).toHaveBeenCalledExactlyOnceWith('Splash', { sessionEnded: expect.any(Number) })
})

test('a late reply that ends an earlier session does not end the present one', async () => {
  vi.spyOn(window, 'fetch').mockImplementation(async () => {
    // The token changes while the request is under way: it left under `Token 1`, and its 401
    // arrives when `Token 2` is in force.
    store.dispatch(setSessionField('token', 'Token 2'))
    return new Response('', { status: 401 })
  })
  const log = vi.spyOn(RemoteLogger, 'w')
  apiCall({ endPoint: 'v3.2/trip', baseUrl: '/api/' }, vi.fn(), vi.fn())
  // Nothing changes in the store, so the logged warning is what shows that the reply has been
  // dealt with.
  await waitFor(() => expect(log).toHaveBeenCalled())
  expect(store.getState().session).toMatchObject({ token: 'Token 2', is_logged_in: true })
})
