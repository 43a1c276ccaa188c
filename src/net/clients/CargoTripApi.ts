/*
 * Makes the cargo operations by giving the shared delivery operations the types, base address and
 * end points of cargo. Three job lists get names of their own, and the other operations are passed
 * on as they are.
 */
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import type { CargoFare, CargoHistoryRecord, CargoRecord } from '#/core/records/cargo'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { deliveryOperations } from './jobOperations'

/**
 * The lists are taken out here, so that spreading `operations` below does not offer them a second
 * time under their general names.
 */
const { getOpenJobs, getOwnJobs, getPastJobs, ...operations } = deliveryOperations<
  'cargo',
  CargoRecord,
  CargoFare,
  CargoHistoryRecord
>({
  word: 'cargo',
  type: TRIP_TYPE_CARGO,
  baseUrl: ApiEndpoints.BASE_URL_CARGO_DELIVERY,
  endPoints: {
    job: ApiEndpoints.API_CARGO_TRIP,
    acknowledge: ApiEndpoints.API_CARGO_DRIVER_ACK,
    tolls: ApiEndpoints.API_CARGO_TOLLS,
    fare: ApiEndpoints.API_CARGO_TRIP_FARE,
    rating: ApiEndpoints.API_CARGO_TRIP_RATING,
    road: ApiEndpoints.API_CARGO_ADD_TRIP_PATH,
    end: ApiEndpoints.API_CARGO_TRIP_END,
    open: ApiEndpoints.API_CARGO_UPCOMING,
    own: ApiEndpoints.API_CARGO_SCHEDULED,
    past: ApiEndpoints.API_TRIP_CARGO_HISTORY,
  },
})

/** Cargo to haul. */
export const CargoTripApi = {
  ...operations,
  getCargoUpcomingJobsAPI: getOpenJobs,
  getCargoMyJobsAPI: getOwnJobs,
  getCargoTripHistory: getPastJobs,
}
