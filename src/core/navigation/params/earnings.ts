import type { IncentiveProgram, OngoingIncentive, RewardEntry } from '#/core/records/promotions'

export type EarningsParams = {
  EarningsMain: undefined
  SummaryMain: undefined
  /** The screen follows the menu in its header, whatever its caller hands over. */
  IncentiveList: { incentives?: OngoingIncentive[]; service_type?: number } | undefined
  IncentiveDetailsScreen: { incentiveProgram: IncentiveProgram }
  ReferandEarn: undefined
  ReferralHistory: undefined
  Rewards: undefined
  RewardHistoryDetails: { item: RewardEntry }
  RedeemPoints: {
    rewardProgramId: string
    terms?: string
    activePoints: number
    expiryDate?: string | number
    onRedeemed?: () => void
  }
  RedeemHistory: undefined
}
