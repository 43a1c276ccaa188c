/*
 * Gives screens one way to read and add tolls, whatever the service. `tollCallsOf` picks a row of
 * `tolls` by service type, and that row puts the common id and toll under the names its own API
 * wants. Lists that come back go to the caller's `keep` as `TollRow`s, and `amountOf` reads the
 * amount from them. No list is stored here.
 */
import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { CargoTripApi } from './CargoTripApi'
import type { Toll } from './jobRows'
import { ParcelTripApi } from './ParcelTripApi'
import { rentalTripApi } from './rentalTripApi'
import { tripApi } from './tripApi'

/**
 * The amount stands under one of two names, depending on the service. Read it through `amountOf`,
 * not directly.
 */
export type TollRow = {
  /** Unix time. */
  created_date?: number | string
  trip_tolls_amount?: Numeric
  tolls_amount?: Numeric
}

type Keep = (tolls: TollRow[]) => void

type OnError = (message: string, errorCode?: number) => void

/**
 * How a service reads and adds tolls. The caller tells the driver of a failure. With `isAwaited` a spinner shows, because
 * the driver waits for the list.
 */
type TollCalls = {
  read(id: Id, keep: Keep, onError: OnError, isAwaited?: boolean): void
  add(id: Id, toll: Toll, onAdded: (reply: unknown) => void, onError: OnError): void
}

/**
 * An answer that is missing, or has no `tolls`, becomes an empty list, so `keep` can rely on an
 * array. The cast checks nothing at run time.
 */
const keepTolls = (keep: Keep) => (reply: { tolls?: unknown[] } | undefined) =>
  keep((reply?.tolls ?? []) as TollRow[])

const taxiTolls: TollCalls = {
  // `rest` carries `onError` and the optional `isAwaited` on in the same order, so the two
  // signatures must stay in step.
  read: (id, keep, ...rest) => tripApi.getTolls({ trip_request_id: id }, keepTolls(keep), ...rest),
  // The taxi's end point has its own names for the amount and the place, so the fields are written
  // out one by one. A new field of `Toll` reaches it only if it is added here.
  add: (id, { driver_id, amount, latitude, longitude }, ...answers) =>
    tripApi.addToll(
      {
        trip_request_id: id,
        driver_id,
        trip_tolls_amount: amount,
        tolls_latitude: latitude,
        tolls_longitude: longitude,
      },
      ...answers,
    ),
}

const tolls: ByService<TollCalls> = {
  [TRIP_TYPE_NORMAL]: taxiTolls,
  [TRIP_TYPE_RENTAL]: {
    // Renames the rental's fields: `{ date_time: 1000, amount: 5 }` becomes `{ created_date: 1000,
    // tolls_amount: 5 }`.
    read: (id, keep, ...rest) =>
      rentalTripApi.getTolls(
        { trip_id: id },
        reply =>
          keep(
            (reply?.added_tolls ?? []).map(({ date_time, amount }) => ({
              created_date: date_time,
              tolls_amount: amount,
            })),
          ),
        ...rest,
      ),
    add: (id, toll, ...answers) => rentalTripApi.addToll({ trip_id: id, ...toll }, ...answers),
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    read: (id, keep, ...rest) => ParcelTripApi.getTolls({ parcel_id: id }, keepTolls(keep), ...rest),
    add: (id, toll, ...answers) => ParcelTripApi.addToll({ parcel_id: id, ...toll }, ...answers),
  },
  [TRIP_TYPE_CARGO]: {
    read: (id, keep, ...rest) => CargoTripApi.getTolls({ cargo_id: id }, keepTolls(keep), ...rest),
    add: (id, toll, ...answers) => CargoTripApi.addToll({ cargo_id: id, ...toll }, ...answers),
  },
  // The screens of a food order have no tolls.
  [TRIP_TYPE_FOOD_DELIVERY]: taxiTolls,
}

/** The calls for a service's tolls. Without a service they are those of the taxi. */
export const tollCallsOf = (type: number | undefined): TollCalls => rowOf(tolls, type) ?? taxiTolls

/**
 * `??` passes over only null and undefined, so a real 0 stands: 0 and 5 give 0, while a missing
 * first amount and 5 give 5.
 */
export const amountOf = ({ trip_tolls_amount, tolls_amount }: TollRow): Numeric =>
  trip_tolls_amount ?? tolls_amount ?? 0
