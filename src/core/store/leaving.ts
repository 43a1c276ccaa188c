import { RESTORE_SLICES } from './actions'
import { firstSession } from './session'
import { type SessionRecord, store, type TripSlice } from './store'
import { firstTrip } from './trip'

type Key = keyof SessionRecord | keyof TripSlice

/** The keys that belong to the phone and stay when another driver signs in. All other keys belong to the driver. */
// biome-ignore format: a line a topic
const OF_PHONE: readonly Key[] = [
  'last_driver_id', 'fcmToken', 'deviceInfo', 'db_version', 'clockAhead', 'current_location', 'good_location',
  'language', 'language_id', 'default_country', 'isPermissionAsked', 'losesCameraPhotos',
  'walkthrough_homeSelection', 'walkthrough_online', 'walkthrough_schedule', 'walkthrough_manualRide',
  // Data of the company, the same for all its drivers.
  'company_config', 'opearation_region', 'secondary_company_currency', 'queueList', 'zone_models',
  // Each entry of these names the phone number or the driver to whom it belongs.
  'loginAttempts', 'resendAttempts', 'running_payments',
]

/**
 * The keys that are cleared when a session ends. All else that belongs to the driver stays for his next sign-in, unless
 * another driver signs in first: above all his job, the road he has driven for it, and the money that he has to
 * collect.
 */
// biome-ignore format: a line a topic
const OF_SESSION: readonly Key[] = [
  'user', 'is_logged_in', 'token', 'company', 'isOnline', 'isGoingOffline', 'vehicle_id',
  'vehicle_type_id', 'newTripRequest', 'coveredRequests',
]

function clear(isCleared: (key: Key) => boolean, isForGood: boolean): void {
  const over = <Slice extends object>(slice: Slice, first: Slice): Slice => {
    const keys = (Object.keys({ ...first, ...slice }) as (keyof Slice & Key)[]).filter(isCleared)
    return { ...slice, ...Object.fromEntries(keys.map(key => [key, first[key]])) }
  }
  const { session, trip } = store.getState()
  const payload = {
    session: over(session, { ...firstSession(), is_logged_in: false, user: {}, company: {} }),
    trip: over(trip, { ...firstTrip, trip: {}, newTripRequest: {} }),
    ...(isForGood && { chats: { chats: [] } }),
  }
  store.dispatch({ type: RESTORE_SLICES, payload })
}

/** Clears all that belongs to the driver: he has signed out, or another driver signs in on this phone. */
export const clearDriver = ({ keepsCompany = false } = {}) =>
  clear(key => !OF_PHONE.includes(key) && !(keepsCompany && key === 'company'), true)

/** Clears only the session. It has ended, but the driver is expected to sign in again. */
export const clearSession = ({ keepsCompany = false } = {}) =>
  clear(key => OF_SESSION.includes(key) && !(keepsCompany && key === 'company'), false)
