import { PAYMENT_GATEWAY_STRIPE, PAYMENT_GATEWAY_STRIPE_P24 } from '#/config/codes/paymentCodes'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { getPaymentConstants } from '#/rules/companyOffers'

/** Gives the card gateway's client its key, where the edition offers that gateway. It reports nothing. */
export async function checkForPaymentGatewayInitialization(session: SessionRecord): Promise<void> {
  const { payment_gateway_id: ids = [] } = getPaymentConstants()
  const isOffered = ids.includes(PAYMENT_GATEWAY_STRIPE) || ids.includes(PAYMENT_GATEWAY_STRIPE_P24)
  if (!isOffered || !session.is_logged_in) return
  // What fails now is made up for when a card is first needed.
  await import('#/net/clients/StripeCardApi').then(({ setUpCardSdk }) => setUpCardSdk()).catch(() => {})
}
