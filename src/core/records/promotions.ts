import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

// The records of incentives, referrals and rewards. Odd spellings are the server's own.

/** A date-time text or milliseconds, never Unix seconds. */
type Time = string | number

type Flag = Numeric | boolean

/** A bonus for drivers of one service who reach its targets. */
export type IncentiveProgram = {
  _id: string
  incentive_title: string
  start_date?: Time
  end_date?: Time
  /** If set, only jobs between the next two times of the day count. */
  is_time_based?: Flag
  time_based_start?: Time
  time_based_end?: Time
  /** 2 if the targets are counted for each day. */
  calculation_interval?: Numeric
  /** HTML. */
  incentive_terms?: string
}

export type OngoingIncentive = { incentive_program: IncentiveProgram }

type IncentiveCriterion = 'rejection_ratio' | 'cancellation_ratio' | 'completed_rides'

/** For each criterion: whether the driver has met it, the figure that he has reached, and the one that he needs. */
export type IncentiveTarget = { title?: string; rewared_amount?: Numeric } & {
  [Criterion in IncentiveCriterion]?: Flag
} & { [Figure in `${'achived' | 'target'}_${IncentiveCriterion}`]?: Numeric }

export type AchievedIncentive = {
  incentive_info?: { incentive_title?: string }
  date?: Time
  target_title?: string
  incentive_amount?: Numeric
  /** The driver's figures at that time, as a JSON text. */
  target_json?: string
}

export type ReferralCode = { referral_code?: string; referral_program_id?: string }

/** Somebody whom the driver has referred. The date is a Unix time. */
export type ReferralEntry = {
  user_image?: string
  user_name?: string
  refer_date?: Numeric
  phone_no?: string
}

/** `terms` is HTML. The driver's points expire at `end_date`. */
export type RewardProgram = { _id: string; end_date?: Time; terms?: string }

export type UserReward = { ponits?: Numeric }

export type RewardEntry = {
  _id: string
  reward_value?: Numeric
  reward_action?: Numeric
  /** The trip that was rewarded. */
  reward_action_id?: Id
  created_date?: Time
}

/** `cashback` is the value of one point. */
export type SpendingValue = { cashback?: Numeric; minimum_redeem_point?: Numeric }

export type RedeemEntry = { redeem_points: Numeric; redeem_value?: Numeric; created_date?: Time }
