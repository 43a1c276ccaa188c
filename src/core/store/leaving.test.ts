/*
 * Fills the shared store before each test, clears it in one of the two ways and compares whole
 * slices, so that a key which `leaving` does not list counts too.
 */
import { beforeEach, expect, test } from 'vitest'
import { RESTORE_SLICES } from './actions'
import { clearDriver, clearSession } from './leaving'
import { store } from './store'

/**
 * Taken before `beforeEach` restores anything. Restoring replaces a whole slice, so each test
 * starts from these values and not from what the test before has left.
 */
const fresh = store.getState()
const ofPhone = {
  last_driver_id: 7,
  language_id: '2',
  loginAttempts: [{ phoneNumber: '+15550100', attempts: 2 }],
  running_payments: [],
}
const company = { company_id: 900 }
const ofSession = { user: { id: 7 }, is_logged_in: true, token: 'Token 1', isOnline: true, vehicle_id: 3 }
/** `new_key` stands for a key that is added to the store later without a thought for this. */
const waiting = { HomeArray: [{ service_type_id: 1 }], is_engage_registered: true, new_key: 1 }
const nextTrip = { id: 6, type: 1, status: 3 }

beforeEach(() => {
  const session = { ...fresh.session, ...ofPhone, company, ...ofSession, ...waiting }
  const currentTrip = { id: 5, type: 1, status: 5 }
  const trip = { ...fresh.trip, clockAhead: 60_000, trip: { id: 5 }, currentTrip, nextTrip }
  store.dispatch({ type: RESTORE_SLICES, payload: { session, trip } })
})

const idle = { ...fresh.trip, clockAhead: 60_000, trip: {}, newTripRequest: {} }
/**
 * `vehicle_id` has no first value, so clearing sets it to undefined, which `toEqual` treats like a
 * missing key.
 */
const signedOut = { ...fresh.session, ...ofPhone, is_logged_in: false, user: {}, company: {} }

test('when a driver signs out, only the data of the phone itself stays', () => {
  clearDriver()
  expect(store.getState().session).toEqual(signedOut)
  expect(store.getState().trip).toEqual(idle)
})

test('with `keepsCompany` the company stays for the next sign-in', () => {
  clearDriver({ keepsCompany: true })
  expect(store.getState().session).toEqual({ ...signedOut, company })
})

test("when a session has ended, the driver's jobs and choices stay for his next sign-in", () => {
  const before = store.getState()
  clearSession()
  expect(store.getState().session).toEqual({ ...signedOut, ...waiting })
  // `newTripRequest` is the one filled or defaulted trip key here that ends with the session; both
  // jobs stay.
  expect(store.getState().trip).toEqual({ ...before.trip, newTripRequest: {} })
})
