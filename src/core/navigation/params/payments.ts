import type { Id } from '#/base/ids'
import type { PaymentStatus } from '#/config/codes/Constants'
import type { gatewayPages } from '#/config/codes/paymentCodes'

export type PageParams = {
  title?: string
  /** The amount as the driver typed it. */
  amount: string
  /**
   * Called at the end. Without a `transaction_id` no payment was begun. Without a `status` the driver did not wait for
   * the result, and will read it in his wallet.
   */
  onPaymentDone?: (status: PaymentStatus | undefined, transaction_id?: string) => void
  extraData?: { selectedNetwork?: string }
  walletId?: Id
}

/** The company's account at the gateway, for card payments with 3-D Secure. */
export type FacConfig = {
  sale_url: string
  currency_code: string
  merchant_response_url: string
  power_tranz_id: string
  power_tranz_password: string
  host: string
}

/** These screens do not close by themselves: `paymentDone` must do it, with the `routeKey`. */
type CardPayment = Pick<PageParams, 'title' | 'amount'> & {
  card_number: string
  /** "MM/YYYY" */
  expiry: string
  paymentDone: (status: PaymentStatus | undefined, routeKey: string, transaction_id?: string) => void
}

/**
 * How the driver has left a gateway's page. "returned": the page led him back. "finished": he says that he has finished
 * there. "broken off": he closed it before its end. "unseen": he closed it, but the payment may have been complete by
 * then.
 */
export type WayBack = 'returned' | 'finished' | 'unseen' | 'broken off'

/** A gateway's page without a result of its own. The code that opened it finds out how the payment went. */
type Visit = { title?: string; url: string; onBack?: (way: WayBack) => void }

export type PaymentsParams = Record<keyof typeof gatewayPages, PageParams> & {
  PaymentWebViewAsiaHawala: PageParams
  PaymentWebViewPayGatePayVault: PageParams & {
    url: string
    post_data?: string
    callback_url?: string
    pay_request_id?: string
    transaction_id: string
    /** The newest entries of the wallet's history from before this payment. */
    knownEntries?: string[]
  }
  PaymentWebViewFAC3DS: CardPayment & { config: FacConfig; cardHolder: string }
  PaymentWebViewFiserv: CardPayment & { cvv: string }
  PaymentWebViewSenangpay: { title?: string; onPaymentDone?: () => void }
  PaystackRecurringWebViewCardVerification: Visit
  GatewayPage: Visit & { returnUrl: string }
}
