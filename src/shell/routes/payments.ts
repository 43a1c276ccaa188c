import type { PaymentsParams } from '#/core/navigation/params/payments'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes } from './Route'

/** One screen serves all gateways: the route's name picks its row. */
const page = {
  screen: onDemand(
    async () => (await import('#/features/payments/PaymentPage/PaymentWebViewScreen')).PaymentWebViewScreen,
  ),
  ...noGesture,
}

export const paymentsRoutes: Routes<PaymentsParams> = {
  PaymentWebViewSenangpay: page,
  PaymentWebViewPayGate: page,
  PaymentWebViewDragonPay: page,
  PaymentWebViewAmbank: page,
  PaymentWebViewTouchNGo: page,
  PaymentWebViewPesaPal: page,
  PaymentWebViewPayU: page,
  PaymentWebViewPayUIndia: page,
  PaymentWebViewFlutterWave: page,
  PaymentWebViewFlutterwaveMOMOGhana: page,
  PaymentWebViewPaystack: page,
  PaymentWebViewPayGatePayHost: page,
  PaymentWebViewHesabPay: page,
  PaymentWebViewPayGatePayVault: page,
  PaymentWebViewGreenPay: page,
  PaymentWebViewTheTeller: page,
  PaymentWebViewFAC: page,
  PaymentWebViewFAC3DS: page,
  PaymentWebViewAsiaHawala: page,
  PaystackRecurringWebViewCardVerification: page,
  PaymentWebViewPayNow: page,
  PaymentWebViewTeleBirr: page,
  PaymentWebViewFastPay: page,
  PaymentWebViewPayPal: page,
  PaymentWebViewDPO: page,
  PaymentWebViewFiserv: page,
  PaymentWebViewTiloPay: page,
  PaymentWebViewRazorPay: page,
  PaymentWebViewBillPlz: page,
  GatewayPage: page,
}
