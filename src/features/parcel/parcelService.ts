/*
 * Describes parcels to the shared job code: which route and events belong to them, which error
 * codes end a job, and which calls load, advance and complete one. The general delivery behaviour
 * is spread in first, so the members listed after it take precedence.
 */
import {
  RIDE_ALREADY_CANCELED,
  RIDE_ALREADY_COMPLETED,
  STATUS_ARRIVED,
  TRIP_TYPE_PARCEL_DELIVERY,
} from '#/config/codes/Constants'
import type { ParcelRecord } from '#/core/records/parcel'
import { deliveryService, ENDED_ELSEWHERE } from '#/jobs/Delivery/deliveryJob'
import type { JobService } from '#/jobs/OnTrip/JobService'
import type { AskVehicleType } from '#/jobs/vehicleTypeNames'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'

const OVER = [RIDE_ALREADY_CANCELED, RIDE_ALREADY_COMPLETED]

/**
 * A replacement wins over a return: it gives 2, a return alone gives 1, and a plain delivery gives
 * undefined. The flags come from noteWayBack in ParcelOnTrip.
 */
function completionOf({ parcel_returned, parcel_replaced }: ParcelRecord) {
  if (parcel_replaced) return 2
  return parcel_returned ? 1 : undefined
}

export const askVehicleType: AskVehicleType = (id, onName, onError) =>
  ParcelTripApi.getVehicleTypeDetail(id, reply => onName(reply?.vehicle_type_title ?? ''), onError)

export const parcelService: JobService<ParcelRecord> = {
  ...deliveryService({ type: TRIP_TYPE_PARCEL_DELIVERY, showOtherReason: true }),
  route: 'ParcelOnTrip',
  cancelEvents: { DLonUserCancel: 'user_cancelled_delivery', DLonAdminCancel: 'admin_cancelled_delivery' },
  endingCodes: {
    // Only the step to STATUS_ARRIVED also takes RIDE_ALREADY_COMPLETED as an ending.
    step: status => (status === STATUS_ARRIVED ? OVER : [RIDE_ALREADY_CANCELED]),
    end: ENDED_ELSEWHERE,
  },
  followsLink: true,

  load: (id, onJob, onError) => ParcelTripApi.getTripDetails(id, ({ parcel }) => onJob(parcel), onError),

  step: ({ status, fields }, ...answers) =>
    ParcelTripApi.updateTripStatus({ ...fields, parcel_status: status }, ...answers),

  // The fare and the completion type come after the spread, so nothing in fields can replace them.
  end: ({ id, job, fields, meterFare }, ...answers) =>
    ParcelTripApi.completeTrip(
      { parcel_id: id, ...fields, parcel_fare: meterFare, completion_type: completionOf(job) },
      ...answers,
    ),
}
