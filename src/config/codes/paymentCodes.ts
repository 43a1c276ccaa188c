import type { Id } from '#/base/ids'

/** Cash. The same number serves as gateway type, as gateway id and as the payment mode of a job. */
export const PAYMENT_CASH = 1

// How the application pays through a gateway.
export const PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED = 2
export const PAYMENT_GATEWAY_TYPE_NATIVE = 3
export const PAYMENT_GATEWAY_TYPE_OTHER = 4

// How a rider pays for a job, beside `PAYMENT_CASH`.
export const PAYMENT_ONLINE_PAYMENT = 2
export const PAYMENT_WALLET = 3

/** Whether a job has a wallet, which may pay a part of the fare. Some records have 0 if there is none. */
export const isWallet = (walletId: Id | null | undefined): boolean => !!walletId && Number(walletId) !== 0

export const PAYMENT_GATEWAY_STRIPE = 4
export const PAYMENT_GATEWAY_SENANGPAY = 5
export const PAYMENT_GATEWAY_PAY_GATE = 6
export const PAYMENT_GATEWAY_MOL_PAY = 7
export const PAYMENT_GATEWAY_DRAGON_PAY = 8
export const PAYMENT_GATEWAY_AMBANK = 9
export const PAYMENT_GATEWAY_MOBILE_MONEY = 10
export const PAYMENT_GATEWAY_TOUCH_N_GO = 11
export const PAYMENT_GATEWAY_PESA_PAL = 12
export const PAYMENT_GATEWAY_PAY_U = 13
export const PAYMENT_GATEWAY_FLUTTER_WAVE = 14
export const PAYMENT_GATEWAY_PAYSTACK = 15
export const PAYMENT_GATEWAY_PAY_GATE_PAYHOST = 16
export const PAYMENT_GATEWAY_PAY_GATE_VAULT = 17
export const PAYMENT_GATEWAY_HESAB = 18
export const PAYMENT_GATEWAY_CXPAY = 19
export const PAYMENT_GATEWAY_GREENPAY = 20
export const PAYMENT_GATEWAY_PAYPAL = 21
export const PAYMENT_GATEWAY_STRIPE_P24 = 22
export const PAYMENT_GATEWAY_THE_TELLER = 23
export const PAYMENT_GATEWAY_SAFARICOM = 24
export const PAYMENT_GATEWAY_PAYSTACK_RECURRING = 25
export const PAYMENT_GATEWAY_FAC = 26
export const PAYMENT_GATEWAY_MOBILE_MONEY_GHANA = 27
export const PAYMENT_GATEWAY_ASIA_HAWALA = 28
export const PAYMENT_GATEWAY_PAYMENTS_OS = 29
export const PAYMENT_GATEWAY_FLUTTER_WAVE_TOKENIZED = 30
export const PAYMENT_GATEWAY_PAYNOW = 31
export const PAYMENT_GATEWAY_TELEBIRR = 32
export const PAYMENT_GATEWAY_CGRATE = 33
export const PAYMENT_GATEWAY_PAY_U_INDIA = 34
export const PAYMENT_GATEWAY_FASTPAY = 35
export const PAYMENT_GATEWAY_DPO = 36
export const PAYMENT_GATEWAY_FAC_3DS = 37
export const PAYMENT_GATEWAY_FISERV = 38
export const PAYMENT_GATEWAY_TILO_PAY = 39
export const PAYMENT_GATEWAY_RAZORPAY = 40
export const PAYMENT_GATEWAY_BILLPLZ = 41

/**
 * The routes of the screens on which a gateway shows its page, each with the gateway's id. They stand here, because the
 * application needs the routes from its start, but the rest of a gateway only when the driver pays.
 */
export const gatewayPages = {
  PaymentWebViewPayGate: PAYMENT_GATEWAY_PAY_GATE,
  PaymentWebViewDragonPay: PAYMENT_GATEWAY_DRAGON_PAY,
  PaymentWebViewAmbank: PAYMENT_GATEWAY_AMBANK,
  PaymentWebViewTouchNGo: PAYMENT_GATEWAY_TOUCH_N_GO,
  PaymentWebViewPesaPal: PAYMENT_GATEWAY_PESA_PAL,
  PaymentWebViewPayU: PAYMENT_GATEWAY_PAY_U,
  PaymentWebViewFlutterWave: PAYMENT_GATEWAY_FLUTTER_WAVE,
  PaymentWebViewPaystack: PAYMENT_GATEWAY_PAYSTACK,
  PaymentWebViewPayGatePayHost: PAYMENT_GATEWAY_PAY_GATE_PAYHOST,
  PaymentWebViewHesabPay: PAYMENT_GATEWAY_HESAB,
  PaymentWebViewGreenPay: PAYMENT_GATEWAY_GREENPAY,
  PaymentWebViewPayPal: PAYMENT_GATEWAY_PAYPAL,
  PaymentWebViewTheTeller: PAYMENT_GATEWAY_THE_TELLER,
  PaymentWebViewFAC: PAYMENT_GATEWAY_FAC,
  PaymentWebViewFlutterwaveMOMOGhana: PAYMENT_GATEWAY_MOBILE_MONEY_GHANA,
  PaymentWebViewPayNow: PAYMENT_GATEWAY_PAYNOW,
  PaymentWebViewTeleBirr: PAYMENT_GATEWAY_TELEBIRR,
  PaymentWebViewPayUIndia: PAYMENT_GATEWAY_PAY_U_INDIA,
  PaymentWebViewFastPay: PAYMENT_GATEWAY_FASTPAY,
  PaymentWebViewDPO: PAYMENT_GATEWAY_DPO,
  PaymentWebViewTiloPay: PAYMENT_GATEWAY_TILO_PAY,
  PaymentWebViewRazorPay: PAYMENT_GATEWAY_RAZORPAY,
  PaymentWebViewBillPlz: PAYMENT_GATEWAY_BILLPLZ,
}

/** The ways in which a driver can move money. "TopUpCredit" moves it from his cash wallet to his credit wallet. */
export const WalletPaymentType = { TopUpCash: 1, TopUpCredit: 2, Transfer: 3, Withdraw: 4 } as const
export type WalletPaymentType = (typeof WalletPaymentType)[keyof typeof WalletPaymentType]
