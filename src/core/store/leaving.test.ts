import { beforeEach, expect, test } from 'vitest'
import { RESTORE_SLICES } from './actions'
import { clearDriver, clearSession } from './leaving'
import { store } from './store'

const fresh = store.getState()
const ofPhone = {
  last_driver_id: 7,
  language_id: '2',
  loginAttempts: [{ phoneNumber: '+15550100', attempts: 2 }],
  running_payments: [],
}
const company = { company_id: 900 }
const ofSession = { user: { id: 7 }, is_logged_in: true, token: 'Token 1', isOnline: true, vehicle_id: 3 }
/** The last one stands for a key that comes later, and that nobody has thought of here. */
const waiting = { HomeArray: [{ service_type_id: 1 }], is_engage_registered: true, new_key: 1 }
const nextTrip = { id: 6, type: 1, status: 3 }

beforeEach(() => {
  const session = { ...fresh.session, ...ofPhone, company, ...ofSession, ...waiting }
  const currentTrip = { id: 5, type: 1, status: 5 }
  const trip = { ...fresh.trip, clockAhead: 60_000, trip: { id: 5 }, currentTrip, nextTrip }
  store.dispatch({ type: RESTORE_SLICES, payload: { session, trip } })
})

const idle = { ...fresh.trip, clockAhead: 60_000, trip: {}, newTripRequest: {} }
const signedOut = { ...fresh.session, ...ofPhone, is_logged_in: false, user: {}, company: {} }

test("a driver who leaves for good takes all that is not the phone's", () => {
  clearDriver()
  expect(store.getState().session).toEqual(signedOut)
  expect(store.getState().trip).toEqual(idle)
})

test('the company can stay for the next sign-in', () => {
  clearDriver({ keepsCompany: true })
  expect(store.getState().session).toEqual({ ...signedOut, company })
})

test('what does not end with a session waits for the driver', () => {
  const before = store.getState()
  clearSession()
  expect(store.getState().session).toEqual({ ...signedOut, ...waiting })
  expect(store.getState().trip).toEqual({ ...before.trip, newTripRequest: {} })
})
