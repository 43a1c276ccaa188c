import type { AccountParams } from './params/account'
import type { AuthParams } from './params/auth'
import type { CargoParams } from './params/cargo'
import type { EarningsParams } from './params/earnings'
import type { FoodParams } from './params/food'
import type { HomeParams } from './params/home'
import type { JobsParams } from './params/jobs'
import type { ParcelParams } from './params/parcel'
import type { PaymentsParams } from './params/payments'
import type { RentalParams } from './params/rental'
import type { HomeDrawerParams, ShellParams } from './params/shell'
import type { TaxiParams } from './params/taxi'
import type { WalletParams } from './params/wallet'

/** All routes of the root stack and their params. */
export type RouteParams = ShellParams &
  AuthParams &
  HomeParams &
  JobsParams &
  TaxiParams &
  RentalParams &
  ParcelParams &
  CargoParams &
  FoodParams &
  WalletParams &
  PaymentsParams &
  EarningsParams &
  AccountParams

export type RouteName = keyof RouteParams

/** All that `NavigationService` can open: these routes, and the online home inside the home drawer. */
export type ScreenParams = RouteParams & Pick<HomeDrawerParams, 'MainHome'>
