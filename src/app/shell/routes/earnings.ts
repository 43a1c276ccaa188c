import type { EarningsParams } from '#/app/core/navigation/params/earnings'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { type Routes, slide } from './Route'

export const earningsRoutes: Routes<EarningsParams> = {
  ReferandEarn: { screen: PlainScreen },
  Rewards: { screen: PlainScreen, ...slide },
  RewardHistoryDetails: { screen: PlainScreen, ...slide },
  RedeemPoints: { screen: PlainScreen, ...slide },
  RedeemHistory: { screen: PlainScreen, ...slide },
  ReferralHistory: { screen: PlainScreen },
  SummaryMain: { screen: PlainScreen, ...slide },
  EarningsMain: { screen: PlainScreen, ...slide },
  IncentiveDetailsScreen: { screen: PlainScreen, ...slide },
  IncentiveList: { screen: PlainScreen, ...slide },
}
