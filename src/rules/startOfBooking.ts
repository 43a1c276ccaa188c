import { rowOf, serviceFacts } from '#/config/codes/services'
import { store } from '#/core/store/store'

/** The milliseconds by which a driver may start earlier than the time of a booking. */
function headStart(type: number | undefined): number {
  const { schedule } = rowOf(serviceFacts, type) ?? {}
  const minutes = schedule && Number(store.getState().session.company_config?.[schedule].minimum_start_time)
  return (minutes || 0) * 60_000
}

/** The earliest time at which a booked job may be started. Both times are in milliseconds since 1970. */
export const startOfBooking = (type: number | undefined, bookedFor: number): number =>
  bookedFor - headStart(type)

/** The time for which a job is booked, calculated from the earliest time at which it may be started. */
export const bookedTime = (type: number | undefined, startsAt: number): number => startsAt + headStart(type)
