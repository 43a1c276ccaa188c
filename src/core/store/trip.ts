import { isEmpty } from '#/base/isEmpty'
import { rowOf, serviceFacts } from '#/config/codes/services'
import { type Action, RESTORE_SLICES, SET_TRIP_FIELD } from './actions'
import { isRoadOf } from './jobNames'
import type { CurrentTrip, TripPathRecord, TripSlice } from './TripSlice'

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

/**
 * While the driver works on this job, all others wait that he has begun. Their paths note from where. This is done here,
 * so that it holds whoever changes the running job, and also if the page ends at that moment.
 */
function leaveOthers(roads: TripPathRecord[], job: CurrentTrip): TripPathRecord[] {
  const leave = (road: TripPathRecord) => {
    const { path, waits = [] } = road
    const time = path.at(-1)?.time ?? 0
    return isRoadOf(job, road) || waits.at(-1) === time ? road : { ...road, waits: [...waits, time] }
  }
  const next = roads.map(leave)
  return next.every((road, at) => road === roads[at]) ? roads : next
}

export function trip(state: TripSlice = firstTrip, action: Action): TripSlice {
  if (action.type === RESTORE_SLICES) return action.payload.trip ?? state
  if (action.type !== SET_TRIP_FIELD) return state
  const { payload } = action
  const next = { ...state, [payload.key]: payload.value }
  if (payload.key === 'trip' && isEmpty(payload.value)) return { ...next, currentTrip: {} }
  if (payload.key !== 'currentTrip') return next
  const currentTrip = withNumbers(payload.value)
  return {
    ...next,
    currentTrip,
    isArriving: isArriving(currentTrip, state.isArriving),
    tripPath: currentTrip.id === undefined ? state.tripPath : leaveOthers(state.tripPath, currentTrip),
  }
}
