import { PAYMENT_GATEWAY_STRIPE, PAYMENT_GATEWAY_STRIPE_P24 } from '#/config/codes/paymentCodes'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { getPaymentConstants } from '#/rules/companyOffers'

/** Gives the card gateway's client its key, if the edition offers that gateway. No failure is shown. */
export async function checkForPaymentGatewayInitialization(session: SessionRecord): Promise<void> {
  const { payment_gateway_id: ids = [] } = getPaymentConstants()
  const isOffered = ids.includes(PAYMENT_GATEWAY_STRIPE) || ids.includes(PAYMENT_GATEWAY_STRIPE_P24)
  if (!isOffered || !session.is_logged_in) return
  // If this fails, it is tried again when a card is first needed.
  await import('#/net/clients/StripeCardApi').then(({ setUpCardSdk }) => setUpCardSdk()).catch(() => {})
}
