import { jump } from '../../core/car.ts'
import type { DeskAction } from '../../core/DeskAction.ts'
import type { Driver } from '../../core/drivers.ts'
import { problem, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { newOffers, offerOf } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { expectRequest, PAUSE } from '../../jobs/autopilot.ts'
import { abroad, town } from '../../town/town.ts'
import { completedTrips } from '../taxi/trips.ts'

/** Whether the driver has paid for his requests: a plan that runs, one that has run out, or none. */
type Plan = 'runs' | 'expired' | 'none'

/** What else may stop him. */
export type Conditions = { plan?: Plan; isLimitCrossed?: boolean }

const TAXI = 1
const FOOD = 7

const VEHICLE_MISSING = 5002

/** What a driver may work, and when he does. */
export const newWork = ({ plan = 'runs', isLimitCrossed = false }: Conditions = {}) => ({
  /** The codes of his services. */
  services: [TAXI, 2, FOOD, 8, 9],
  offers: newOffers(),
  plan,
  /** He owes the company more than it lends him. */
  isLimitCrossed,
  /** The services for which he is online; none while he is offline. */
  online: [] as number[],
  /** Seconds online by date, as his phone counted them. */
  hours: {} as Record<string, number>,
})

const MONTH = 30 * 24 * 60 * 60

function planOf({ work: { plan } }: Driver): { commission_id: number; end_date: number } | undefined {
  if (plan === 'none') return undefined
  const now = Math.floor(Date.now() / 1000)
  return { commission_id: 12, end_date: plan === 'runs' ? now + MONTH : now - MONTH }
}

const secondsOn = ({ work }: Driver, date: string) => work.hours[date] ?? 0

function takingsOf(world: World, driver: Driver) {
  const fares = completedTrips(world, driver).map(({ fare }) => fare?.trip_final_amount ?? 0)
  return { total_trip: fares.length, total_revenue: fares.reduce((sum, fare) => sum + fare, 0) }
}

const ask = { method: 'GET' } as const
const post = { method: 'POST' } as const

/** From the choice of services to the hours worked. */
export const workRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/driver/services/:driver_id',
    answer: (_world, _request, driver) =>
      success({
        service_type_list: driver.work.services.map(service => ({
          service_type_id: service,
          primary_vehicle_type_id: offerOf(driver, service)[0],
          active_vehicle_type_id: offerOf(driver, service).join(),
        })),
      }),
  },
  {
    ...ask,
    path: 'v3.2/driver/subscription/assign',
    needs: ['service_type_id', 'driver_id'],
    answer: (_world, _request, driver) => success(planOf(driver)),
  },
  {
    ...ask,
    path: 'v3.2/partner/subscription/:driver_id',
    answer(_world, _request, driver) {
      const plan = planOf(driver)
      return success(plan && { current_plan: { _id: String(plan.commission_id) } })
    },
  },
  {
    ...ask,
    path: 'v3.2/driver/check_eligibility',
    needs: ['service_type', 'driver_id'],
    answer: (_world, _request, { work: { plan, isLimitCrossed } }) =>
      success({
        limit_crossed: isLimitCrossed ? 'Y' : 'N',
        subscription: {
          is_assigned: plan === 'none' ? 'N' : 'Y',
          is_expired: plan === 'expired' ? 'Y' : 'N',
        },
      }),
  },
  {
    ...post,
    path: 'v3.2/driver/change_status',
    needs: ['status', 'driver_id'],
    answer(world, { params }, driver) {
      const { work, vehicle } = driver
      if (Number(params.status) === 0) {
        work.online = []
        return success({ status: 0 })
      }
      const chosen = String(params.service_type_id ?? '')
        .split(',')
        .map(Number)
      if (!chosen.every(service => work.services.includes(service)))
        return refusal('You do not work these services')
      if (!vehicle && chosen.some(service => service !== FOOD))
        return refusal('You have no vehicle', VEHICLE_MISSING)
      work.online = chosen
      expectRequest(world, driver, PAUSE.online)
      return success({ status: 1, service_type_id: chosen.join() })
    },
  },
  {
    ...post,
    path: 'v3.2/driver/update_hours',
    needs: ['driver_id', 'hours', 'date'],
    answer(_, { params }, driver) {
      const [date, seconds] = [String(params.date), Number(params.hours)]
      if (!/^\d{4}-\d\d-\d\d$/.test(date) || !(seconds > 0)) return problem(400, 'No such hours')
      driver.work.hours[date] = secondsOn(driver, date) + seconds
      return success({ hours: driver.work.hours[date] })
    },
  },
  {
    ...ask,
    path: 'v3.2/driver/dashboard',
    needs: ['driver_id', 'service_type_id'],
    answer: (world, _request, driver) =>
      success({
        today_section: {
          ...takingsOf(world, driver),
          hours_online: secondsOn(driver, new Date().toLocaleDateString('sv')) / 3600,
        },
        profile_section: { acceptance_ratio: 96, average_rating: 4.8, cancellation_ratio: 2 },
      }),
  },
]

/** An empty field leaves things as they are. */
const UNCHANGED = ''
const yesOrNo = [UNCHANGED, 'Y', 'N']

function change(world: World, driver: Driver, fields: Record<string, string>): void {
  const { plan, debts, vehicle, region, services } = fields
  if (plan) driver.work.plan = plan as Plan
  if (debts) driver.work.isLimitCrossed = debts === 'Y'
  if (vehicle) driver.vehicle = vehicle === 'Y' ? `SMP ${100 + driver.user.id}` : undefined
  if (services) driver.work.services = services.split(',').map(Number)
  if (!region) return
  driver.isAbroad = region === 'outside'
  jump(world, driver.isAbroad ? abroad : town)
}

export const workActions: DeskAction[] = [
  {
    name: 'driver',
    label: 'Change a driver',
    fields: () => ({
      driver: '1',
      plan: UNCHANGED,
      debts: UNCHANGED,
      vehicle: UNCHANGED,
      region: UNCHANGED,
      services: UNCHANGED,
    }),
    labels: { debts: 'over his credit limit' },
    choices: {
      plan: [UNCHANGED, 'runs', 'expired', 'none'],
      debts: yesOrNo,
      vehicle: yesOrNo,
      region: [UNCHANGED, 'inside', 'outside'],
    },
    run(world, { driver: id, ...fields }) {
      const driver = world.drivers.find(({ user }) => String(user.id) === id)
      if (!driver) throw new Error(`There is no driver ${id}`)
      change(world, driver, fields)
    },
  },
]
