import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from './Constants'

/** What a driver can go online for. A service is named by the type that its jobs bear. */
const SERVICES = [
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_RENTAL,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_CARGO,
] as const

export type Service = (typeof SERVICES)[number]

/** A table with a row for each service: the compiler asks for the row of a new one. */
export type ByService<Row> = { readonly [Each in Service]: Row }

/** The service of a job, whose type the server may send as a text. Some kinds of trips belong to none. */
export const serviceOf = (type: Id | null | undefined): Service | undefined =>
  SERVICES.find(service => service === Number(type))
