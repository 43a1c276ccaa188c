/*
 * Joins the routes for totals, incentives, referrals and rewards into one feature without desk
 * actions or panels.
 */
import type { Feature } from '../../core/Feature.ts'
import { incentiveRoutes } from './incentives.ts'
import { referralRoutes } from './referrals.ts'
import { rewardRoutes } from './rewards.ts'
import { totalRoutes } from './totals.ts'

export const earnings: Feature = {
  title: 'Earnings',
  routes: [...totalRoutes, ...incentiveRoutes, ...referralRoutes, ...rewardRoutes],
}
