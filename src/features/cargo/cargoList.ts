import { STATUS_ACCEPTED, STATUS_ARRIVING, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { CargoRecord } from '#/core/records/cargo'
import { isSameJob } from '#/core/store/jobNames'
import { endProving, putDown, workInHand } from '#/live/inHand/heldJobs'
import { asBooking, dueJobs, listJob } from '#/live/inHand/listedJobs'
import { openHome } from '#/live/inHand/workScreens'
import { timeOf } from '#/rules/dates'
import { isForLater } from '#/rules/isForLater'
import { startOfBooking } from '#/rules/startOfBooking'

// A driver may carry several loads. He changes between them by his list.

const nameOf = ({ id }: CargoRecord) => ({ id, type: TRIP_TYPE_CARGO })

/** The earliest time at which the job can be started, in milliseconds since 1970. `NaN` if no time is known. */
export const startOf = ({ request_time }: CargoRecord): number =>
  startOfBooking(TRIP_TYPE_CARGO, timeOf(request_time))

/** The loads that the driver has begun, and bookings whose time has come. */
export const loadsInHand = () => dueJobs().filter(({ type }) => type === TRIP_TYPE_CARGO)

/**
 * Whether the driver may leave the job for his lists: always until he has arrived at the pickup, and later only if he has
 * another job.
 */
export const mayLeave = (job: CargoRecord): boolean =>
  [STATUS_ACCEPTED, STATUS_ARRIVING].includes(Number(job.cargo_status)) ||
  workInHand().some(each => !isSameJob(each, nameOf(job)))

/** Leads the driver back to his list. A booking that he has not begun waits there for its START again. */
export function leaveForList(job: CargoRecord): void {
  const status = Number(job.cargo_status)
  if (isForLater(job) && status === STATUS_ACCEPTED)
    listJob(asBooking({ ...nameOf(job), status }, startOf(job)))
  putDown()
  openHome(TRIP_TYPE_CARGO)
  endProving(nameOf(job))
}
