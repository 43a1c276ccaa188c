import { PAYMENT_CASH } from '#/config/codes/paymentCodes'

/** A picture's size in layout units. */
export type Size = { readonly width: number; readonly height: number }

/** An overlay of the home map that the driver switches on and off. */
export type MapLayerOption = {
  /** 1 pickup queues, 2 pricing zones, 3 surge areas. */
  readonly type: 1 | 2 | 3
  readonly title: string
  readonly active: boolean
}

/** One entry for each payment option, or such a list for each company id. */
export type PaymentOptions<Entry> = readonly Entry[] | Readonly<Record<string, readonly Entry[]>>

/** Whether the options are the same for every company. */
export const isList = <Entry>(options: PaymentOptions<Entry>): options is readonly Entry[] =>
  Array.isArray(options)

/** What every edition has, with the values of one that names nothing. */
export const defaultEdition = {
  /** The API key, sent while the driver's company has none of its own. */
  uuid: '',
  appDisplayName: '',
  /** Key of the script updates; without it no update is looked for. */
  deploymentKey: '',
  /** The number in the iOS store; 0 when the edition is not there. */
  appStoreLinkId: 0,
  /** Addresses of content pages; empty means the server's own page. */
  cms_about_us: '',
  cms_terms: '',
  cms_privacy: '',

  disabledCountrySelection: false,
  /** Digits without the country code. */
  minPhoneNumberLength: 7,
  maxPhoneNumberLength: 15,
  /** A mobile number may not begin with a digit of `limit_first_char_mobile_number_array`. */
  limit_first_char_mobile_number: false,
  limit_first_char_mobile_number_array: [] as readonly string[],

  loginWithOTPOnly: false,
  passwordMinLength: 8,
  passwordMaxLength: 15,
  /** Passwords need a special character, names of account holders may have none. */
  specialCharValidation: true,
  /** Seconds for which too many failed sign-ins block a phone number. */
  blockingTime: 300,

  driverRegisterEnabled: true,
  showSkipWhileRegister: true,
  requiredBankDetailWhileRegister: true,
  emailRequired: false,
  addressOptional: false,
  openFrontCamera: false,
  /** Where photos may come from: 1 the camera, 2 the gallery. */
  mediaOption: [1, 2] as readonly number[],
  disabledEditProfile: false,
  disabledEditDocument: false,
  editMobileNumber: false,

  showAccountHolderName: true,
  disabledEditBankDetails: false,

  /** The splash is the picture `ic_splash`; otherwise the logo on a plain ground. */
  showSplashImage: false,
  gifSplash: false,
  showSplashLogo: false,
  splashImageSize: { width: 150, height: 150 } as Size,
  showImageInIntro: true,
  /** Of the logo that stands in for the pages' pictures. */
  introImageSize: { width: 150, height: 150 } as Size,
  showDescriptionTextIntro: true,

  dateFormat: 'ddd, MMM DD',
  timeFormat: 'hh:mm A',

  /** Every service is checked before the driver goes online, and none can be picked. */
  checkAllServiceForOnline: false,
  showSelectServiceTypeToolTip: true,
  /** The taxi home's lower panel can be hidden, and maps keep their provider's look. */
  customTaxiHome: false,
  /** Empty means all layers. */
  mapLayerOptions: [] as readonly MapLayerOption[],
  /** Places are searched each time the text has grown by so many letters; 0 after every change. */
  placeApiCharCount: 0,
  enableDestinationOnStreetPickup: true,
  /** A street pickup offers all active vehicle types, not only the default ones. */
  vehicleTypeSelectionForStreetPickUp: true,
  /** Calls to riders go through the call-masking service. */
  engageServiceEnable: false,

  showMapOnNewRequest: true,
  showPathOnNewRequest: false,
  requestRejectConfirmation: true,
  vibrateOnNewRequest: false,
  displayPassengerTripCount: true,
  disableNewJobs: false,
  endTripConfirmation: true,
  onTripSwipButton: false,
  tripCompleteButtonColor: false,
  /** The fare is worked out and shown while the trip runs. */
  onTripPricing: false,
  onTripMapFit: false,
  showDriverIconOnTrip: true,
  showTripCountOnTrip: true,
  showLuggaggeOnTrip: true,
  callOnSOS: false,
  sosPhoneNumber: '',
  /** Shared trips and emergency calls carry a link that follows the driver. */
  liveTraceUrlEnabled: true,
  parcelReturnEnable: false,
  /** A photo or a signature proves a delivery; otherwise it takes both and a note. */
  parcelImageOptional: true,

  payment_gateway_type: [PAYMENT_CASH] as PaymentOptions<number>,
  payment_gateway_id: [PAYMENT_CASH] as PaymentOptions<number>,
  payment_gateway_names: [] as PaymentOptions<string>,
  /** Has no effect: a top-up starts with the first of the payment options. */
  defaultWalletPaymentMode: 0,
  withdrawEnabled: true,
  displayPaymentMessage: false,

  showCallOnHelp: false,
  helpNumber: '',
}
