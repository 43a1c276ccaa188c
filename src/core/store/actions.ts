import type { CHAT_ADD_MESSAGE, CHAT_CLEAR_ALL_MESSAGE } from './ActionTypes'
import type { ChatEntry } from './ChatEntry'
import type { SessionRecord } from './SessionRecord'
import type { TripSlice } from './TripSlice'

export const SET_SESSION_FIELD = 'SET_SESSION_FIELD'
export const SET_TRIP_FIELD = 'SET_TRIP_FIELD'
export const RESTORE_SLICES = 'RESTORE_SLICES'

/** One of the slice's keys, and a value that fits it. */
type Field<Slice> = { [Key in keyof Slice]-?: { key: Key; value: Slice[Key] } }[keyof Slice]

type SetSessionField = { type: typeof SET_SESSION_FIELD; payload: Field<SessionRecord> }
type SetTripField = { type: typeof SET_TRIP_FIELD; payload: Field<TripSlice> }

export type Action =
  | SetSessionField
  | SetTripField
  | { type: typeof CHAT_ADD_MESSAGE; payload: ChatEntry }
  | { type: typeof CHAT_CLEAR_ALL_MESSAGE }
  | {
      type: typeof RESTORE_SLICES
      payload: { session?: SessionRecord; trip?: TripSlice; chats?: { chats: ChatEntry[] } }
    }

/** Makes the action that writes one key of the session. Pass it to `store.dispatch`. */
export const setSessionField = <Key extends keyof SessionRecord>(key: Key, value: SessionRecord[Key]) =>
  ({ type: SET_SESSION_FIELD, payload: { key, value } }) as SetSessionField

/** Makes the action that writes one key of the trip slice. Pass it to `store.dispatch`. */
export const setTripField = <Key extends keyof TripSlice>(key: Key, value: TripSlice[Key]) =>
  ({ type: SET_TRIP_FIELD, payload: { key, value } }) as SetTripField
