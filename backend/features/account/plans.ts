/*
 * Sells commission plans to drivers. The plans are built once, at import, from each service and
 * each kind; buying one charges the wallet and stores a subscription under its service. A driver
 * thus holds one plan for a service at most, and a new one replaces the old. The founding plan can
 * be looked up, but is neither listed nor sold.
 */
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { FIRST_PLAN, subscriptionsOf } from '../../core/subscriptions.ts'
import { typesFor } from '../../core/vehicles.ts'
import { balanceOf, enterInWallet } from '../../core/wallets.ts'

const DAY = 24 * 60 * 60
const [PERCENT, FIXED] = [1, 2]

/**
 * The plans on sale. `value` is the commission for a service's first vehicle type; for each further type it is one
 * more.
 */
const kinds = [
  {
    commission_title: 'Starter',
    plan_price: 0,
    duration_in_days: 7,
    number_of_rides: 10,
    value_type: PERCENT,
    value: 12.5,
    auto_renew: false,
  },
  {
    commission_title: 'Monthly',
    plan_price: 30,
    duration_in_days: 30,
    number_of_rides: -1,
    value_type: PERCENT,
    value: 5,
    auto_renew: true,
  },
  {
    commission_title: 'Fifty rides',
    plan_price: 20,
    duration_in_days: -1,
    number_of_rides: 50,
    value_type: FIXED,
    value: 1,
    auto_renew: false,
  },
]

/**
 * A service numbered 3 has the plans 301, 302 and 303. Subscriptions keep these ids, so a new kind
 * belongs at the end of `kinds`. With three vehicle types, the starter plan takes 12.5, 13.5 and
 * 14.5.
 */
const plans = Object.values(SERVICE).flatMap(service =>
  kinds.map(({ value_type, value, ...kind }, index) => ({
    id: service * 100 + index + 1,
    service_type_id: service,
    ...kind,
    commission_value: typesFor(service).map(({ id }, place) => ({
      vehicle_type_id: id,
      value_type,
      value: value + place,
    })),
  })),
)

/** The plan that the sample drivers have. It is no longer sold. */
const firstPlan = {
  id: FIRST_PLAN,
  commission_title: 'Founding driver',
  plan_price: 25,
  duration_in_days: 30,
  number_of_rides: -1,
  commission_value: [1, 2, 3, 4].map(vehicle_type_id => ({ vehicle_type_id, value_type: PERCENT, value: 5 })),
}

/** Lists the plans on sale, and lets a driver buy one. */
export const planRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/driver/subscription/list/0',
    needs: ['service_type_id', 'vehicle_type_id'],
    // The vehicle type does not narrow the list, as each plan carries the commission for all types
    // of its service.
    answer: (_, { params }) =>
      success({
        subscription_list: plans.filter(plan => plan.service_type_id === Number(params.service_type_id)),
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/driver/subscription/detail/:plan',
    // An unknown id gives a success with an empty object, not a refusal.
    answer: (_, { params }) =>
      success([firstPlan, ...plans].find(({ id }) => id === Number(params.plan)) ?? {}),
  },
  {
    method: 'POST',
    path: 'v3.2/driver/subscription/assign',
    needs: ['driver_id', 'subscription'],
    answer(_, { params }, driver) {
      const plan = plans.find(({ id }) => id === Number(params.subscription))
      if (!plan) return refusal('This plan is not on sale')
      const { id, plan_price, duration_in_days, auto_renew, commission_title } = plan
      if (plan_price > 0) {
        // Refuses before anything has changed. A balance of exactly the price is enough, and a
        // free plan makes no entry in the wallet.
        if (balanceOf(driver) < plan_price) return refusal('Your wallet does not hold enough for this plan')
        enterInWallet(driver, { reason: 'subscription', description: commission_title, amount: -plan_price })
      }
      // Thirty days add 2,592,000 seconds. A plan without a duration, such as the fifty rides,
      // gets -1 instead of a date.
      const end_date = duration_in_days > 0 ? Math.floor(Date.now() / 1000) + duration_in_days * DAY : -1
      // Replaces the service's former plan, so the count of rides starts again at 0.
      subscriptionsOf(driver).set(plan.service_type_id, {
        commission_id: id,
        end_date,
        auto_renew,
        num_of_completed_rides: 0,
      })
      driver.work.plan = 'runs'
      return success()
    },
  },
  {
    method: 'POST',
    path: 'v3.2/driver/subscription/stopautorenew',
    needs: ['company_id', 'driver_id', 'commission_id'],
    answer(_, { params }, driver) {
      // Searched by value, because the map's keys are services and the request names only the
      // plan.
      const own = [...subscriptionsOf(driver).values()].find(
        ({ commission_id }) => commission_id === Number(params.commission_id),
      )
      if (!own) return refusal('You do not have this plan')
      // Changes the stored subscription itself. The plan and its end date stay.
      own.auto_renew = false
      return success()
    },
  },
]
