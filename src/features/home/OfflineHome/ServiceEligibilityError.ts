import { Strings } from '#/strings/Strings'

/** One reason why the driver cannot work a service. */
export type ServiceEligibilityError = {
  id: number
  message: string
  description: string
  /** The reason ends when the driver comes into a region in which his company works. */
  endsInRegion?: true
}

const NO_SUBSCRIPTION = 1
const SUBSCRIPTION_EXPIRED = 2
export const LOW_BALANCE = 3
export const OUT_OF_AREA = 4
/** The check got no answer, so nothing is known against the driver. */
export const NOT_CHECKED = 5

/** The reasons, in the driver's language. */
export const eligibilityErrors = {
  noSubscription: (): ServiceEligibilityError => ({
    id: NO_SUBSCRIPTION,
    message: Strings.no_subscription_assigned,
    description: Strings.no_subscription_assigned_msg,
  }),
  noFoodSubscription: (): ServiceEligibilityError => ({
    id: NO_SUBSCRIPTION,
    message: Strings.no_subscription_assigned_food,
    description: '',
  }),
  subscriptionExpired: (): ServiceEligibilityError => ({
    id: SUBSCRIPTION_EXPIRED,
    message: Strings.subscription_expire_title,
    description: Strings.subscription_expire_message,
  }),
  lowBalance: (): ServiceEligibilityError => ({
    id: LOW_BALANCE,
    message: Strings.low_balance,
    description: Strings.recharge_immediately,
  }),
  limitCrossed: (): ServiceEligibilityError => ({
    id: LOW_BALANCE,
    message: Strings.cash_limit_crossed,
    description: Strings.cash_limit_crossed_msg,
  }),
  outOfRegion: (): ServiceEligibilityError => ({
    id: OUT_OF_AREA,
    message: Strings.out_of_geofence,
    description: Strings.out_of_geofence_msg,
    endsInRegion: true,
  }),
  noServiceArea: (): ServiceEligibilityError => ({
    id: OUT_OF_AREA,
    message: Strings.no_service_area_assigned,
    description: '',
  }),
  notChecked: (): ServiceEligibilityError => ({
    id: NOT_CHECKED,
    message: Strings.something_went_wrong,
    description: '',
  }),
}
