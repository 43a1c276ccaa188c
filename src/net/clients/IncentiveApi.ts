/*
 * Reads a driver's bonuses, both running and achieved, and the targets of one of them. The calls
 * only fetch and share one silent row.
 */
import type { Id } from '#/base/ids'
import type { AchievedIncentive, IncentiveTarget, OngoingIncentive } from '#/core/records/promotions'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, operation, silent } from '#/net/request/operation'

/**
 * `as const` keeps the method as the literal 'get' instead of any string.
 */
const read = { ...silent, method: 'get', baseUrl: ApiEndpoints.BASE_URL_PROMOTION } as const

/**
 * Both arguments can be numbers, so the compiler does not notice if a caller swaps them.
 */
const byService = (driverId: Id | undefined, serviceType: number) => ({
  driver_id: driverId,
  service_type: serviceType,
})

/** Bonuses that drivers of a service earn by meeting targets. */
export const IncentiveApi = {
  getActiveIncentive: operation({
    ...read,
    endPoint: ApiEndpoints.GET_ACTIVE_INCENTIVE,
    send: byService,
    answer: data<OngoingIncentive[] | undefined>,
  }),

  getAchievedIncentive: operation({
    ...read,
    endPoint: ApiEndpoints.GET_ACHIEVED_INCENTIVES,
    send: byService,
    answer: data<{ list?: AchievedIncentive[] } | undefined>,
  }),

  getActiveIncentiveDetails: operation({
    ...read,
    endPoint: ApiEndpoints.GET_ACTIVE_INCENTIVE_DETAILS,
    // Only the incentive's id is sent, without driver or service.
    send: (incentiveId: Id) => ({ incentive_id: incentiveId }),
    answer: data<{ achived_targets?: IncentiveTarget[] } | undefined>,
  }),
}
