/*
 * Supplies the rows for earnings, incentives, referrals and rewards. Each screen loads through
 * `onDemand` and none is urgent, so its script is fetched when the driver first opens it, and
 * without a connection the spinner stays until one is there.
 */
import type { EarningsParams } from '#/app/core/navigation/params/earnings'
import { onDemand } from '#/app/shell/onDemand'
import { type Routes, slide } from './Route'

/**
 * Each loader picks the named export out of the imported module, since `onDemand` expects the
 * component itself and wraps it as the `default` that `lazy` needs. The two referral rows set no
 * animation, while the others slide in.
 */
export const earningsRoutes: Routes<EarningsParams> = {
  EarningsMain: {
    screen: onDemand(
      async () => (await import('#/features/earnings/EarningsMain/EarningsMain')).EarningsMain,
    ),
    ...slide,
  },
  SummaryMain: {
    screen: onDemand(async () => (await import('#/features/earnings/SummaryMain/SummaryMain')).SummaryMain),
    ...slide,
  },
  IncentiveList: {
    screen: onDemand(
      async () => (await import('#/features/earnings/Incentives/IncentiveList')).IncentiveList,
    ),
    ...slide,
  },
  IncentiveDetailsScreen: {
    screen: onDemand(
      async () =>
        (await import('#/features/earnings/Incentives/IncentiveDetailsScreen')).IncentiveDetailsScreen,
    ),
    ...slide,
  },
  ReferandEarn: {
    screen: onDemand(async () => (await import('#/features/earnings/Referral/ReferandEarn')).ReferandEarn),
  },
  ReferralHistory: {
    screen: onDemand(
      async () => (await import('#/features/earnings/Referral/ReferralHistory')).ReferralHistory,
    ),
  },
  Rewards: {
    screen: onDemand(async () => (await import('#/features/earnings/Rewards/Rewards')).Rewards),
    ...slide,
  },
  RewardHistoryDetails: {
    screen: onDemand(
      async () => (await import('#/features/earnings/Rewards/RewardHistoryDetails')).RewardHistoryDetails,
    ),
    ...slide,
  },
  RedeemPoints: {
    screen: onDemand(async () => (await import('#/features/earnings/Rewards/RedeemPoints')).RedeemPoints),
    ...slide,
  },
  RedeemHistory: {
    screen: onDemand(async () => (await import('#/features/earnings/Rewards/RedeemHistory')).RedeemHistory),
    ...slide,
  },
}
