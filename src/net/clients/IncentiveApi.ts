import type { Id } from '#/base/ids'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, operation, silent } from '#/net/request/operation'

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
