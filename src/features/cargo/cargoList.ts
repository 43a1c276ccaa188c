import { STATUS_ACCEPTED, STATUS_ARRIVING, TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { CargoRecord } from '#/core/records/cargo'
import { isSameJob } from '#/core/store/jobNames'
import { isForLater } from '#/jobs/isForLater'
import { putDown, storedJob } from '#/live/inHand/heldJobs'
import { asBooking, dueJobs, listJob } from '#/live/inHand/listedJobs'
import { returnToWork } from '#/live/inHand/returnToWork'
import { askStanding } from '#/live/inHand/standing'
import { timeOf } from '#/rules/dates'
import { startOfBooking } from '#/rules/startOfBooking'

// A driver may carry several loads. He goes from one to another by his list.

const nameOf = ({ id }: CargoRecord) => ({ id, type: TRIP_TYPE_CARGO })

/** Milliseconds since the epoch; no number where nobody tells the time. */
export const startOf = ({ request_time }: CargoRecord): number =>
  startOfBooking(TRIP_TYPE_CARGO, timeOf(request_time))

/** What he has begun, and bookings whose time has come. */
export const loadsInHand = () => dueJobs().filter(({ type }) => type === TRIP_TYPE_CARGO)

/** Until he has arrived a driver may put the job aside, and at any time for another load. */
export const mayLeave = (job: CargoRecord): boolean =>
  [STATUS_ACCEPTED, STATUS_ARRIVING].includes(Number(job.cargo_status)) ||
  loadsInHand().some(each => !isSameJob(each, nameOf(job)))

/** Leads him back to his list. A booking waits there for its START again. */
export function leaveForList(job: CargoRecord): void {
  const status = Number(job.cargo_status)
  if (isForLater(job) && status === STATUS_ACCEPTED)
    listJob(asBooking({ ...nameOf(job), status }, startOf(job)))
  putDown()
  returnToWork(TRIP_TYPE_CARGO)
}

/**
 * The server lists bookings only. This gives the loads under way that its list lacks. One whose record cannot be read now
 * stands there as the phone knows it: it must not hide the others, and the driver goes on with it by its row.
 */
export async function askLoadsBeside(listed: readonly CargoRecord[]): Promise<CargoRecord[]> {
  const missing = loadsInHand().filter(load => !listed.some(job => isSameJob(load, nameOf(job))))
  const rows = missing.map(async ({ id, type, status }) => {
    const told = await askStanding({ id, type })
    if (told && told.standing !== 'his') return []
    const known = storedJob<CargoRecord>(TRIP_TYPE_CARGO, id)
    return { id, cargo_status: status, ...known, ...(told?.record as CargoRecord | undefined) }
  })
  return (await Promise.all(rows)).flat()
}
