import dayjs from 'dayjs'
import { type Id, isSameId } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { AssignedPlan } from '#/net/clients/DriverHomeApi'
import { serverTime } from '#/platform/phoneClock'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import type { CommissionValue, SubscriptionPlan } from './subscriptionApis'

const PERCENTAGE = 1

const isLimit = (count: Numeric = 0) => ![0, -1].includes(Number(count))

export const hasLimitedDays = (plan: SubscriptionPlan): boolean => isLimit(plan.duration_in_days)

export const hasLimitedRides = (plan: SubscriptionPlan): boolean => isLimit(plan.number_of_rides)

export const durationText = (plan: SubscriptionPlan): string =>
  hasLimitedDays(plan) ? `${plan.duration_in_days} ${Strings.days}` : Strings.UnlimitedDay

export const ridesText = (plan: SubscriptionPlan): string =>
  hasLimitedRides(plan) ? `${plan.number_of_rides} ${Strings.rides}` : Strings.UnlimitedRides

export const remainingRidesText = (plan: SubscriptionPlan, assigned: AssignedPlan): string =>
  `${Math.max(Number(plan.number_of_rides ?? 0) - Number(assigned.num_of_completed_rides ?? 0), 0)} ${Strings.rides}`

export const commissionFor = (plan: SubscriptionPlan, vehicleTypeId: Id): CommissionValue | undefined =>
  plan.commission_value?.find(({ vehicle_type_id }) => isSameId(vehicle_type_id, vehicleTypeId))

/** `margin` is put before and after a fixed amount. */
export function commissionSentence(plan: SubscriptionPlan, commission: CommissionValue, margin = ''): string {
  const rides = Number(plan.number_of_rides ?? 0)
  const { value_type, value = 0 } = commission
  return [
    rides > 0 ? Strings.formatString(Strings.after_ride, rides) : '',
    Strings.You_Will_Be_Chnaged,
    Number(value_type) === PERCENTAGE ? `${Number(value)}%` : margin + formatAmount(value) + margin,
    Strings.Per_Ride_From_Your_Wallet_For_Every_Ride,
  ].join('')
}

/** A plan is shown as valid to the end of the day on which it ends. Without an `end_date` it ended long ago. */
export function isExpired(plan: SubscriptionPlan, { end_date }: AssignedPlan): boolean {
  const end = Number(end_date ?? 0) * 1000
  const now = serverTime()
  return hasLimitedDays(plan) && now > end && !dayjs(now).isSame(end, 'day')
}
