import type { NavigatorScreenParams } from '@react-navigation/native'
import type { ImageSourcePropType } from 'react-native'
import type { CountryRecord } from '#/config/countries'
import type { FareBreakdown } from '#/config/FareBreakdown'
import type { Coordinates, DriverService, Id } from './store/SessionRecord'
import type { TaxiRequest } from './store/TaxiRequest'
import type { TripRecord } from './store/TripSlice'

/** One of the values offered for a choice. */
export type ChoiceEntry = {
  /** "-1" stands for an answer in the driver's own words. */
  value: Id
  label: string
}

/** What the driver chose. */
export type ChoiceResult = {
  /** The values in the order in which he chose them, separated by commas, or his own words. */
  value: string
  /** The labels in the order of the list, or his own words. */
  label: string[]
}

/** The home drawer's two screens. */
export type HomeDrawerParams = {
  /** The offline home. */
  Home: undefined
  /** The online home. */
  MainHome: { selectedArray?: DriverService[]; service_type?: number } | undefined
}

type Phone = { dial_code: string; phone_no: string }

/** The routes whose screens are built, each with the params that its callers pass. */
export type RouteParams = {
  /** When the session ended while the splash was showing. */
  Splash: { sessionEnded: number } | undefined
  IntroScreen: undefined
  LoginWithPassword: undefined
  /** Whoever opens it has had a code sent, and goes on in `onVerified`, which is called when the screen has closed. */
  OtpVerification: {
    model: Phone & {
      /** The server's reply to the sending. */
      otpModel?: { otp_attempt?: { max_attempt?: number; resend_timeout?: number } }
      onVerified: () => void
    }
  }
  ForgotPassword: { model: Phone & { user: { id: Id } } }
  /** Closes when `onPasswordSet` has returned. */
  ResetPassword: { model: Phone & { user_id: Id; onPasswordSet?: (password: string) => void } }
  /** The home drawer: `screen` names the one of its screens to show, the offline home when absent. */
  Home: NavigatorScreenParams<HomeDrawerParams> | undefined
  /** A taxi trip until its end; without params the one that the phone keeps. */
  OnTrip:
    | {
        trip: TripRecord & { id: Id }
        /** Chosen by the driver at a street pickup. */
        destination?: { address: string; region: Coordinates }
      }
    | undefined
  /** A taxi trip that waits for the driver's answer. */
  NewRequestScreen: {
    body: TaxiRequest
    /** Another trip was running when it came. */
    nextTrip?: boolean
  }
  /** Asks why a job is cancelled, closes, and hands the answer to `onCancel`. */
  CancelTrip:
    | {
        /** In the codes of the job's service. */
        tripStatus?: number
        /** The service; taxi when absent. */
        tripType?: number
        /** The driver may answer in his own words. */
        showOtherReason?: boolean
        /** Gets the id of a reason, or the driver's own words and true. */
        onCancel?: (reason: Id, isOther?: boolean) => void
      }
    | undefined
  /** Without params the chat of the job in hand. */
  Chat: { userId?: Id | null; tripId?: Id; trip?: object } | undefined
  ViewTolls: {
    tripId: Id
    /** The service; taxi when absent. */
    tripType?: number
  }
  /** A finished taxi trip. */
  Ratings: { trip: TripRecord }
  FareBreakdownView: FareBreakdown
  /** The map of the online home by itself. */
  TaxiHome: undefined
  /** One or several of the entries; `value` holds the present choice as `ChoiceResult` does. */
  MultiSelectList: {
    list?: ChoiceEntry[]
    value?: string
    single?: boolean
    title?: string
    onSelect?: (choice: ChoiceResult) => void
  }
  SelectCountry: { onSelect?: (country: CountryRecord) => void } | undefined
  UnderMaintainance: { message?: string; image?: ImageSourcePropType } | undefined
}

/** The routes whose screens are still to be built. A new screen's route moves from here to `RouteParams`. */
export type ComingRoute =
  | 'ChangeLanguage'
  | 'RegisterBasicDetails'
  | 'AddBankAccount'
  | 'DriverExtraFields'
  | 'UploadDocumentsDriver'
  | 'AddVehicle'
  | 'VehicleExtraFields'
  | 'UploadDocumentsVehicle'
  | 'ReferandEarn'
  | 'Rewards'
  | 'RewardHistoryDetails'
  | 'RedeemPoints'
  | 'RedeemHistory'
  | 'PromoWebView'
  | 'ReferralHistory'
  | 'SummaryMain'
  | 'EarningsMain'
  | 'ScanQrToken'
  | 'EnterTokanPopup'
  | 'WalletList'
  | 'TopUpWallet'
  | 'AddCard'
  | 'AddMoneyWallet'
  | 'MySucscriptionDetail'
  | 'SubscribeNow'
  | 'TaxiSubscription'
  | 'TripDetail'
  | 'Settings'
  | 'MyProfileMain'
  | 'EditBankAccount'
  | 'ViewEditDocumentsDriver'
  | 'SwitchServiceType'
  | 'SelectServiceType'
  | 'EditProfile'
  | 'ChangePassword'
  | 'CmsPage'
  | 'ScheduleMain'
  | 'HelpList'
  | 'HelpDetails'
  | 'NotificationDetails'
  | 'EmergencyContacts'
  | 'ContactList'
  | 'Queue'
  | 'Notifications'
  | 'DriverRatings'
  | 'PersonalInfo'
  | 'ParcelHomeUI'
  | 'ParcelDetail'
  | 'ParcelNewRequest'
  | 'ParcelOnTrip'
  | 'ParcelRatings'
  | 'ESignature'
  | 'ParcelSelectImage'
  | 'UpcomingParcelOnTrip'
  | 'CargoHomeUI'
  | 'CargoDetail'
  | 'CargoNewRequest'
  | 'CargoOnTrip'
  | 'CargoRatings'
  | 'RentalHomeUI'
  | 'RentalTripDetail'
  | 'RentalNewRequest'
  | 'RentalOnTrip'
  | 'RentalRatings'
  | 'UpcomingRentalOnTrip'
  | 'PaymentWebViewSenangpay'
  | 'PaymentWebViewPayGate'
  | 'PaymentWebViewDragonPay'
  | 'PaymentWebViewAmbank'
  | 'PaymentWebViewTouchNGo'
  | 'PaymentWebViewPesaPal'
  | 'PaymentWebViewPayU'
  | 'PaymentWebViewPayUIndia'
  | 'PaymentWebViewFlutterWave'
  | 'PaymentWebViewFlutterwaveMOMOGhana'
  | 'PaymentWebViewPaystack'
  | 'PaymentWebViewPayGatePayHost'
  | 'PaymentWebViewHesabPay'
  | 'PaymentWebViewPayGatePayVault'
  | 'PaymentWebViewGreenPay'
  | 'PaymentWebViewTheTeller'
  | 'PaymentWebViewFAC'
  | 'PaymentWebViewFAC3DS'
  | 'PaymentWebViewAsiaHawala'
  | 'PaystackRecurringWebViewCardVerification'
  | 'PaymentWebViewPayNow'
  | 'PaymentWebViewTeleBirr'
  | 'PaymentWebViewFastPay'
  | 'PaymentWebViewPayPal'
  | 'PaymentWebViewDPO'
  | 'PaymentWebViewFiserv'
  | 'PaymentWebViewTiloPay'
  | 'PaymentWebViewRazorPay'
  | 'PaymentWebViewBillPlz'
  | 'UpcomingNormalOnTrip'
  | 'NewFoodOrder'
  | 'FoodCurrentOrder'
  | 'FoodHome'
  | 'FoodOrderTabs'
  | 'FoodLiveTask'
  | 'FoodPickupDetail'
  | 'FoodNewRequest'
  | 'FoodDeliverDetail'
  | 'FoodOrderDetail'
  | 'ScheduleReminder'
  | 'ParcelScheduleReminder'
  | 'IncentiveDetailsScreen'
  | 'IncentiveList'
  | 'SelectLocation'
  | 'StreetPickupTrip'
  | 'SavedPlacesList'
  | 'SetDestination'
  | 'Filter'
  | 'UpdatePhoneNumber'
  | 'StreetPickUpInfo'

export type RouteName = keyof RouteParams | ComingRoute

/** What `NavigationService` can open: the routes, and the online home inside its drawer. */
export type ScreenParams = RouteParams &
  Pick<HomeDrawerParams, 'MainHome'> & { [Name in ComingRoute]: object | undefined }
