import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

// The records of incentives, referrals and rewards. Their fields are spelled as the server spells them.

/** A date-time text or milliseconds, never Unix seconds. */
type Time = string | number

type Flag = Numeric | boolean

/** A bonus for the drivers of one service who meet its targets. */
export type IncentiveProgram = {
  _id: string
  incentive_title: string
  start_date?: Time
  end_date?: Time
  /** Only jobs between the next two times of day count. */
  is_time_based?: Flag
  time_based_start?: Time
  time_based_end?: Time
  /** 2 where the targets are counted day by day. */
  calculation_interval?: Numeric
  /** HTML. */
  incentive_terms?: string
}

export type OngoingIncentive = { incentive_program: IncentiveProgram }

type IncentiveCriterion = 'rejection_ratio' | 'cancellation_ratio' | 'completed_rides'

/** For each criterion: whether the driver meets it, his figure, and the one that is asked for. */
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

/** Its terms are HTML. The points expire with its end. */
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

/** `cashback` is what one point is worth. */
export type SpendingValue = { cashback?: Numeric; minimum_redeem_point?: Numeric }

export type RedeemEntry = { redeem_points: Numeric; redeem_value?: Numeric; created_date?: Time }
