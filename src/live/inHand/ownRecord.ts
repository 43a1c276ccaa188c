import type { Id } from '#/base/ids'
import {
  RIDE_ALREADY_COMPLETED,
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf, serviceFacts } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import type { JobRecord } from '#/core/records/job'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { isAnothers, isLostBy, isTakenAway } from './ownership'

type OnTold = (status: Numeric | undefined, record: JobRecord) => void
type Read = (id: Id, onTold: OnTold, onError: (message?: string, errorCode?: number) => void) => void

const reads: ByService<Read> = {
  [TRIP_TYPE_NORMAL]: (id, onTold, onError) =>
    tripApi.getTripDetails(id, ({ trip }) => onTold(trip.trip_status, trip), onError),
  [TRIP_TYPE_RENTAL]: (id, onTold, onError) =>
    rentalTripApi.getTripDetails(id, ({ trip }) => onTold(trip.status, trip), onError),
  [TRIP_TYPE_PARCEL_DELIVERY]: (id, onTold, onError) =>
    ParcelTripApi.getTripDetails(id, ({ parcel }) => onTold(parcel.parcel_status, parcel), onError),
  [TRIP_TYPE_CARGO]: (id, onTold, onError) =>
    CargoTripApi.getTripDetails(id, ({ cargo }) => onTold(cargo.cargo_status, cargo), onError),
  [TRIP_TYPE_FOOD_DELIVERY]: (id, onTold, onError) =>
    FoodDeliveryApi.getTripDetails(
      id,
      ({ order }) => onTold(order.delivery_status, { ...order, driver_id: order.partner_id }),
      onError,
    ),
}

type Standing = {
  isHis: boolean
  /** He has not ended it himself. */
  isLost: boolean
  status?: number
  record?: JobRecord
}

/** How the server has a job that no screen shows, by the job's own record; nothing when that cannot be known now. */
export const askStanding = ({ id, type }: CurrentTrip): Promise<Standing | undefined> =>
  new Promise(resolve => {
    const [facts, read] = [rowOf(serviceFacts, type), rowOf(reads, type)]
    if (id === undefined || !facts || !read) return resolve(undefined)
    read(
      id,
      (told, record) => {
        const status = Number(told)
        const isGiven = isAnothers(record.driver_id)
        const isHis = !isGiven && !facts.idle.includes(status)
        resolve({ isHis, isLost: isGiven || isTakenAway(status), status, record })
      },
      (_message, errorCode) =>
        resolve(
          isLostBy(errorCode) ? { isHis: false, isLost: errorCode !== RIDE_ALREADY_COMPLETED } : undefined,
        ),
    )
  })
