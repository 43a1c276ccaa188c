/*
 * Maps each route name here to `object | undefined`, so the fields of its params go unchecked.
 */
import type { Coming } from './Coming'

export type EarningsParams = Coming<
  | 'ReferandEarn'
  | 'Rewards'
  | 'RewardHistoryDetails'
  | 'RedeemPoints'
  | 'RedeemHistory'
  | 'ReferralHistory'
  | 'SummaryMain'
  | 'EarningsMain'
  | 'IncentiveDetailsScreen'
  | 'IncentiveList'
>
