import type { Id } from '#/base/ids'
import type { TripRecord } from '#/core/records/taxi'
import type { Page, Paged } from '#/net/clients/jobRows'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, operation, params, toasted } from '#/net/request/operation'

export type ListedTrip = TripRecord & { id: Id; user?: { user_id?: Id } }

export type ListedTrips = Paged & { trips?: ListedTrip[] }

const list = {
  ...toasted,
  method: 'get',
  baseUrl: ApiEndpoints.BASE_URL_TRIP_NEW,
  answer: data<ListedTrips | undefined>,
} as const

export const scheduleJobsApi = {
  /**
   * The trips that any driver with one of these vehicle types can accept. The ids of the types are joined by commas.
   */
  NewJobsAPI: operation({
    ...list,
    endPoint: ApiEndpoints.GET_SCHEDULE_NEWJOBS,
    send: params<Page & { driver_id?: Id; vehicle_type_id?: Id; latitude?: number; longitude?: number }>,
  }),

  /** The trips that this driver has accepted. */
  getMyJobsAPI: operation({
    ...list,
    endPoint: ApiEndpoints.GET_SCHEDULE_MYJOBS,
    send: params<Page & { driver_id?: Id }>,
  }),
}
