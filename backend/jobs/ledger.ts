import type { Driver } from '../core/drivers.ts'
import { subscriptionsOf } from '../core/subscriptions.ts'
import type { World } from '../core/World.ts'
import { enterInWallet, sumOfMoney } from '../core/wallets.ts'
import { expectRequest, PAUSE, steer } from './autopilot.ts'
import { jobsBetween, type Span } from './history.ts'
import type { Job, Takings } from './Job.ts'
import { paymentOf, payments, statusFor } from './Job.ts'

const CASH = payments.cash.payment_mode

export const minutesOf = ({ started }: Job): number => (started ? (Date.now() - started) / 60_000 : 0)

export const tollsOf = ({ tolls }: Job): number => sumOfMoney(tolls.map(({ amount }) => amount))

/**
 * Ends a job and enters its money: the rider's wallet pays what it can, and what the driver does not get in cash goes
 * into his wallet. A service with several ways to end a job passes the status.
 */
export function complete(
  world: World,
  job: Job,
  { amount, distance }: Pick<Takings, 'amount' | 'distance'>,
  status = statusFor(job.service, 'completed'),
): void {
  const {
    driver,
    service,
    booking: { rider },
  } = job
  const { payment_mode, wallet_id } = paymentOf(job)
  const byWallet = wallet_id ? Math.min(rider.balance, amount) : 0
  rider.balance = sumOfMoney([rider.balance, -byWallet])
  rider.trips++
  job.status = status
  job.takings = { time: Date.now(), amount, payment_mode, byWallet, distance, minutes: minutesOf(job) }

  const cashless = payment_mode === CASH ? byWallet : amount
  if (cashless > 0) enterInWallet(driver, { reason: 'job', description: `Trip ${job.id}`, amount: cashless })
  const subscription = subscriptionsOf(driver).get(service.type)
  if (subscription) subscription.num_of_completed_rides++
  expectRequest(world, driver, PAUSE.completed)
  steer(world, driver)
}

type Excerpt = Span & { services?: number[] }

/**
 * The money of the driver's completed jobs, the oldest job first. Figures, summaries and promotions are calculated from
 * it.
 */
export const ledgerOf = (
  world: World,
  driver: Driver,
  { services, ...span }: Excerpt = {},
): (Takings & { job: Job })[] =>
  jobsBetween(world, driver, span)
    .filter(({ service }) => services?.includes(service.type) ?? true)
    .flatMap(job => (job.takings ? [{ ...job.takings, job }] : []))
