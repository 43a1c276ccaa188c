/*
 * Runs a points programme in which taxi fares and one welcome bonus bring points, and redeeming
 * turns points into wallet money. Only the redemptions are stored, for each driver. The rewards
 * are worked out from the ledger on each call, and the balance is their sum less the points
 * redeemed. Routes built with ofProgram refuse an unknown programme id before their own answer
 * runs.
 */
import { type Driver, perDriver } from '../../core/drivers.ts'
import { type ApiRequest, problem, type Reply, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import { enterInWallet, sumOfMoney } from '../../core/wallets.ts'
import { dayBefore } from '../../jobs/history.ts'
import { ledgerOf } from '../../jobs/ledger.ts'
import { pageOf } from '../../jobs/lists.ts'

const PROGRAM = 'points-for-trips'
/**
 * The comparison with user_type is strict, so the text '2' matches and the number 2 would not.
 */
const DRIVER = '2'
const ACTION = { signUp: 1, trip: 2 }
const WELCOME = 50
const RATE = { cashback: 0.02, minimum_redeem_point: 50 }

/** In days: how long the program has been running when a world begins, and how long it still runs. */
const RUN = { before: 30, after: 150 }

/** The newest first. */
function rewardsOf(world: World, driver: Driver) {
  // The later of the two dates counts, so a driver who joined during the programme starts from his
  // own first day.
  const since = Math.max(Number(dayBefore(world, RUN.before)), Date.parse(driver.user.created_date))
  // Fractions are dropped for each trip and not from the sum: two fares of 12.80 bring 12 + 12 =
  // 24 points, not 25.
  const trips = ledgerOf(world, driver, { services: [SERVICE.taxi], since }).map(({ job, amount, time }) => ({
    _id: `rw${job.id}`,
    reward_value: Math.floor(amount),
    reward_action: ACTION.trip,
    reward_action_id: String(job.id),
    created_date: new Date(time).toISOString(),
  }))
  const welcome = {
    _id: `rw${driver.user.id}w`,
    reward_value: WELCOME,
    reward_action: ACTION.signUp,
    created_date: new Date(since).toISOString(),
  }
  // The welcome is dated at the very start of the period, so it belongs at the end of a list that
  // begins with the newest.
  return [...trips.toReversed(), welcome]
}

/** The newest first. */
const redeemsOf = perDriver((): { redeem_points: number; redeem_value: number; created_date: string }[] => [])

/**
 * For example, a welcome of 50 and trips of 12 and 30 less one redemption of 50 leave 42.
 */
const pointsOf = (world: World, driver: Driver) =>
  rewardsOf(world, driver).reduce((sum, { reward_value }) => sum + reward_value, 0) -
  redeemsOf(driver).reduce((sum, { redeem_points }) => sum + redeem_points, 0)

type Answer = (world: World, params: ApiRequest['params'], driver: Driver) => Reply

const ofProgram = (method: Route['method'], path: string, needs: string[], answer: Answer): Route => ({
  method,
  path: `v3.2/reward/${path}`,
  needs: ['reward_program_id', ...needs],
  answer: (world: World, { params }: ApiRequest, driver: Driver) =>
    params.reward_program_id === PROGRAM
      ? answer(world, params, driver)
      : refusal('There is no such program'),
})

const redeem: Answer = (world, { redeem_points, user_type }, driver) => {
  // The points must arrive as a number. The text "50" gets a 400, as does 50.5.
  if (user_type !== DRIVER || typeof redeem_points !== 'number' || !Number.isInteger(redeem_points))
    return problem(400, 'No such redeem')
  if (redeem_points < RATE.minimum_redeem_point) return refusal('These are too few points')
  // Redeeming the exact balance is allowed. Each check comes before the first change, so a refusal
  // leaves points and wallet as they were.
  if (redeem_points > pointsOf(world, driver)) return refusal('You do not have so many points')
  // The smallest redemption, 50 points, is worth 50 * 0.02 = 1.
  const amount = sumOfMoney([redeem_points * RATE.cashback])
  // This entry is what lowers the balance, because pointsOf subtracts it. There is no await
  // between the check and this line, so two requests cannot spend the same points. Adding at the
  // front keeps the newest first.
  redeemsOf(driver).unshift({ redeem_points, redeem_value: amount, created_date: new Date().toISOString() })
  enterInWallet(driver, { reason: 'reward', description: `${redeem_points} points redeemed`, amount })
  return success({})
}

const page = ['user_id', 'start', 'limit']

/** The points that taxi trips bring, and what they are worth. */
export const rewardRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/reward/active',
    needs: ['user_type'],
    // The negative number of days makes dayBefore look ahead, to the end of the programme. Other
    // user types get a success with null, not a refusal.
    answer(world, { params }) {
      const program = {
        _id: PROGRAM,
        end_date: dayBefore(world, -RUN.after).toISOString(),
        terms:
          '<p>Each whole unit of a taxi fare brings one point. What you redeem goes into your wallet.</p>',
      }
      return success({ reward_program: params.user_type === DRIVER ? program : null })
    },
  },
  ofProgram('GET', 'user_reward', ['user_id'], (world, _, driver) =>
    success({ user_reward: { ponits: pointsOf(world, driver) } }),
  ),
  ofProgram('GET', 'reward_history', page, (world, params, driver) =>
    success(pageOf(rewardsOf(world, driver), params, 'rewards', entry => entry)),
  ),
  ofProgram('GET', 'redeem_spend', [], () => success(RATE)),
  ofProgram('POST', 'redeem', ['user_id', 'user_type', 'redeem_points'], redeem),
  {
    method: 'GET',
    path: 'v3.2/reward/redeem_history',
    needs: page,
    answer: (_, { params }, driver) => success(pageOf(redeemsOf(driver), params, 'redeems', entry => entry)),
  },
]
