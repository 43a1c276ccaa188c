import type { Id } from '#/base/ids'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import {
  AROUND,
  data,
  messageAndCode,
  messageOnly,
  operation,
  params,
  promised,
} from '#/net/request/operation'
import { cardSdk, initCardSdk } from '#/platform/cardSdk/cardSdk'

type Payment = { user_id?: Id; amount: string; currency: string }

const stripe = (path: string) => ({ baseUrl: ApiEndpoints.BASE_URL_PAYMENT, endPoint: `v3/stripe/${path}` })

/** The platform's side of the driver's Stripe cards. */
export const StripeCardApi = {
  getConfig: promised({
    ...stripe('config'),
    method: 'get',
    send: () => ({}),
    answer: data<{ stripe_key?: string; client_secret?: string } | undefined>,
  }),
  getCardLists: promised({
    ...stripe('cardlist'),
    send: () => ({}),
    answer: data<{ Card?: { id: string; last4?: Id }[] } | undefined>,
  }),
  /**
   * Adds a card that already has a token. The application does not use this: it adds the driver's cards with the secret
   * of `getConfig`.
   */
  addCard: operation({
    ...stripe('addcard'),
    send: (token: string) => ({ token }),
    answer: data,
    failure: messageOnly,
    spinner: AROUND,
  }),
  deleteCard: promised({ ...stripe('deletecard'), send: (card_id?: Id) => ({ card_id }), answer: data }),
  makeWalletPayment: operation({
    ...stripe('wallet_payment'),
    send: params<Payment & { card_id?: Id }>,
    answer: data,
    failure: messageAndCode,
  }),
  getP24PaymentClientSecret: promised({
    ...stripe('p24token'),
    send: params<Payment & { transaction_id: string }>,
    answer: data<{ client_secret?: string } | undefined>,
  }),
}

export async function setUpCardSdk(): Promise<void> {
  const config = await StripeCardApi.getConfig()
  if (config?.stripe_key) initCardSdk(config.stripe_key)
}

/**
 * The gateway's client. Sets it up first if the start has not done so, and rejects if the company has no key for it.
 */
export async function readyCardSdk() {
  if (!cardSdk()) await setUpCardSdk()
  return cardSdk() ?? Promise.reject(new Error('The company has no key for the card gateway'))
}
