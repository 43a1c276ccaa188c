/*
 * Describes a sample edition with its names, payment choices and colours, checked against Edition
 * where it is exported.
 */
import { PAYMENT_CASH, PAYMENT_GATEWAY_STRIPE, PAYMENT_GATEWAY_TYPE_OTHER } from '#/config/codes/paymentCodes'
import type { Edition } from '#/config/edition/Edition'

/**
 * The three payment arrays go by position: index 1 joins PAYMENT_GATEWAY_TYPE_OTHER,
 * PAYMENT_GATEWAY_STRIPE and the key 'CreditorDebitcard', so they must keep equal lengths.
 */
export default {
  config: {
    appDisplayName: 'Sample Driver',
    androidPackageName: 'app.sampletaxi.driver',
    payment_gateway_type: [PAYMENT_CASH, PAYMENT_GATEWAY_TYPE_OTHER],
    payment_gateway_id: [PAYMENT_CASH, PAYMENT_GATEWAY_STRIPE],
    payment_gateway_names: [{ key: 'Cash' }, { key: 'CreditorDebitcard' }],
    defaultCountryCode: 'US',
    splashImageSize: { width: 200, height: 200 },
  },
  colours: {
    PrimaryColor700: '#1D4ED8',
    PrimaryColor500: '#1D4ED8',
    PrimaryColor500With10: '#1D4ED825',
    SecondaryColor700: '#15803D',
    SecondaryColor500: '#15803D',
    SecondaryColor500With10: '#15803D25',
  },
} satisfies Edition
