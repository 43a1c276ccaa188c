import { type Id, isSameId } from '#/base/ids'
import { A_MOMENT } from '#/base/within'
import {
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

// Whose a job is, for all who read one. `serviceFacts` says it of each status; what else counts is settled here.

/** What the server says of a job, by its record or by the code of a refusal. */
export type Told = {
  standing: Standing
  /** Why it is lost, where that is known. */
  words?: StringKey
  /** The server has refused to tell, and not said why: it may only be busy. */
  isGuess?: boolean
  /** It is done at this phone's word, whose reply may have been lost: there is money to collect. */
  isToCollect?: boolean
  record?: JobRecord
}

/** Each record has the status of its own service. */
export const statusIn = ({ trip_status, parcel_status, cargo_status, delivery_status }: JobRecord): number =>
  Number(trip_status ?? parcel_status ?? cargo_status ?? delivery_status)

/** And each its own number, by which the driver knows the job. */
export const numberIn = (job: JobRecord): Id | undefined =>
  job.trip_number ?? job.parcel_number ?? job.cargo_number ?? job.order_number

/** Whom a record names as the driver. Some write 0 for nobody. */
export const driverIn = ({ driver_id, partner_id = driver_id }: JobRecord): Id | undefined =>
  Number(partner_id) === 0 ? undefined : partner_id

const DROPPED_BY_VENDOR = [VENDOR_STATUS_CANCELLED, VENDOR_STATUS_CANCELLED_TIMER]

/** The driver has refused or cancelled it. */
const GIVEN_UP: readonly number[] = [
  STATUS_REJECTED,
  STATUS_DRIVER_CANCCELED,
  ORDER_STATUS_REJECTED,
  ORDER_STATUS_DRIVER_CANCELLED,
]

/** Whether the phone has the job as the driver's, and not only as one that he asked for. */
const isKnownAsHis = (job: JobName): boolean => isHeld(job) || isListed(job)

/**
 * How a job stands with this driver by its record. Who has the job keeps it where the record names nobody, and has lost
 * it where it is offered again. Nothing for a record that is older than his accept.
 */
export function standingOf(job: JobName, record: JobRecord, hadIt = isKnownAsHis(job)): Told | undefined {
  const driver = driverIn(record)
  if (driver && !isSameId(driver, store.getState().session.user?.id))
    return { standing: 'lost', words: 'driver_changed', record }
  if (DROPPED_BY_VENDOR.includes(Number(record.vendor_status)))
    return { standing: 'lost', words: 'order_cancelled_by_vendor', record }
  const status = statusIn(record)
  const standing = standingIn(job.type, status) ?? 'his'
  if (standing === 'offered' && hadIt) return isNewlyHis(job) ? undefined : { standing: 'lost', record }
  const isSomebodysElse = standing === 'his' && !driver && !hadIt && !isAskedFor(job)
  if (isSomebodysElse) return { standing: 'lost', record }
  const isToCollect = standing === 'done' && !GIVEN_UP.includes(status) && isEndAskedFor(job)
  return { standing, isToCollect, words: rowOf(serviceFacts, job.type)?.lossWords?.[status], record }
}

/**
 * The same by the code with which the server refuses to tell of the job. Any other code says nothing against a job that
 * the driver has; what he has only been offered is nothing to him then.
 */
export function standingAfter(
  job: JobName,
  errorCode: number | undefined,
  hadIt = isKnownAsHis(job),
): Told | undefined {
  if (errorCode === undefined) return undefined
  const standing = REFUSED_STANDINGS[errorCode]
  if (!standing) return hadIt ? undefined : { standing: 'lost', isGuess: true }
  const words = errorCode === RIDE_ALREADY_ACCEPTED ? 'driver_changed' : undefined
  return { standing, words, isToCollect: standing === 'done' && isEndAskedFor(job) }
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

/** Asks the server how a job stands with the driver, by the job's own record; nothing when that cannot be known now. */
export const askStanding = (job: JobName, hadIt?: boolean): Promise<Told | undefined> =>
  new Promise(resolve => {
    const { id, type } = job
    const read = rowOf(reads, type)
    if (id === undefined || !read) return resolve(undefined)
    read(
      id,
      // A reply without a record tells as little as a refusal without a reason.
      record => resolve(record ? standingOf(job, record, hadIt) : standingAfter(job, -1, hadIt)),
      (_message, errorCode) => resolve(standingAfter(job, errorCode, hadIt)),
    )
  })

/** The first question after a sleep often gets no answer, and a busy server no good one. */
export async function askUntilTold(job: JobName, repeats = 0): Promise<Told | undefined> {
  const told = await askStanding(job)
  if ((told && !told.isGuess) || repeats > 5 || !store.getState().session.isOnline) return told
  await new Promise<void>(resolve => tryLater(resolve, A_MOMENT))
  return askUntilTold(job, repeats + 1)
}
