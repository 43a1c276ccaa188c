import type { Driver, Plan } from './drivers.ts'
import { perDriver, worksFor } from './drivers.ts'
import { success } from './http.ts'
import type { Route } from './Route.ts'
import { SERVICE } from './services.ts'

/** A driver's plan for one service. */
export type Subscription = {
  commission_id: number
  /** In Unix seconds, or -1 if the plan never ends. */
  end_date: number
  auto_renew: boolean
  num_of_completed_rides: number
}

/** The id of the plan that the sample drivers have. */
export const FIRST_PLAN = 12

const MONTH = 30 * 24 * 60 * 60

const now = () => Math.floor(Date.now() / 1000)

function plansFor({ work }: Driver): [number, Subscription][] {
  if (work.plan === 'none') return []
  const end_date = now() + (work.plan === 'runs' ? MONTH : -MONTH)
  return Object.values(SERVICE).map(service => [
    service,
    { commission_id: FIRST_PLAN, end_date, auto_renew: false, num_of_completed_rides: 0 },
  ])
}

/** The driver's plans by service. A plan that he buys is added here. */
export const subscriptionsOf = perDriver(driver => new Map(plansFor(driver)))

/** The driver's plan for a service. If he may not work the service, the plan does not count. */
export const subscriptionFor = (driver: Driver, service: number): Subscription | undefined =>
  worksFor(driver, service) ? subscriptionsOf(driver).get(service) : undefined

/** Sets the driver's plans for all services to the same state. */
export function setPlans(driver: Driver, plan: Plan): void {
  driver.work.plan = plan
  const subscriptions = subscriptionsOf(driver)
  subscriptions.clear()
  for (const [service, subscription] of plansFor(driver)) subscriptions.set(service, subscription)
}

export const hasRunOut = ({ end_date }: Subscription): boolean => end_date !== -1 && end_date < now()

export const subscriptionRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/driver/subscription/assign',
    needs: ['service_type_id', 'driver_id'],
    answer: (_, { params }, driver) => success(subscriptionFor(driver, Number(params.service_type_id))),
  },
  {
    method: 'GET',
    path: 'v3.2/partner/subscription/:driver_id',
    answer(_world, _request, driver) {
      const plan = subscriptionFor(driver, SERVICE.food)
      return success(plan && { current_plan: { _id: String(plan.commission_id) } })
    },
  },
]
