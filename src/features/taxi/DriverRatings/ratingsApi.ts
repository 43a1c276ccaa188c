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
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, nothing, operation, params } from '#/net/request/operation'

type Query = { driver_id?: Id; service_type: number }

export type RatingSummary = { avg_rating?: Numeric; total_ratings?: Numeric }

/** The stars are in `rate` or in `rating`. */
export type DriverRating = { rate?: Numeric; rating?: Numeric; review?: string }

const ask = { method: 'get', send: params<Query>, failure: nothing, toast: 'code' } as const

const history = (baseUrl: string, endPoint: string) =>
  operation({
    ...ask,
    baseUrl,
    endPoint,
    answer: (reply?: { ratings?: DriverRating[] }) => reply?.ratings ?? [],
  })

const ofTrips = history(ApiEndpoints.BASE_URL_TRIP_NEW, ApiEndpoints.API_GET_DRIVER_RATING_HISTORY)

/** The ratings of parcels and cargo are on servers of their own. */
const histories: ByService<typeof ofTrips> = {
  [TRIP_TYPE_NORMAL]: ofTrips,
  [TRIP_TYPE_RENTAL]: ofTrips,
  [TRIP_TYPE_FOOD_DELIVERY]: ofTrips,
  [TRIP_TYPE_PARCEL_DELIVERY]: history(
    ApiEndpoints.BASE_URL_PARCEL_DELIVERY,
    ApiEndpoints.API_PARCEL_GET_DRIVER_RATING_HISTORY,
  ),
  [TRIP_TYPE_CARGO]: history(
    ApiEndpoints.BASE_URL_CARGO_DELIVERY,
    ApiEndpoints.API_CARGO_GET_DRIVER_RATING_HISTORY,
  ),
}

/** Services without an entry have their ratings where those of the taxis are. */
const getDriverRatingHistoryApi: typeof ofTrips = (...args) =>
  (rowOf(histories, args[0].service_type) ?? ofTrips)(...args)

export const ratingsApi = {
  getDriverRatingApi: operation({
    ...ask,
    endPoint: ApiEndpoints.API_GET_DRIVER_RATING,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    answer: data<RatingSummary | undefined>,
  }),
  getDriverRatingHistoryApi,
}
