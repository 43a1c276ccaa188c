import type { CargoFare, CargoHistoryRecord, CargoRecord } from '#/app/core/records/cargo'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_CARGO } from '#/config/codes/Constants'
import { encode } from '#/net/directions/PolylineUtils'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import {
  awaited,
  codeOnly,
  data,
  messageAndCode,
  operation,
  params,
  silent,
  toasted,
} from '#/net/request/operation'
import { deliveryOperations } from './deliveryRows'
import {
  type Dropoff,
  type HistoryPage,
  type JobStep,
  jobDetails,
  jobStep,
  type Page,
  type Paged,
} from './jobRows'

const cargos = { baseUrl: ApiEndpoints.BASE_URL_CARGO_DELIVERY } as const

type CargoId = { cargo_id: Id }

/** Cargo to haul. */
export const CargoTripApi = {
  ...deliveryOperations<CargoId, CargoFare>(cargos, {
    acknowledge: ApiEndpoints.API_CARGO_DRIVER_ACK,
    tolls: ApiEndpoints.API_CARGO_TOLLS,
    fare: ApiEndpoints.API_CARGO_TRIP_FARE,
    rating: ApiEndpoints.API_CARGO_TRIP_RATING,
    road: ApiEndpoints.API_CARGO_ADD_TRIP_PATH,
  }),

  /** Open to every driver of the vehicle type. */
  getCargoUpcomingJobsAPI: operation({
    ...cargos,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_CARGO_UPCOMING,
    send: params<Page & { driver_id: Id; vehicle_type_id?: Id }>,
    answer: data<Paged & { cargos?: CargoRecord[] }>,
  }),

  /** Accepted by this driver. */
  getCargoMyJobsAPI: operation({
    ...cargos,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_CARGO_SCHEDULED,
    send: params<Page & { driver_id: Id }>,
    answer: data<Paged & { cargos?: CargoRecord[] }>,
  }),

  updateTripStatus: operation({
    ...cargos,
    ...jobStep,
    endPoint: ApiEndpoints.API_CARGO_TRIP,
    /** The photo taken at the pickup goes with the status "in progress". */
    send: params<
      JobStep & { cargo_status: number; image_url?: string; is_schedule?: 1; broadcast_accept?: 'Y' }
    >,
  }),

  getTripDetails: operation({
    ...cargos,
    ...jobDetails(TRIP_TYPE_CARGO),
    endPoint: ApiEndpoints.API_CARGO_TRIP,
    answer: data<{ cargo: CargoRecord }>,
    failure: messageAndCode,
  }),

  /** The codes 4001 and 2002 say that the job was cancelled meanwhile. */
  completeTrip: operation({
    ...cargos,
    ...awaited,
    endPoint: ApiEndpoints.API_CARGO_TRIP_END,
    send: params<
      CargoId &
        Dropoff & {
          driver_id: Id
          distance: string
          cargo_fare?: number | string
          currency?: string
          image_url?: string
        }
    >,
    answer: data<unknown>,
    failure: codeOnly,
  }),

  addTripPath: operation({
    ...cargos,
    ...silent,
    endPoint: ApiEndpoints.API_CARGO_ADD_TRIP_PATH,
    send: (cargoId: Id, points: readonly Coordinates[] | undefined) => ({
      cargo_id: cargoId,
      cargo_path: encode(points),
    }),
    answer: data<unknown>,
  }),

  getCargoTripHistory: operation({
    ...cargos,
    method: 'get',
    endPoint: ApiEndpoints.API_TRIP_CARGO_HISTORY,
    send: params<HistoryPage>,
    answer: data<Paged & { history?: CargoHistoryRecord[] }>,
    failure: messageAndCode,
  }),
}
