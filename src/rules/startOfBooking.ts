import { rowOf, serviceFacts } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** Milliseconds by which the company lets its drivers start before the time of a booking. */
function headStart(type: number | undefined): number {
  const { schedule } = rowOf(serviceFacts, type) ?? {}
  const minutes = schedule && Number(store.getState().session.company_config?.[schedule].minimum_start_time)
  return (minutes || 0) * 60_000
}

/** From when a job that is booked for a time may be started. Both are milliseconds since the epoch. */
export const startOfBooking = (type: number | undefined, bookedFor: number): number =>
  bookedFor - headStart(type)

/** For when it is booked, given from when it may be started. */
export const bookedTime = (type: number | undefined, startsAt: number): number => startsAt + headStart(type)
