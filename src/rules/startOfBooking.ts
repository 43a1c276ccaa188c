import { rowOf, serviceFacts } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** From when a job that is booked for a time may be started. Both are milliseconds since the epoch. */
export function startOfBooking(type: number | undefined, bookedFor: number): number {
  const { schedule } = rowOf(serviceFacts, type) ?? {}
  const minutesAhead =
    schedule && Number(store.getState().session.company_config?.[schedule].minimum_start_time)
  return bookedFor - (minutesAhead || 0) * 60_000
}
