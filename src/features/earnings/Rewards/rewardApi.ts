/*
 * Describes the requests about reward points: the active program, the balance, the two histories,
 * the rate and the exchange. The reads build on `read`, while redeemPoints builds on `rewards` and
 * so does not take over the `get` method.
 */
import type { Id } from '#/base/ids'
import type {
  RedeemEntry,
  RewardEntry,
  RewardProgram,
  SpendingValue,
  UserReward,
} from '#/core/records/promotions'
import type { Page, Paged } from '#/net/clients/jobRows'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byReading } from '#/net/request/findOut'
import { data, messageAndCode, operation, params } from '#/net/request/operation'

const rewards = { baseUrl: ApiEndpoints.BASE_URL_PROMOTION, failure: messageAndCode } as const
const read = { ...rewards, method: 'get' } as const

type User = { user_id?: Id }
type Program = { reward_program_id: string }

/**
 * It has a name of its own because it serves twice: as getUserReward, and as the reading with
 * which redeemPoints finds out what became of a lost exchange.
 */
const userReward = {
  ...read,
  endPoint: ApiEndpoints.API_GET_USER_REWARD,
  send: params<User & Program>,
  answer: data<{ user_reward?: UserReward } | undefined>,
} as const

/** The points that a driver collects, and exchanges for money. */
export const rewardApi = {
  getActiveReward: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_ACTIVE_REWARD,
    send: (userType: string) => ({ user_type: userType }),
    answer: data<{ reward_program?: RewardProgram } | undefined>,
  }),

  getUserReward: operation(userReward),

  getRewardHistory: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_REWARD_HISTORY,
    send: params<User & Program & Page>,
    answer: data<(Paged & { rewards?: RewardEntry[] }) | undefined>,
  }),

  getSpendingValue: operation({
    ...read,
    endPoint: ApiEndpoints.API_SPENDING_VALUE,
    send: params<Program>,
    answer: data<SpendingValue | undefined>,
  }),

  /**
   * The second parameter is the number of points that the driver has before. If the reply is lost, it shows whether the
   * points were exchanged.
   */
  redeemPoints: operation({
    ...rewards,
    endPoint: ApiEndpoints.API_REDEEM_POINTS,
    isOnlyOne: true,
    // `_points` is not sent, but findOut needs it, so the caller must pass the balance from before
    // the exchange. With 120 points before and 50 redeemed, a new reading of 70 means that the
    // exchange took place, and a reading of 120 means that it did not. A missing balance is read
    // as 0.
    send: (redeem: User & Program & { user_type: string; redeem_points: number }, _points: number) => redeem,
    answer: data<unknown>,
    findOut: byReading(
      userReward,
      ({ user_id, reward_program_id }, _points) => ({ user_id, reward_program_id }),
      (reply, { redeem_points }, points) =>
        (Number(reply?.user_reward?.ponits) || 0) === points - redeem_points,
    ),
  }),

  getRedeemHistory: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_REDEEM_HISTORY,
    send: params<User & Page>,
    answer: data<(Paged & { redeems?: RedeemEntry[] }) | undefined>,
  }),
}
