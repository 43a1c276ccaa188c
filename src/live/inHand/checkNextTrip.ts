import type { Id } from '#/base/ids'
import { within } from '#/base/within'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf, serviceFacts } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { store } from '#/core/store/store'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { dropJob } from './heldJobs'
import { isAnothers, isLostBy } from './ownership'

/** Milliseconds. Somebody may be waiting for a driver meanwhile. */
const LONGEST_CHECK = 4000

type OnTold = (status: Numeric | undefined, driver: Id | null | undefined) => void
type Read = (id: Id, onTold: OnTold, onError: (message?: string, errorCode?: number) => void) => void

/** What stands in a list makes no job wait, and is none that waits. */
const reads: ByService<Read | undefined> = {
  [TRIP_TYPE_NORMAL]: (id, onTold, onError) =>
    tripApi.getTripDetails(id, ({ trip }) => onTold(trip.trip_status, trip.driver_id), onError),
  [TRIP_TYPE_RENTAL]: (id, onTold, onError) =>
    rentalTripApi.getTripDetails(id, ({ trip }) => onTold(trip.status, trip.driver_id), onError),
  [TRIP_TYPE_PARCEL_DELIVERY]: (id, onTold, onError) =>
    ParcelTripApi.getTripDetails(id, ({ parcel }) => onTold(parcel.parcel_status, parcel.driver_id), onError),
  [TRIP_TYPE_CARGO]: undefined,
  [TRIP_TYPE_FOOD_DELIVERY]: undefined,
}

/**
 * Reads the job that waits behind the running one. It may have been called off without a word, and would keep the driver
 * from any other. Settles once that is known, or cannot be known soon.
 */
export async function checkNextTrip(): Promise<void> {
  const { id, type } = store.getState().trip.nextTrip
  const [facts, read] = [rowOf(serviceFacts, type), rowOf(reads, type)]
  if (id === undefined || !facts || !read) return
  const answer = new Promise<void>(resolve => {
    function settle(isLost: boolean): void {
      if (isLost) dropJob({ id, type })
      resolve()
    }
    read(
      id,
      (status, driver) => settle(isAnothers(driver) || facts.idle.includes(Number(status))),
      (_message, errorCode) => settle(isLostBy(errorCode)),
    )
  })
  await within(LONGEST_CHECK, answer)
}
