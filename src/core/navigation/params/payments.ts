import type { Id } from '#/base/ids'
import type { PaymentStatus } from '#/config/codes/Constants'
import type { gatewayPages } from '#/config/codes/paymentCodes'

export type PageParams = {
  title?: string
  /** As it was typed. */
  amount: string
  /** Without an id it came to no payment. Without a status the driver has gone on, and his wallet will tell him. */
  onPaymentDone?: (status: PaymentStatus | undefined, transaction_id?: string) => void
  extraData?: { selectedNetwork?: string }
  walletId?: Id
}

/** The merchant's account for sales with 3-D Secure. */
export type FacConfig = {
  sale_url: string
  currency_code: string
  merchant_response_url: string
  power_tranz_id: string
  power_tranz_password: string
  host: string
}

/** These pages leave it to their opener to close them. */
type CardPayment = Pick<PageParams, 'title' | 'amount'> & {
  card_number: string
  /** "MM/YYYY" */
  expiry: string
  paymentDone: (status: PaymentStatus | undefined, routeKey: string, transaction_id?: string) => void
}

/** How a visit to a gateway's page has ended. "unseen" is one that may have come to its end without our seeing it. */
export type WayBack = 'returned' | 'unseen' | 'broken off'

/** A gateway's page that is only visited: its opener finds out what came of it. */
type Visit = { title?: string; url: string; onBack?: (way: WayBack) => void }

export type PaymentsParams = Record<keyof typeof gatewayPages, PageParams> & {
  PaymentWebViewAsiaHawala: PageParams
  PaymentWebViewPayGatePayVault: PageParams & {
    url: string
    post_data?: string
    callback_url?: string
    pay_request_id?: string
    transaction_id: string
    /** What the wallet's history held before this payment was recorded. */
    knownEntries?: string[]
  }
  PaymentWebViewFAC3DS: CardPayment & { config: FacConfig; cardHolder: string }
  PaymentWebViewFiserv: CardPayment & { cvv: string }
  PaymentWebViewSenangpay: { title?: string; onPaymentDone?: () => void }
  PaystackRecurringWebViewCardVerification: Visit
  GatewayPage: Visit & { returnUrl: string }
}
