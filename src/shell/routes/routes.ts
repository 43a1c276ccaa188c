import type { RouteParams } from '#/core/navigation/RouteParams'
import { accountRoutes } from './account'
import { authRoutes } from './auth'
import { cargoRoutes } from './cargo'
import { earningsRoutes } from './earnings'
import { foodRoutes } from './food'
import { homeRoutes } from './home'
import { jobsRoutes } from './jobs'
import { parcelRoutes } from './parcel'
import { paymentsRoutes } from './payments'
import type { Routes } from './Route'
import { rentalRoutes } from './rental'
import { shellRoutes } from './shell'
import { taxiRoutes } from './taxi'
import { walletRoutes } from './wallet'

/** All routes of the application. "Splash" must be the first, because the navigator opens the first one by default. */
export const routes: Routes<RouteParams> = {
  ...shellRoutes,
  ...authRoutes,
  ...homeRoutes,
  ...jobsRoutes,
  ...taxiRoutes,
  ...rentalRoutes,
  ...parcelRoutes,
  ...cargoRoutes,
  ...foodRoutes,
  ...walletRoutes,
  ...paymentsRoutes,
  ...earningsRoutes,
  ...accountRoutes,
}
