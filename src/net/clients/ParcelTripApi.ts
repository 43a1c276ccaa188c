import type { ParcelFare, ParcelHistoryRecord, ParcelRecord } from '#/app/core/records/parcel'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { encode } from '#/net/directions/PolylineUtils'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import {
  awaited,
  codeOnly,
  data,
  messageAndCode,
  operation,
  params,
  path,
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
  scheduleStep,
} from './jobRows'

const parcels = { baseUrl: ApiEndpoints.BASE_URL_PARCEL_DELIVERY } as const

type ParcelId = { parcel_id: Id }

/** Addresses of the photo and of the signature, joined by a comma. */
type Proof = { image_url?: string; notes?: string }

/** Parcels to deliver. */
export const ParcelTripApi = {
  ...deliveryOperations<ParcelId, ParcelFare>(parcels, {
    acknowledge: ApiEndpoints.API_PARCEL_DRIVER_ACK,
    tolls: ApiEndpoints.API_PARCEL_TOLLS,
    fare: ApiEndpoints.API_PARCEL_TRIP_FARE,
    rating: ApiEndpoints.API_PARCEL_TRIP_RATING,
    road: ApiEndpoints.API_PARCEL_ADD_TRIP_PATH,
  }),

  /** Open to every driver of the vehicle type. */
  getParcelUpcomingJobsAPI: operation({
    ...parcels,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_PARCEL_UPCOMING,
    send: params<Page & { driver_id: Id; vehicle_type_id?: Id }>,
    answer: data<Paged & { parcels?: ParcelRecord[] }>,
  }),

  /** Accepted by this driver. */
  getParcelMyJobsAPI: operation({
    ...parcels,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULED,
    send: params<Page & { driver_id: Id }>,
    answer: data<Paged & { parcels?: ParcelRecord[] }>,
  }),

  updateTripStatus: operation({
    ...parcels,
    ...jobStep,
    endPoint: ApiEndpoints.API_PARCEL_TRIP,
    send: params<JobStep & Proof & { parcel_status: number; is_schedule?: Numeric; broadcast_accept?: 'Y' }>,
  }),

  getTripDetails: operation({
    ...parcels,
    ...jobDetails(TRIP_TYPE_PARCEL_DELIVERY),
    endPoint: ApiEndpoints.API_PARCEL_TRIP,
    answer: data<{ parcel: ParcelRecord }>,
    failure: messageAndCode,
  }),

  /** The codes 4001 and 2002 say that the job was cancelled meanwhile. */
  completeTrip: operation({
    ...parcels,
    ...awaited,
    endPoint: ApiEndpoints.API_PARCEL_TRIP_END,
    send: params<
      ParcelId &
        Dropoff &
        Proof & {
          driver_id: Id
          distance: string
          parcel_fare?: number | string
          currency?: string
          /** 1 returned, 2 replaced. */
          completion_type?: 1 | 2
        }
    >,
    answer: data<unknown>,
    failure: codeOnly,
  }),

  addTripPath: operation({
    ...parcels,
    ...silent,
    endPoint: ApiEndpoints.API_PARCEL_ADD_TRIP_PATH,
    send: (parcelId: Id, points: readonly Coordinates[] | undefined) => ({
      parcel_id: parcelId,
      parcel_path: encode(points),
    }),
    answer: data<unknown>,
  }),

  getParcelTripHistory: operation({
    ...parcels,
    method: 'get',
    endPoint: ApiEndpoints.API_TRIP_PARCEL_HISTORY,
    send: params<HistoryPage>,
    answer: data<Paged & { history?: ParcelHistoryRecord[] }>,
    failure: messageAndCode,
  }),

  getVehicleTypeDetail: operation({
    ...parcels,
    ...toasted,
    method: 'get',
    endPoint: ApiEndpoints.API_PARCEL_VEHICLE_TYPE_DETAIL,
    send: path,
    answer: data<{ vehicle_type_title?: string }>,
    toast: 'code',
  }),

  acceptScheduleApi: operation({
    ...parcels,
    ...scheduleStep,
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULE_ACCEPT,
  }),

  rejectScheduleApi: operation({
    ...parcels,
    ...scheduleStep,
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULE_REJECT,
  }),
}
