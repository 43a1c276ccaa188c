import { legacy_createStore } from 'redux'
import { readLeadFrom } from '#/platform/phoneClock'
import { createPersistor } from './createPersistor'
import { rootReducer } from './rootReducer'

export { setSessionField, setTripField } from './actions'
export type { State } from './rootReducer'
export type { SessionRecord } from './SessionRecord'
export type { TripSlice } from './TripSlice'

/** The one state of the application. */
export const store = legacy_createStore(rootReducer)

readLeadFrom(() => store.getState().trip.clockAhead)

/** Keeps `session` and `trip` on the device. */
export const pStore = createPersistor(store)
