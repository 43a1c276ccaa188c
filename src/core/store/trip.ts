import { isEmpty } from '#/base/isEmpty'
import { rowOf, serviceFacts } from '#/config/codes/services'
import { type Action, RESTORE_SLICES, SET_TRIP_FIELD } from './actions'
import type { CurrentTrip, TripSlice } from './TripSlice'

export const firstTrip: TripSlice = {
  tripPath: [],
  jobNotes: {},
  newTripTimestamp: 0,
  currentTrip: {},
  nextTrip: {},
}

/** A copy in which type and status are numbers. The server sends some as text, but they are compared with `===`. */
function withNumbers(job: CurrentTrip | undefined): CurrentTrip {
  const copy = { ...job }
  if (typeof copy.type === 'string') copy.type = Number(copy.type)
  if (typeof copy.status === 'string') copy.status = Number(copy.status)
  return copy
}

function isArriving({ type, status = 0 }: CurrentTrip, before: boolean | undefined) {
  const from = rowOf(serviceFacts, type)?.arrivingFrom
  return from === undefined ? before : status >= from
}

export function trip(state: TripSlice = firstTrip, action: Action): TripSlice {
  if (action.type === RESTORE_SLICES) return action.payload.trip ?? state
  if (action.type !== SET_TRIP_FIELD) return state
  const { payload } = action
  const next = { ...state, [payload.key]: payload.value }
  if (payload.key === 'trip' && isEmpty(payload.value)) return { ...next, currentTrip: {} }
  if (payload.key !== 'currentTrip') return next
  const currentTrip = withNumbers(payload.value)
  return { ...next, currentTrip, isArriving: isArriving(currentTrip, state.isArriving) }
}
