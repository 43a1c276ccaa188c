/*
 * Ties each route name to the way it opens: which component shows, how the stack animates it,
 * whether a swipe closes it and which params fill it at the start. Splash, IntroScreen and
 * UnderMaintainance are imported directly and so arrive with this module; the other screens given
 * here sit behind an import inside a function handed to `onDemand`, so their scripts are fetched
 * only when that function is called. Shared looks are small constants spread into the rows. The
 * type of the table is computed from `RouteName` and `RouteParams`, so the compiler keeps the
 * three in step.
 */
import type { StackNavigationOptions, StackScreenProps } from '@react-navigation/stack'
import type { FunctionComponent } from 'react'
import { IntroScreen } from '#/features/auth/IntroScreen/IntroScreen'
import { UnderMaintainance } from '#/ui/UnderMaintainance'
import { onDemand } from './onDemand'
import type { RouteName, RouteParams } from './RouteParams'
import { SplashScreen } from './SplashScreen/SplashScreen'

/**
 * The stack options that a row may set. All of them are optional, as is `startsWith`, so an empty
 * row `{}` is a valid look that sets nothing. `startsWith` is no stack option but a mark of this
 * table, so it has to be kept apart from what goes to the navigator.
 */
type Look = Pick<StackNavigationOptions, 'gestureEnabled' | 'animation' | 'presentation'> & {
  /** Params that the route has from the start: the pending request's, or those of the notification that was tapped. */
  startsWith?: 'request' | 'notification'
}
/**
 * A row for a route that has an entry in `RouteParams`. `Name` ties the screen to its own route: a
 * component written for the params of Chat does not compile in the row of Ratings if the two
 * differ in what they need. Here `screen` is required, while in `Route`, the loose form for code
 * that handles rows without knowing their names, it is optional.
 */
type Built<Name extends keyof RouteParams> = Look & {
  /**
   * The second form admits a component that asks for nothing from the navigator and reads neither
   * `navigation` nor `route`.
   */
  screen: FunctionComponent<StackScreenProps<RouteParams, Name>> | FunctionComponent<object>
}

/** Any row of the table. One without a screen shows a plain one with the route's name. */
export type Route = Look & { screen?: FunctionComponent<never> }

/**
 * Turns off only the swipe that closes a screen. Code can still navigate away, and a hardware back
 * button is not covered by this option.
 */
const noGesture = { gestureEnabled: false } as const
/**
 * `as const` keeps the literal type. Without it the value would widen to `string`, which the
 * `animation` option does not accept, and each row that spreads this constant would fail to
 * compile.
 */
const slide = { animation: 'slide_from_right' } as const
/**
 * Both values go together: the screen is presented over the one before it and rises from the
 * bottom edge. Filter is the one row here that uses it.
 */
const modal = { presentation: 'modal', animation: 'slide_from_bottom' } as const
/**
 * Only marks the row; it changes neither gesture nor animation. A row that needs those states them
 * itself, as NewRequestScreen does with `animation: 'none'` and `noGesture`. The constant of the
 * same name in `routes/Route` does bring both along.
 */
const request = { startsWith: 'request' } as const
/**
 * Used by UpcomingNormalOnTrip alone, a screen that can be the first one when a tapped
 * notification opens the application.
 */
const notification = { startsWith: 'notification' } as const

/**
 * Every route of the application; "Splash" comes first, as the stack falls back on it. A new screen is entered here
 * as `screen: onDemand(async () => (await import('#/features/AREA/Name')).Name)`, and its params in `RouteParams`.
 */
export const routes: {
  /**
   * Asks for one row for each `RouteName`, so a missing or misspelt name does not compile. A name
   * found in `RouteParams` must satisfy `Built` and bring a screen; any other is held to `Look`,
   * where writing `screen` is an error. ChangeLanguage, for example, may stay `{}` only while
   * `RouteParams` has no entry for it. To give such a route a screen, add its params and its
   * screen together, as either one alone breaks the build.
   */
  readonly [Name in RouteName]: Name extends keyof RouteParams ? Built<Name> : Look
} = {
  Splash: { screen: SplashScreen, ...noGesture },
  ChangeLanguage: {},
  IntroScreen: { screen: IntroScreen, ...noGesture, ...slide },
  SelectCountry: {
    screen: onDemand(async () => (await import('#/ui/SelectCountry')).SelectCountry),
    ...slide,
  },
  ForgotPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/ForgotPassword/ForgotPassword')).ForgotPassword,
    ),
    ...slide,
  },
  LoginWithPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/LoginWithPassword/LoginWithPassword')).LoginWithPassword,
    ),
    ...slide,
  },
  OtpVerification: {
    screen: onDemand(
      async () => (await import('#/features/auth/OtpVerification/OtpVerification')).OtpVerification,
    ),
    ...slide,
  },
  ResetPassword: {
    screen: onDemand(async () => (await import('#/features/auth/ResetPassword/ResetPassword')).ResetPassword),
    ...slide,
  },
  RegisterBasicDetails: { ...slide },
  AddBankAccount: { ...slide },
  DriverExtraFields: { ...slide },
  UploadDocumentsDriver: { ...slide },
  AddVehicle: { ...slide },
  VehicleExtraFields: { ...slide },
  UploadDocumentsVehicle: { ...slide },
  MultiSelectList: {
    screen: onDemand(async () => (await import('#/ui/MultiSelectList')).MultiSelectList),
    ...slide,
  },
  Home: { screen: onDemand(async () => (await import('./HomeDrawer')).HomeDrawer, { isUrgent: true }) },
  ReferandEarn: {},
  Rewards: { ...slide },
  RewardHistoryDetails: { ...slide },
  RedeemPoints: { ...slide },
  RedeemHistory: { ...slide },
  PromoWebView: {},
  ReferralHistory: {},
  SummaryMain: { ...slide },
  EarningsMain: { ...slide },
  TaxiHome: {
    screen: onDemand(async () => (await import('#/features/home/TaxiHome/TaxiHome')).TaxiHome),
  },
  ScanQrToken: {},
  NewRequestScreen: {
    screen: onDemand(
      async () => (await import('#/features/taxi/NewRequestScreen/NewRequestScreen')).NewRequestScreen,
      { isUrgent: true },
    ),
    animation: 'none',
    ...noGesture,
    ...request,
  },
  OnTrip: {
    screen: onDemand(async () => (await import('#/features/taxi/OnTrip/OnTrip')).OnTrip, { isUrgent: true }),
  },
  EnterTokanPopup: {},
  WalletList: { ...slide },
  TopUpWallet: {},
  AddCard: {},
  AddMoneyWallet: {},
  CancelTrip: {
    screen: onDemand(async () => (await import('#/features/jobs/CancelTrip/CancelTrip')).CancelTrip),
  },
  Chat: {
    screen: onDemand(async () => (await import('#/features/jobs/Chat/Chat')).Chat),
  },
  Ratings: {
    screen: onDemand(async () => (await import('#/features/taxi-records/Ratings/Ratings')).Ratings),
    ...slide,
  },
  MySucscriptionDetail: { ...slide },
  SubscribeNow: { ...slide },
  TaxiSubscription: {},
  TripDetail: {},
  Settings: { ...slide },
  ViewTolls: {
    screen: onDemand(async () => (await import('#/features/jobs/ViewTolls/ViewTolls')).ViewTolls),
  },
  MyProfileMain: {},
  EditBankAccount: { ...slide },
  ViewEditDocumentsDriver: { ...slide },
  SwitchServiceType: { ...slide },
  SelectServiceType: {},
  EditProfile: { ...slide },
  ChangePassword: {},
  CmsPage: {},
  ScheduleMain: {},
  HelpList: {},
  HelpDetails: {},
  NotificationDetails: { ...slide },
  EmergencyContacts: {},
  ContactList: {},
  Queue: {},
  Notifications: { ...slide },
  DriverRatings: { ...slide },
  PersonalInfo: {},
  ParcelHomeUI: {},
  ParcelDetail: {},
  ParcelNewRequest: { ...noGesture, ...request },
  ParcelOnTrip: { ...noGesture },
  ParcelRatings: { ...noGesture },
  ESignature: { ...noGesture },
  ParcelSelectImage: { ...noGesture },
  UpcomingParcelOnTrip: { ...noGesture },
  CargoHomeUI: {},
  CargoDetail: {},
  CargoNewRequest: { ...noGesture, ...request },
  CargoOnTrip: { ...noGesture },
  CargoRatings: { ...noGesture },
  RentalHomeUI: {},
  RentalTripDetail: {},
  RentalNewRequest: { ...noGesture, ...request },
  RentalOnTrip: { ...noGesture },
  RentalRatings: { ...noGesture },
  UpcomingRentalOnTrip: { ...noGesture },
  PaymentWebViewSenangpay: {},
  PaymentWebViewPayGate: {},
  PaymentWebViewDragonPay: {},
  PaymentWebViewAmbank: {},
  PaymentWebViewTouchNGo: {},
  PaymentWebViewPesaPal: {},
  PaymentWebViewPayU: {},
  PaymentWebViewPayUIndia: {},
  PaymentWebViewFlutterWave: {},
  PaymentWebViewFlutterwaveMOMOGhana: {},
  PaymentWebViewPaystack: {},
  PaymentWebViewPayGatePayHost: {},
  PaymentWebViewHesabPay: {},
  PaymentWebViewPayGatePayVault: {},
  PaymentWebViewGreenPay: {},
  PaymentWebViewTheTeller: {},
  PaymentWebViewFAC: {},
  PaymentWebViewFAC3DS: {},
  PaymentWebViewAsiaHawala: {},
  PaystackRecurringWebViewCardVerification: {},
  PaymentWebViewPayNow: {},
  PaymentWebViewTeleBirr: {},
  PaymentWebViewFastPay: {},
  PaymentWebViewPayPal: {},
  PaymentWebViewDPO: {},
  PaymentWebViewFiserv: {},
  PaymentWebViewTiloPay: {},
  PaymentWebViewRazorPay: {},
  PaymentWebViewBillPlz: {},
  UpcomingNormalOnTrip: { ...noGesture, ...notification },
  NewFoodOrder: { ...noGesture },
  FoodCurrentOrder: { ...noGesture },
  FoodHome: { ...noGesture },
  FoodOrderTabs: { ...noGesture },
  FoodLiveTask: { ...noGesture },
  FoodPickupDetail: { ...noGesture },
  FoodNewRequest: { ...noGesture, ...request },
  FoodDeliverDetail: { ...noGesture },
  FoodOrderDetail: { ...noGesture },
  FareBreakdownView: {
    screen: onDemand(
      async () =>
        (await import('#/features/taxi-records/FareBreakdownView/FareBreakdownView')).FareBreakdownView,
    ),
    ...noGesture,
  },
  ScheduleReminder: { ...noGesture, ...request },
  ParcelScheduleReminder: { ...noGesture, ...request },
  IncentiveDetailsScreen: { ...slide },
  IncentiveList: { ...slide },
  SelectLocation: { ...slide },
  StreetPickupTrip: { ...slide },
  SavedPlacesList: { ...slide },
  SetDestination: { ...slide },
  Filter: { ...modal },
  UpdatePhoneNumber: { ...slide },
  StreetPickUpInfo: { ...slide },
  // Here from the start: while the service is being renewed its later scripts may be gone.
  UnderMaintainance: { screen: UnderMaintainance },
}
