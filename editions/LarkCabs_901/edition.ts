import { PAYMENT_CASH, PAYMENT_GATEWAY_STRIPE, PAYMENT_GATEWAY_TYPE_OTHER } from '#/config/codes/paymentCodes'
import type { Edition } from '#/config/edition/Edition'

/** A second sample, in which all is on that a driver's trip can have and most companies do without. */
export default {
  config: {
    appDisplayName: 'Lark Driver',
    androidPackageName: 'app.larkcabs.driver',
    payment_gateway_type: [PAYMENT_CASH, PAYMENT_GATEWAY_TYPE_OTHER],
    payment_gateway_id: [PAYMENT_CASH, PAYMENT_GATEWAY_STRIPE],
    payment_gateway_names: [{ key: 'Cash' }, { key: 'CreditorDebitcard' }],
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
    SecondaryColor500With10: '#15803D25',
  },
} satisfies Edition
