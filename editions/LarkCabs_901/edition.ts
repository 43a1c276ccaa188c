import type { Edition } from '#/config/edition/Edition'
import { languages } from './languages'
import { paymentOptions } from './paymentOptions'

/** A second sample edition. It has all the features of a trip switched on, also those that few companies use. */
export default {
  config: {
    appDisplayName: 'Lark Driver',
    androidPackageName: 'app.larkcabs.driver',
    ...paymentOptions,
    defaultCountryCode: 'US',
    splashImageSize: { width: 200, height: 200 },
    showPathOnNewRequest: true,
    vibrateOnNewRequest: true,
    repeatRequestSound: true,
    onTripSwipButton: true,
    tripCompleteButtonColor: true,
    onTripPricing: true,
    onTripMapFit: true,
    waitingTimerEnabled: true,
    waitingTimerPopupInterval: 60,
    profilePicToolTipVisible: true,
    showIfsc: true,
    showBankAccountType: true,
    editMobileNumber: true,
    showCallOnHelp: true,
    helpNumber: '+12025550199',
    callOnSOS: true,
    sosPhoneNumber: '112',
    showTaxDetailsInFareBreakdown: true,
    parcelImageOptional: false,
    parcelReturnEnable: true,
  },
  colours: {
    PrimaryColor700: '#4E1DD8',
    PrimaryColor500: '#4E1DD8',
    PrimaryColor500With10: '#4E1DD825',
    SecondaryColor700: '#15803D',
    SecondaryColor500: '#15803D',
    SecondaryColor500With10: '#15803D25',
  },
  ...languages,
} satisfies Edition
