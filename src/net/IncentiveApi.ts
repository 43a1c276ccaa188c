/*
 * Describes the request for the incentive programs that a driver has in one service. `send` turns
 * the two positional arguments into the named fields, and the answer may be undefined instead of a
 * list.
 */
import type { Id } from '#/app/store/SessionRecord'
import { ApiEndpoints } from './ApiEndpoints'
import { data, operation, silent } from './operation'

export type OngoingIncentive = { incentive_program: { _id: string; incentive_title: string } }

/** Bonuses that drivers of a service earn by meeting targets. */
export const IncentiveApi = {
  getActiveIncentive: operation({
    ...silent,
    method: 'get',
    endPoint: ApiEndpoints.GET_ACTIVE_INCENTIVE,
    baseUrl: ApiEndpoints.BASE_URL_PROMOTION,
    send: (driverId: Id | undefined, serviceType: number) => ({
      driver_id: driverId,
      service_type: serviceType,
    }),
    answer: data<OngoingIncentive[] | undefined>,
  }),
}
