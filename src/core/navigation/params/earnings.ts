import type { IncentiveProgram, OngoingIncentive, RewardEntry } from '#/core/records/promotions'

export type EarningsParams = {
  EarningsMain: undefined
  SummaryMain: undefined
  /** The params have no effect: the menu in the screen's header decides what it shows. */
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
