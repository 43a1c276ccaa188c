import { type Id, isSameId } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { assignedPlan } from '#/net/clients/DriverHomeApi'
import type { VehicleRecord } from '#/net/clients/DriverProfileApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byReading } from '#/net/request/findOut'
import { awaited, data, operation, params, path, toasted } from '#/net/request/operation'
import { hasPlanEnded } from '#/rules/driverServices'
import { driverId } from './signedIn'

/** With `value_type` 1 the value is a percentage of the ride, with any other an amount. */
export type CommissionValue = { vehicle_type_id?: Id; value_type?: Numeric; value?: Numeric }

/** For days and for rides, both 0 and -1 mean no limit. */
export type SubscriptionPlan = {
  id?: Id
  commission_title?: string
  plan_price?: Numeric
  duration_in_days?: Numeric
  number_of_rides?: Numeric
  commission_value?: CommissionValue[]
  auto_renew?: boolean
}

type Purchase = { driver_id: Id; subscription: Id }

const drivers = { baseUrl: ApiEndpoints.BASE_URL_DRIVER, ...toasted } as const
const vehicles = { baseUrl: ApiEndpoints.BASE_URL_VEHICLE, ...awaited, method: 'get' } as const

/** Reads the driver's plan and the vehicle on which it depends, and stops the plan from renewing itself. */
export const SubscriptionApi = {
  getVehicleAssigned: operation({
    ...vehicles,
    endPoint: ApiEndpoints.GET_VEHICLE_ASSIGNED_LIST,
    send: () => ({ _path: driverId() ?? '' }),
    answer: data<{ vehicle_id?: Id } | undefined>,
  }),

  getVehicleAssignedDeatils: operation({
    ...vehicles,
    endPoint: ApiEndpoints.GET_VEHICLE_DETAIL,
    send: path,
    answer: data<VehicleRecord | undefined>,
  }),

  getSubscriptionAssigned: operation(assignedPlan),

  /**
   * Returns nothing for a plan that no longer exists: the server then sends an empty record. A reply without any data
   * is a failure.
   */
  getSubscriptionDetails: operation({
    ...drivers,
    method: 'get',
    endPoint: ApiEndpoints.GET_SUBSCRIPTION_DETAIL,
    send: path,
    answer: (plan: SubscriptionPlan) => (Object.keys(plan).length > 0 ? plan : undefined),
  }),

  stopAutoRenewSubscription: operation({
    ...drivers,
    endPoint: ApiEndpoints.API_STOP_AUTO_RENEW_SUBSCRIPTION,
    send: params<{ company_id: Id; driver_id?: Id; commission_id?: Id }>,
    answer: data<unknown>,
  }),
}

/** Looks whether a purchase whose reply was lost has given the driver his plan. */
export const findPurchase = byReading(
  assignedPlan,
  ({ driver_id }: Purchase, service_type_id: number) => ({ service_type_id, driver_id }),
  (assigned, { subscription }) =>
    !!assigned && isSameId(assigned.commission_id, subscription) && !hasPlanEnded(assigned),
)

const onOffer = { ...drivers, ...awaited, toast: 'code' } as const

/** Lists the plans that the driver can buy, and buys one. */
export const SubscriptionPlanApi = {
  getSubscriptionList: operation({
    ...onOffer,
    method: 'get',
    endPoint: ApiEndpoints.GET_SUBSCRIPTION_LIST,
    send: (wanted: { service_type_id: number; vehicle_type_id: Id }) => ({ _path: 0, ...wanted }),
    answer: data<{ subscription_list: SubscriptionPlan[] } | undefined>,
  }),

  assignSubscription: operation({
    ...onOffer,
    // The screen shows that it waits, and lets the driver go on.
    spinner: [],
    endPoint: ApiEndpoints.GET_SUBSCRIPTION_ASSIGNED,
    /** The server knows itself for which service the plan is. */
    send: (plan: Purchase, _service: number) => plan,
    answer: data<unknown>,
    findOut: findPurchase,
  }),
}
