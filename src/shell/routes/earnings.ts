/*
 * Maps the routes about earnings, incentives, referrals and rewards to screens that load on
 * demand. The entry screens carry `inMenu` and are fetched together when `loadMenuScreens` runs.
 * The screens behind them are fetched when they first open, so an open menu does not load the
 * whole area.
 */
import type { EarningsParams } from '#/core/navigation/params/earnings'
import { onDemand } from '#/shell/onDemand'
import { inMenu, type Routes, slide } from './Route'

/**
 * `Rewards`, for example, loads with the menu, but `RedeemPoints` and `RedeemHistory` do not.
 * `inMenu` also makes `onDemand` ask for the header first, so moving a screen into or out of the
 * menu changes how it is drawn as well as when it loads.
 */
export const earningsRoutes: Routes<EarningsParams> = {
  EarningsMain: {
    screen: onDemand(
      async () => (await import('#/features/earnings/EarningsMain/EarningsMain')).EarningsMain,
      inMenu,
    ),
    ...slide,
  },
  SummaryMain: {
    screen: onDemand(
      async () => (await import('#/features/earnings/SummaryMain/SummaryMain')).SummaryMain,
      inMenu,
    ),
    ...slide,
  },
  IncentiveList: {
    screen: onDemand(
      async () => (await import('#/features/earnings/Incentives/IncentiveList')).IncentiveList,
      inMenu,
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
    screen: onDemand(
      async () => (await import('#/features/earnings/Referral/ReferandEarn')).ReferandEarn,
      inMenu,
    ),
  },
  ReferralHistory: {
    screen: onDemand(
      async () => (await import('#/features/earnings/Referral/ReferralHistory')).ReferralHistory,
    ),
  },
  Rewards: {
    screen: onDemand(async () => (await import('#/features/earnings/Rewards/Rewards')).Rewards, inMenu),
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
