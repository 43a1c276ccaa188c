import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, problem, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { sumOfMoney } from '../../core/wallets.ts'
import { dateOf, earlierDays, type Span, spanOf } from '../../jobs/history.ts'
import { ledgerOf } from '../../jobs/ledger.ts'

const HOUR = 60 * 60_000
const DAY = 24 * HOUR

const takingsOf = (world: World, { params }: ApiRequest, driver: Driver, span: Span) =>
  ledgerOf(world, driver, { services: [Number(params.service_type)], ...span })

const sumOf = (ledger: { amount: number }[]) => sumOfMoney(ledger.map(({ amount }) => amount))

/**
 * The seconds online in a span, for all services together. For recent days the phone has reported them. For the made-up
 * history they count from the first job of a day to its last.
 */
function secondsOnline(world: World, driver: Driver, span: Required<Span>): number {
  const reported = Object.entries(driver.work.hours).map(([date, seconds]) => ({
    time: Date.parse(`${date}T00:00`),
    seconds,
  }))
  const shifts = earlierDays(world, driver, span)
    .filter(jobs => jobs.length > 0)
    .map(jobs => {
      const time = Math.min(...jobs.map(({ offered }) => offered))
      return { time, seconds: Math.round((Math.max(...jobs.map(dateOf)) - time) / 1000) }
    })
  return [...reported, ...shifts]
    .filter(({ time }) => time >= span.since && time < span.until)
    .reduce((sum, { seconds }) => sum + seconds, 0)
}

function totalsOf(world: World, request: ApiRequest, driver: Driver) {
  const span = spanOf(request.params)
  const ledger = takingsOf(world, request, driver, span)
  return { total_earning: sumOf(ledger), jobs: ledger.length, seconds: secondsOnline(world, driver, span) }
}

/** The charts by `data_type`: the field of the reply, and how a day is labelled. */
const charts: Record<number, [field: string, label: Intl.DateTimeFormat]> = {
  2: ['weekly_earning', new Intl.DateTimeFormat('en', { weekday: 'short' })],
  3: ['monthly_earning', new Intl.DateTimeFormat('en', { day: 'numeric' })],
  4: ['yearly_earning', new Intl.DateTimeFormat('en', { month: 'short' })],
}

function chart(world: World, request: ApiRequest, driver: Driver) {
  const [field, label] = charts[Number(request.params.data_type)] ?? []
  const span = spanOf(request.params)
  const days = Math.round((span.until - span.since) / DAY)
  if (!field || !label || !(days <= 366)) return problem(400, 'There is no such chart')
  // The phone may be in another time zone than the server. So each day is labelled by its middle, which both place on
  // the same date.
  const labels = Array.from({ length: days }, (_, day) => label.format(span.since + (day + 0.5) * DAY))
  const amounts = Object.fromEntries(labels.map(text => [text, 0]))
  for (const { time, amount } of takingsOf(world, request, driver, span)) {
    const text = labels[Math.min(Math.floor((time - span.since) / DAY), days - 1)] ?? ''
    amounts[text] = sumOfMoney([amounts[text] ?? 0, amount])
  }
  return success({ [field]: amounts })
}

const ofPeriod = { method: 'GET', needs: ['start_date', 'end_date', 'driver_id', 'service_type'] } as const

/** What a driver has earned. The older paths are for rentals, and have other names for the same figures. */
export const totalRoutes: Route[] = [
  {
    ...ofPeriod,
    path: 'v3.2/driver/earning',
    answer(...call) {
      const { total_earning, jobs, seconds } = totalsOf(...call)
      return success({ total_earning, total_jobs: jobs, online_hours: seconds })
    },
  },
  {
    ...ofPeriod,
    path: 'v3.2/driver/earning_summary',
    needs: [...ofPeriod.needs, 'data_type'],
    answer: chart,
  },
  {
    ...ofPeriod,
    path: 'v3.1/driver/earning',
    answer(...call) {
      const { total_earning, jobs, seconds } = totalsOf(...call)
      return success({ total_earning, total_rides: jobs, total_online_time: seconds })
    },
  },
  {
    method: 'GET',
    path: 'v3.1/driver/earning_today',
    needs: ['driver_id', 'service_type'],
    answer(...call) {
      const ledger = takingsOf(...call, { since: new Date().setHours(0, 0, 0, 0) })
      return success({ total_earning: sumOf(ledger), total_rides: ledger.length })
    },
  },
]
