/*
 * Keeps the payment choices in one table, a row each for type, code and name, and splits it into
 * three parallel arrays. Because a row is added, moved or removed as a whole, the same index in
 * the three arrays speaks of the same choice. A gateway that can be paid with in two ways has two
 * rows, so its id may occur twice and does not identify a row by itself.
 */
import * as codes from '#/config/codes/paymentCodes'
import type { RowText } from '#/config/edition/EditionRecord'

/**
 * The type tells two rows of one gateway apart: PAYMENT_GATEWAY_RAZORPAY stands once with PAGE and
 * once with NATIVE. Cash belongs to none of these three ways, so its row repeats its own code as
 * the type.
 */
const PAGE = codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED
const NATIVE = codes.PAYMENT_GATEWAY_TYPE_NATIVE
const DIRECT = codes.PAYMENT_GATEWAY_TYPE_OTHER

/** All payment gateways, each in all the ways in which a driver can pay with it. */
const options: [type: number, id: number, name: RowText][] = [
  [codes.PAYMENT_CASH, codes.PAYMENT_CASH, { key: 'Cash' }],
  [DIRECT, codes.PAYMENT_GATEWAY_STRIPE, 'Stripe'],
  [DIRECT, codes.PAYMENT_GATEWAY_SENANGPAY, 'SenangPay'],
  [DIRECT, codes.PAYMENT_GATEWAY_PAY_GATE_VAULT, 'PayGate vault'],
  [DIRECT, codes.PAYMENT_GATEWAY_GREENPAY, 'GreenPay card'],
  [DIRECT, codes.PAYMENT_GATEWAY_PAYSTACK_RECURRING, 'Paystack card'],
  [DIRECT, codes.PAYMENT_GATEWAY_FAC, 'FAC card'],
  [DIRECT, codes.PAYMENT_GATEWAY_PAYMENTS_OS, 'PaymentsOS'],
  [DIRECT, codes.PAYMENT_GATEWAY_FISERV, 'Fiserv'],
  [DIRECT, codes.PAYMENT_GATEWAY_FLUTTER_WAVE_TOKENIZED, 'Flutterwave card'],
  [DIRECT, codes.PAYMENT_GATEWAY_STRIPE_P24, 'Przelewy24'],
  [DIRECT, codes.PAYMENT_GATEWAY_MOBILE_MONEY, 'Mobile Money'],
  [DIRECT, codes.PAYMENT_GATEWAY_SAFARICOM, 'Safaricom'],
  [DIRECT, codes.PAYMENT_GATEWAY_CGRATE, 'CGrate'],
  [DIRECT, codes.PAYMENT_GATEWAY_ASIA_HAWALA, 'Asia Hawala'],
  [PAGE, codes.PAYMENT_GATEWAY_PAY_GATE, 'PayGate'],
  [PAGE, codes.PAYMENT_GATEWAY_DRAGON_PAY, 'DragonPay'],
  [PAGE, codes.PAYMENT_GATEWAY_AMBANK, 'AmBank'],
  [PAGE, codes.PAYMENT_GATEWAY_TOUCH_N_GO, 'TouchNGo'],
  [PAGE, codes.PAYMENT_GATEWAY_PESA_PAL, 'PesaPal'],
  [PAGE, codes.PAYMENT_GATEWAY_PAY_U, 'PayU'],
  [PAGE, codes.PAYMENT_GATEWAY_FLUTTER_WAVE, 'Flutterwave'],
  [PAGE, codes.PAYMENT_GATEWAY_PAYSTACK, 'Paystack'],
  [PAGE, codes.PAYMENT_GATEWAY_PAY_GATE_PAYHOST, 'PayGate PayHost'],
  [PAGE, codes.PAYMENT_GATEWAY_HESAB, 'HesabPay'],
  [PAGE, codes.PAYMENT_GATEWAY_GREENPAY, 'GreenPay'],
  [PAGE, codes.PAYMENT_GATEWAY_PAYPAL, 'PayPal'],
  [PAGE, codes.PAYMENT_GATEWAY_THE_TELLER, 'TheTeller'],
  [PAGE, codes.PAYMENT_GATEWAY_FAC, 'FAC'],
  [PAGE, codes.PAYMENT_GATEWAY_MOBILE_MONEY_GHANA, 'Mobile Money Ghana'],
  [PAGE, codes.PAYMENT_GATEWAY_PAYNOW, 'PayNow'],
  [PAGE, codes.PAYMENT_GATEWAY_TELEBIRR, 'telebirr'],
  [PAGE, codes.PAYMENT_GATEWAY_PAY_U_INDIA, 'PayU India'],
  [PAGE, codes.PAYMENT_GATEWAY_FASTPAY, 'FastPay'],
  [PAGE, codes.PAYMENT_GATEWAY_DPO, 'DPO'],
  [PAGE, codes.PAYMENT_GATEWAY_FAC_3DS, 'FAC 3-D Secure'],
  [PAGE, codes.PAYMENT_GATEWAY_TILO_PAY, 'TiloPay'],
  [PAGE, codes.PAYMENT_GATEWAY_RAZORPAY, 'RazorPay'],
  [PAGE, codes.PAYMENT_GATEWAY_BILLPLZ, 'BillPlz'],
  [NATIVE, codes.PAYMENT_GATEWAY_MOL_PAY, 'MOLPay'],
  [NATIVE, codes.PAYMENT_GATEWAY_CXPAY, 'CXPay'],
  [NATIVE, codes.PAYMENT_GATEWAY_THE_TELLER, 'TheTeller app'],
  [NATIVE, codes.PAYMENT_GATEWAY_RAZORPAY, 'RazorPay app'],
]

/**
 * These arrays are matched by position, so none may be filtered or sorted alone. Index 0 gives
 * PAYMENT_CASH as type and as id, with the name { key: 'Cash' }. A search for PAYMENT_GATEWAY_FAC
 * in the ids finds the 'FAC card' row first, since the DIRECT rows stand before the PAGE rows.
 */
export const paymentOptions = {
  payment_gateway_type: options.map(([type]) => type),
  payment_gateway_id: options.map(([, id]) => id),
  payment_gateway_names: options.map(([, , name]) => name),
}
