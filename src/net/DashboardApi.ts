/*
 * Describes the request that asks the server which job a driver has running. The answer may be
 * undefined, so check for that before reading its `id`.
 */
import type { Id } from '#/app/store/SessionRecord'
import { ApiEndpoints } from './ApiEndpoints'
import { data, nothing, operation, params } from './operation'

/** Without an id no job is running. */
export type ActiveRide = { id?: Id; type?: number | string }

export const DashboardApi = {
  getActiveRideAPI: operation({
    method: 'get',
    endPoint: ApiEndpoints.GET_ACTIVE_RIDES,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: params<{ driver_id: Id }>,
    answer: data<ActiveRide | undefined>,
    failure: nothing,
    toast: 'message',
  }),
}
