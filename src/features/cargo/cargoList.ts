import {
  STATUS_ACCEPTED,
  STATUS_ARRIVING,
  STATUS_IN_PROGRESS,
  TRIP_TYPE_CARGO,
} from '#/config/codes/Constants'
import type { CargoRecord } from '#/core/records/cargo'
import { isSameJob } from '#/core/store/jobNames'
import { isBeforePickup } from '#/jobs/Delivery/DeliveryPieces'
import { isForLater } from '#/jobs/isForLater'
import { putDown } from '#/live/inHand/heldJobs'
import { asBooking, dueJobs, listJob } from '#/live/inHand/listedJobs'
import { returnToWork } from '#/live/inHand/returnToWork'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { answerOf, orNothing } from '#/net/request/answerOf'
import { timeOf } from '#/rules/dates'
import { startOfBooking } from '#/rules/startOfBooking'

// A driver may carry several loads. He goes from one to another by his list.

const nameOf = ({ id }: CargoRecord) => ({ id, type: TRIP_TYPE_CARGO })

export const isRunning = ({ cargo_status }: CargoRecord): boolean =>
  isBeforePickup(Number(cargo_status)) || Number(cargo_status) === STATUS_IN_PROGRESS

/** Milliseconds since the epoch; no number where nobody tells the time. */
export const startOf = ({ request_time }: CargoRecord): number =>
  startOfBooking(TRIP_TYPE_CARGO, timeOf(request_time))

/** What he has begun, and bookings whose time has come. */
export const loadsInHand = () => dueJobs().filter(({ type }) => type === TRIP_TYPE_CARGO)

/** Until he has arrived a driver may leave the job for now, and at any time for another load. */
export const mayLeave = (job: CargoRecord): boolean =>
  [STATUS_ACCEPTED, STATUS_ARRIVING].includes(Number(job.cargo_status)) ||
  loadsInHand().some(each => !isSameJob(each, nameOf(job)))

/** Leads him back to his list. A booking waits there for its START again. */
export function leaveForList(job: CargoRecord): void {
  const status = Number(job.cargo_status)
  if (isForLater(job) && status === STATUS_ACCEPTED)
    listJob(asBooking({ ...nameOf(job), status }, startOf(job)))
  putDown()
  returnToWork()
}

async function askRecord(id: CargoRecord['id'] = ''): Promise<CargoRecord | undefined> {
  type Reply = { cargo: CargoRecord }
  const reply = await orNothing(answerOf<Reply>((...answers) => CargoTripApi.getTripDetails(id, ...answers)))
  return reply?.cargo
}

/** The server lists bookings only. This gives the loads under way that its list lacks. */
export async function askLoadsBeside(listed: readonly CargoRecord[]): Promise<CargoRecord[]> {
  const missing = loadsInHand().filter(load => !listed.some(job => isSameJob(load, nameOf(job))))
  const records = await Promise.all(missing.map(({ id }) => askRecord(id)))
  return records.filter(job => job !== undefined).filter(isRunning)
}
