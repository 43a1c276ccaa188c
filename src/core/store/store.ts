import { legacy_createStore } from 'redux'
import { readLeadFrom } from '#/platform/phoneClock'
import { createPersistor } from './createPersistor'
import { rootReducer } from './rootReducer'

export { setSessionField, setTripField } from './actions'
export type { State } from './rootReducer'
export type { SessionRecord } from './SessionRecord'
export type { TripSlice } from './TripSlice'

/** The state of the whole application. */
export const store = legacy_createStore(rootReducer)

readLeadFrom(() => store.getState().trip.clockAhead)

/** Resolves as soon as this condition about the store is true. */
export const until = (holds: () => boolean): Promise<void> =>
  new Promise(resolve => {
    if (holds()) return resolve()
    const stop = store.subscribe(() => {
      if (!holds()) return
      stop()
      resolve()
    })
  })

/** Saves `session` and `trip` on the phone. */
export const pStore = createPersistor(store)
