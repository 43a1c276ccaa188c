import { legacy_createStore } from 'redux'

export type SessionRecord = Record<string, unknown>
export type TripSlice = Record<string, unknown>
export type State = { session: SessionRecord; trip: TripSlice }

export const store = legacy_createStore((state: State = { session: {}, trip: {} }) => state)

export const setSessionField = (key: string, value: unknown) => ({
  type: 'SET_SESSION_FIELD' as const,
  payload: { key, value },
})

export const setTripField = (key: string, value: unknown) => ({
  type: 'SET_TRIP_FIELD' as const,
  payload: { key, value },
})
