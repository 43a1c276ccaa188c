/*
 * Answers the calls about a driver's services, status, hours and daily figures, and lets the desk
 * change his circumstances. What the calls read and write is mostly kept in driver.work: going
 * online fills its list of services, which the queues also check, and reported time adds up by
 * date until the dashboard shows it. The desk action writes to the same driver, so its changes
 * show in the next answers.
 */
import { jump } from '../../core/car.ts'
import type { DeskAction } from '../../core/DeskAction.ts'
import type { Driver, Plan } from '../../core/drivers.ts'
import { driverWithId, worksFor } from '../../core/drivers.ts'
import { problem, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import { hasRunOut, setPlans, subscriptionFor } from '../../core/subscriptions.ts'
import { offerOf } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { sumOfMoney } from '../../core/wallets.ts'
import { expectRequest, PAUSE } from '../../jobs/autopilot.ts'
import { ratingOf } from '../../jobs/driverRatings.ts'
import { ledgerOf } from '../../jobs/ledger.ts'
import { abroad, town } from '../../town/town.ts'

const VEHICLE_MISSING = 5002

/**
 * Dates are keys of the form yyyy-mm-dd. A day without a report counts as 0 seconds.
 */
const secondsOn = ({ work }: Driver, date: string) => work.hours[date] ?? 0

function takenToday(world: World, driver: Driver, services: unknown) {
  // setHours returns the new time in milliseconds, so this is the last midnight in the server's
  // time zone. The services come as text: "1,3" becomes [1, 3].
  const since = new Date().setHours(0, 0, 0, 0)
  const ledger = ledgerOf(world, driver, { services: String(services).split(',').map(Number), since })
  return { total_trip: ledger.length, total_revenue: sumOfMoney(ledger.map(({ amount }) => amount)) }
}

const reputationOf = (world: World, driver: Driver, service: unknown) => ({
  acceptance_ratio: 96,
  average_rating: ratingOf(world, driver, service).avg_rating,
  cancellation_ratio: 2,
})
/** A newcomer has had no requests and no ratings yet. */
const noReputation = { acceptance_ratio: undefined, average_rating: undefined, cancellation_ratio: undefined }

const ask = { method: 'GET' } as const
const post = { method: 'POST' } as const

/** The calls of a driver's working day, from the choice of services to the hours that he has worked. */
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
    path: 'v3.2/driver/check_eligibility',
    needs: ['service_type', 'driver_id'],
    answer(_, { params }, driver) {
      // Without a plan is_assigned and is_expired are both "N". Only a plan that exists and has
      // run out is reported as expired.
      const plan = subscriptionFor(driver, Number(params.service_type))
      return success({
        limit_crossed: driver.work.isLimitCrossed ? 'Y' : 'N',
        subscription: { is_assigned: plan ? 'Y' : 'N', is_expired: plan && hasRunOut(plan) ? 'Y' : 'N' },
      })
    },
  },
  {
    ...post,
    path: 'v3.2/driver/change_status',
    needs: ['status', 'driver_id'],
    answer(world, { params }, driver) {
      const { work, vehicle } = driver
      // Going offline is settled before the checks below, so it also works for a driver who could
      // not go online.
      if (Number(params.status) === 0) {
        work.online = []
        return success({ status: 0 })
      }
      // A newcomer has a token before the company has checked him.
      if (!driver.isRegistered) return refusal('Your registration has not been checked yet')
      // Without service_type_id the text is empty and Number('') is 0, so the result is [0] and
      // not an empty list. The checks below therefore still have one service to judge.
      const chosen = String(params.service_type_id ?? '')
        .split(',')
        .map(Number)
      if (!chosen.every(service => worksFor(driver, service)))
        return refusal('You do not work these services')
      // Food is the one service that can be done without a vehicle; a single other service in the
      // choice is enough for this refusal.
      if (!vehicle && chosen.some(service => service !== SERVICE.food))
        return refusal('You have no vehicle', VEHICLE_MISSING)
      // The choice replaces the earlier one as a whole, and nothing is stored until all checks
      // have passed.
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
      // Number gives NaN for text that is no number, and NaN > 0 is false, so the negated test
      // turns it away together with 0 and negative values.
      if (!/^\d{4}-\d\d-\d\d$/.test(date) || !(seconds > 0)) return problem(400, 'No such hours')
      // Despite its name, the hours parameter is counted in seconds and added to the day. Two
      // reports of 1800 make 3600, which the dashboard shows as 1 hour.
      driver.work.hours[date] = secondsOn(driver, date) + seconds
      return success({ hours: driver.work.hours[date] })
    },
  },
  {
    ...ask,
    path: 'v3.2/driver/dashboard',
    needs: ['driver_id', 'service_type_id'],
    // The Swedish locale writes a date as yyyy-mm-dd, the same form as the keys that update_hours
    // stores. Another format would find no entry and show 0 hours.
    answer: (world, { params }, driver) =>
      success({
        today_section: {
          ...takenToday(world, driver, params.service_type_id),
          hours_online: secondsOn(driver, new Date().toLocaleDateString('sv')) / 3600,
        },
        profile_section: driver.isSample ? reputationOf(world, driver, params.service_type_id) : noReputation,
      }),
  },
]

/** A field with this value changes nothing. */
const UNCHANGED = ''
const yesOrNo = [UNCHANGED, 'Y', 'N']

/**
 * An empty field is falsy and skips its line, while "N" is a real choice: it clears the credit
 * limit flag or takes the vehicle away. With a vehicle, the driver with id 1 gets the plate SMP
 * 101. The region comes last because the function returns there if it is unchanged; otherwise the
 * car also jumps to a place on the chosen side.
 */
function change(world: World, driver: Driver, fields: Record<string, string>): void {
  const { plan, debts, vehicle, region, services } = fields
  if (plan) setPlans(driver, plan as Plan)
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
    run: (world, { driver, ...fields }) => change(world, driverWithId(world, driver), fields),
  },
]
