/*
 * Gives every payment route the same row, so the shared screen registers one loader and its script
 * is fetched once for all gateways.
 */
import { gatewayPages } from '#/config/codes/paymentCodes'
import type { PaymentsParams } from '#/core/navigation/params/payments'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes } from './Route'

/** All gateways share one screen. It finds the gateway's settings by the route's name. */
const page = {
  screen: onDemand(
    async () => (await import('#/features/payments/PaymentPage/PaymentWebViewScreen')).PaymentWebViewScreen,
  ),
  ...noGesture,
}

/**
 * `Object.fromEntries` forgets the exact names, so the table below has to restore them with a
 * cast.
 */
const pages = Object.fromEntries(Object.keys(gatewayPages).map(route => [route, page]))

export const paymentsRoutes: Routes<PaymentsParams> = {
  ...(pages as Record<keyof typeof gatewayPages, typeof page>),
  PaymentWebViewSenangpay: page,
  PaymentWebViewPayGatePayVault: page,
  PaymentWebViewFAC3DS: page,
  PaymentWebViewAsiaHawala: page,
  PaymentWebViewFiserv: page,
  PaystackRecurringWebViewCardVerification: page,
  GatewayPage: page,
}
