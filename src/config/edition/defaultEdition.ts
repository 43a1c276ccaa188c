import { PAYMENT_CASH } from '#/config/codes/paymentCodes'

/** A picture's size in layout units. */
export type Size = { readonly width: number; readonly height: number }

/** An overlay on the home map that the driver can switch on and off. */
export type MapLayerOption = {
  /** 1 for pickup queues, 2 for pricing zones, 3 for surge areas. */
  readonly type: 1 | 2 | 3
  readonly title: string
  readonly active: boolean
}

/** A list with one entry per payment option, or such a list for each company id. */
export type PaymentOptions<Entry> = readonly Entry[] | Readonly<Record<string, readonly Entry[]>>

/** Whether the options are the same for every company. */
export const isList = <Entry>(options: PaymentOptions<Entry>): options is readonly Entry[] =>
  Array.isArray(options)

/** The settings that every edition has, with the values that count if an edition does not set them. */
export const defaultEdition = {
  /** The API key. It is used only as long as the driver's company has no key of its own. */
  uuid: '',
  appDisplayName: '',
  /** The key for updates of the script. Without it the application looks for none. */
  deploymentKey: '',
  /** The application's number in the iOS store; 0 if it is not there. */
  appStoreLinkId: 0,
  /** Addresses of content pages; empty means the server's own page. */
  cms_about_us: '',
  cms_terms: '',
  cms_privacy: '',

  disabledCountrySelection: false,
  /** Number of digits, not counting the country code. */
  minPhoneNumberLength: 7,
  maxPhoneNumberLength: 15,
  /** A mobile number may not begin with a digit of `limit_first_char_mobile_number_array`. */
  limit_first_char_mobile_number: false,
  limit_first_char_mobile_number_array: [] as readonly string[],

  loginWithOTPOnly: false,
  passwordMinLength: 8,
  passwordMaxLength: 15,
  /** If true, a password must have a special character, and the name of an account holder must have none. */
  specialCharValidation: true,
  /** Seconds for which a phone number is blocked after too many failed sign-ins. */
  blockingTime: 300,

  driverRegisterEnabled: true,
  showSkipWhileRegister: true,
  requiredBankDetailWhileRegister: true,
  emailRequired: false,
  addressOptional: false,
  openFrontCamera: false,
  /** Where the driver may take photos from: 1 is the camera, 2 the gallery. */
  mediaOption: [1, 2] as readonly number[],
  disabledEditProfile: false,
  disabledEditDocument: false,
  editMobileNumber: false,

  showAccountHolderName: true,
  disabledEditBankDetails: false,

  /** If true, the splash shows the picture `ic_splash`, and otherwise the logo on a plain background. */
  showSplashImage: false,
  gifSplash: false,
  showSplashLogo: false,
  splashImageSize: { width: 150, height: 150 } as Size,
  showImageInIntro: true,
  /** The size of the logo that `showLogoInIntro` puts in place of the introduction's pictures. */
  introImageSize: { width: 150, height: 150 } as Size,
  showDescriptionTextIntro: true,

  dateFormat: 'ddd, MMM DD',
  timeFormat: 'hh:mm A',

  /** If true, the driver always goes online for all services, and cannot choose among them. */
  checkAllServiceForOnline: false,
  showSelectServiceTypeToolTip: true,
  /** If true, the driver can hide the lower panel of the taxi home, and maps keep the look of their provider. */
  customTaxiHome: false,
  /** Empty means all layers. */
  mapLayerOptions: [] as readonly MapLayerOption[],
  /**
   * The search for a place asks the server each time the driver has typed this many more letters; 0 means at every
   * change.
   */
  placeApiCharCount: 0,
  enableDestinationOnStreetPickup: true,
  /** If true, a street pickup offers all active vehicle types, and otherwise only the default ones. */
  vehicleTypeSelectionForStreetPickUp: true,
  /** If true, calls to riders go through a service that hides the phone numbers. */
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
  /** If true, the fare is calculated and shown while the trip runs. */
  onTripPricing: false,
  onTripMapFit: false,
  showDriverIconOnTrip: true,
  showTripCountOnTrip: true,
  showLuggaggeOnTrip: true,
  callOnSOS: false,
  sosPhoneNumber: '',
  /** If true, shared trips and emergency messages contain a link that shows where the driver is. */
  liveTraceUrlEnabled: true,
  parcelReturnEnable: false,
  /** If true, a photo or a signature is enough as proof of a delivery. Otherwise it needs both, and a note. */
  parcelImageOptional: true,

  payment_gateway_type: [PAYMENT_CASH] as PaymentOptions<number>,
  payment_gateway_id: [PAYMENT_CASH] as PaymentOptions<number>,
  payment_gateway_names: [] as PaymentOptions<string>,
  /** Not used: a top-up always starts with the first payment option. */
  defaultWalletPaymentMode: 0,
  withdrawEnabled: true,
  displayPaymentMessage: false,

  showCallOnHelp: false,
  helpNumber: '',
}
