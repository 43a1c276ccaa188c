/*
 * Offers the operations for parcel jobs. Most come ready-made from `deliveryOperations`, which
 * gets the parcel addresses and trip type. Two answers to a scheduled job and a read of the
 * vehicle type are added here. Of those two, only the acceptance has a look for a late reply,
 * which goes by the booking.
 */
import { TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import type { ParcelFare, ParcelHistoryRecord, ParcelRecord } from '#/core/records/parcel'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, operation, path, toasted } from '#/net/request/operation'
import { byBooking } from './jobLooks'
import { deliveryOperations } from './jobOperations'
import { scheduleStep } from './jobRows'

/**
 * For the operations written out below as well as for the generated ones.
 */
const parcels = { baseUrl: ApiEndpoints.BASE_URL_PARCEL_DELIVERY } as const

/**
 * The three lists are taken out so that the rest can be spread into `ParcelTripApi` without them.
 * They then appear there only under their parcel names, such as `getParcelMyJobsAPI` for
 * `getOwnJobs`.
 */
const { getOpenJobs, getOwnJobs, getPastJobs, ...operations } = deliveryOperations<
  'parcel',
  ParcelRecord,
  ParcelFare,
  ParcelHistoryRecord
>({
  ...parcels,
  word: 'parcel',
  type: TRIP_TYPE_PARCEL_DELIVERY,
  endPoints: {
    job: ApiEndpoints.API_PARCEL_TRIP,
    acknowledge: ApiEndpoints.API_PARCEL_DRIVER_ACK,
    tolls: ApiEndpoints.API_PARCEL_TOLLS,
    fare: ApiEndpoints.API_PARCEL_TRIP_FARE,
    rating: ApiEndpoints.API_PARCEL_TRIP_RATING,
    road: ApiEndpoints.API_PARCEL_ADD_TRIP_PATH,
    end: ApiEndpoints.API_PARCEL_TRIP_END,
    open: ApiEndpoints.API_PARCEL_UPCOMING,
    own: ApiEndpoints.API_PARCEL_SCHEDULED,
    past: ApiEndpoints.API_TRIP_PARCEL_HISTORY,
  },
})

/** Parcels to deliver. */
export const ParcelTripApi = {
  ...operations,
  getParcelUpcomingJobsAPI: getOpenJobs,
  getParcelMyJobsAPI: getOwnJobs,
  getParcelTripHistory: getPastJobs,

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
    lookWhenLate: byBooking(TRIP_TYPE_PARCEL_DELIVERY),
  }),

  rejectScheduleApi: operation({
    ...parcels,
    ...scheduleStep,
    endPoint: ApiEndpoints.API_PARCEL_SCHEDULE_REJECT,
  }),
}
