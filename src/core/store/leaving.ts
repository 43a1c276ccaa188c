import { RESTORE_SLICES } from './actions'
import { firstSession } from './session'
import { type SessionRecord, store, type TripSlice } from './store'
import { firstTrip } from './trip'

type Key = keyof SessionRecord | keyof TripSlice

/** What stays with the phone, whoever drives. Every other key is the driver's own. */
// biome-ignore format: a line a topic
const OF_PHONE: readonly Key[] = [
  'last_driver_id', 'fcmToken', 'deviceInfo', 'db_version', 'clockAhead', 'current_location', 'good_location',
  'language', 'language_id', 'default_country', 'isPermissionAsked',
  'walkthrough_homeSelection', 'walkthrough_online', 'walkthrough_schedule', 'walkthrough_manualRide',
  // The company's, for all of its drivers.
  'company_config', 'opearation_region', 'secondary_company_currency', 'queueList', 'zone_models',
  // Their entries name the number or the driver that they concern.
  'loginAttempts', 'resendAttempts', 'running_payments',
]

/**
 * What ends with a session. The rest of the driver's own waits until he is back, or another signs in: above all his job,
 * its road, and the money that he has to collect.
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

/** For a driver who leaves for good, or in whose place another signs in. */
export const clearDriver = ({ keepsCompany = false } = {}) =>
  clear(key => !OF_PHONE.includes(key) && !(keepsCompany && key === 'company'), true)

/** For a driver whose session has ended, and who is expected back. */
export const clearSession = ({ keepsCompany = false } = {}) =>
  clear(key => OF_SESSION.includes(key) && !(keepsCompany && key === 'company'), false)
