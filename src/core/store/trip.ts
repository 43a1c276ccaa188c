import { isEmpty } from '#/base/isEmpty'
import {
  ORDER_STATUS_APPROACHING,
  STATUS_ARRIVING,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type Action, RESTORE_SLICES, SET_TRIP_FIELD } from './actions'
import type { CurrentTrip, TripSlice } from './TripSlice'

const firstTrip: TripSlice = {
  tripPath: [],
  jobNotes: {},
  newTripTimestamp: 0,
  currentTrip: {},
  nextTrip: {},
}

/** The status from which a job of each type counts as arriving. Cargo has none: its flag stays as it was. */
const ARRIVING_FROM: { readonly [type: number]: number | undefined } = {
  [TRIP_TYPE_NORMAL]: STATUS_ARRIVING,
  [TRIP_TYPE_RENTAL]: STATUS_ARRIVING,
  [TRIP_TYPE_PARCEL_DELIVERY]: STATUS_ARRIVING,
  [TRIP_TYPE_FOOD_DELIVERY]: ORDER_STATUS_APPROACHING,
}

/** A copy whose codes are numbers: the server sends some as text, and readers compare them exactly. */
function withNumbers(job: CurrentTrip | undefined): CurrentTrip {
  const copy = { ...job }
  if (typeof copy.type === 'string') copy.type = Number(copy.type)
  if (typeof copy.status === 'string') copy.status = Number(copy.status)
  return copy
}

function isArriving({ type = 0, status = 0 }: CurrentTrip, before: boolean | undefined) {
  const from = ARRIVING_FROM[type]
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
