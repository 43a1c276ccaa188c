import { type Id, isSameId } from '#/base/ids'
import { A_MOMENT } from '#/base/within'
import {
  NO_DATA_FOUND,
  ORDER_STATUS_DRIVER_CANCELLED,
  ORDER_STATUS_REJECTED,
  RIDE_ALREADY_ACCEPTED,
  STATUS_DRIVER_CANCCELED,
  STATUS_REJECTED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
  VENDOR_STATUS_CANCELLED,
  VENDOR_STATUS_CANCELLED_TIMER,
} from '#/config/codes/Constants'
import {
  type ByService,
  REFUSED_STANDINGS,
  rowOf,
  type Standing,
  serviceFacts,
  standingIn,
} from '#/config/codes/services'
import type { JobRecord } from '#/core/records/job'
import type { JobName } from '#/core/store/jobNames'
import { isEndAskedFor } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { tryLater } from '#/platform/reachability'
import type { StringKey } from '#/strings/Strings'
import { isHeld } from './heldJobs'
import { isAskedFor, isNewlyHis } from './lastWord'
import { isListed } from './listedJobs'

// Reads from the server's answers how a job stands with this driver. What each status means is written in
// `serviceFacts`. All other rules are here.

/** What the server says of a job, by its record or by the code with which it refuses to send one. */
export type Told = {
  standing: Standing
  /** The text that says why the job is lost, if that is known. */
  words?: StringKey
  /** The server has refused to send the record and not said why. It may only be busy. */
  isGuess?: boolean
  /** The driver has ended the job, but the reply may have been lost. So he may not have seen yet what to collect. */
  isToCollect?: boolean
  record?: JobRecord
  /** The code with which the server has refused to send the record. */
  errorCode?: number
}

/**
 * Whether the job may still be offered to the driver, as far as an answer about a job that he does not have can tell. Some
 * platforms show a driver no job that is not his.
 */
export const mayBeOffered = ({ standing, errorCode }: Told): boolean =>
  standing === 'offered' || errorCode === NO_DATA_FOUND

/** The status of a job. `NaN` if the record has none. */
export function statusIn({ type }: JobName, record: JobRecord): number {
  const facts = rowOf(serviceFacts, type)
  return Number(facts && record[facts.statusField])
}

/** The number by which the driver knows the job. */
export function numberIn({ type }: JobName, record: JobRecord): Id | undefined {
  const facts = rowOf(serviceFacts, type)
  return facts && record[facts.numberField]
}

/** The driver that a record names. Some records have 0 if there is none. */
export const driverIn = ({ driver_id, partner_id = driver_id }: JobRecord): Id | undefined =>
  Number(partner_id) === 0 ? undefined : partner_id

const DROPPED_BY_VENDOR = [VENDOR_STATUS_CANCELLED, VENDOR_STATUS_CANCELLED_TIMER]

/** Whether the vendor has called the order off, or not answered in time. No `delivery_status` says so. */
export const isDroppedByVendor = ({ vendor_status }: Pick<JobRecord, 'vendor_status'>): boolean =>
  DROPPED_BY_VENDOR.includes(Number(vendor_status))

/** The statuses of jobs that a driver has refused or cancelled. */
const GIVEN_UP: readonly number[] = [
  STATUS_REJECTED,
  STATUS_DRIVER_CANCCELED,
  ORDER_STATUS_REJECTED,
  ORDER_STATUS_DRIVER_CANCELLED,
]

/** Whether the phone has the job as the driver's. An accept without an answer does not count. */
const isKnownAsHis = (job: JobName): boolean => isHeld(job) || isListed(job)

/**
 * How a job stands with this driver by its record. If he had the job (`hadIt`), it stays his if the record names no
 * driver, and he has lost it if it is offered again. Returns nothing if the record may be older than his accept.
 */
export function standingOf(job: JobName, record: JobRecord, hadIt = isKnownAsHis(job)): Told | undefined {
  const driver = driverIn(record)
  if (driver && !isSameId(driver, store.getState().session.user?.id))
    return { standing: 'lost', words: 'driver_changed', record }
  if (isDroppedByVendor(record)) return { standing: 'lost', words: 'order_cancelled_by_vendor', record }
  const status = statusIn(job, record)
  const standing = standingIn(job.type, status) ?? 'his'
  if (standing === 'offered' && hadIt) return isNewlyHis(job) ? undefined : { standing: 'lost', record }
  const isSomebodysElse = standing === 'his' && !driver && !hadIt && !isAskedFor(job)
  if (isSomebodysElse) return { standing: 'lost', record }
  const isToCollect = standing === 'done' && !GIVEN_UP.includes(status) && isEndAskedFor(job)
  return { standing, isToCollect, words: rowOf(serviceFacts, job.type)?.lossWords?.[status], record }
}

/**
 * The same by the code with which the server refuses to send the record. If the code does not tell how the job stands, the
 * driver keeps a job that he had. A job that was only offered to him counts as lost.
 */
export function standingAfter(
  job: JobName,
  errorCode: number | undefined,
  hadIt = isKnownAsHis(job),
): Told | undefined {
  if (errorCode === undefined) return undefined
  const standing = REFUSED_STANDINGS[errorCode]
  if (!standing) return hadIt ? undefined : { standing: 'lost', isGuess: true, errorCode }
  const words = errorCode === RIDE_ALREADY_ACCEPTED ? 'driver_changed' : undefined
  return { standing, words, errorCode, isToCollect: standing === 'done' && isEndAskedFor(job) }
}

type OnRecord = (record: JobRecord | undefined) => void
type Read = (id: Id, onRecord: OnRecord, onError: (message?: string, errorCode?: number) => void) => void

const reads: ByService<Read> = {
  [TRIP_TYPE_NORMAL]: (id, onRecord, onError) =>
    tripApi.getTripDetails(id, reply => onRecord(reply?.trip), onError),
  [TRIP_TYPE_RENTAL]: (id, onRecord, onError) =>
    rentalTripApi.getTripDetails(
      id,
      reply => onRecord(reply?.trip && { ...reply.trip, trip_status: reply.trip.status }),
      onError,
    ),
  [TRIP_TYPE_PARCEL_DELIVERY]: (id, onRecord, onError) =>
    ParcelTripApi.getTripDetails(id, reply => onRecord(reply?.parcel), onError),
  [TRIP_TYPE_CARGO]: (id, onRecord, onError) =>
    CargoTripApi.getTripDetails(id, reply => onRecord(reply?.cargo), onError),
  [TRIP_TYPE_FOOD_DELIVERY]: (id, onRecord, onError) =>
    FoodDeliveryApi.getTripDetails(id, reply => onRecord(reply?.order), onError),
}

/**
 * Reads a job's own record from the server. Resolves with how the job stands, or with nothing if that is not known now.
 */
export const askStanding = (job: JobName, hadIt?: boolean): Promise<Told | undefined> =>
  new Promise(resolve => {
    const { id, type } = job
    const read = rowOf(reads, type)
    if (id === undefined || !read) return resolve(undefined)
    read(
      id,
      // A reply without a record counts like a refusal without a reason.
      record => resolve(record ? standingOf(job, record, hadIt) : standingAfter(job, -1, hadIt)),
      (_message, errorCode) => resolve(standingAfter(job, errorCode, hadIt)),
    )
  })

/**
 * Like `askStanding`, but asks several times if necessary. The first question after the phone's sleep often gets no
 * answer, and a busy server may refuse without a reason.
 */
export async function askUntilTold(job: JobName, repeats = 0): Promise<Told | undefined> {
  const told = await askStanding(job)
  if ((told && !told.isGuess) || repeats > 5 || !store.getState().session.isOnline) return told
  await new Promise<void>(resolve => tryLater(resolve, A_MOMENT))
  return askUntilTold(job, repeats + 1)
}
