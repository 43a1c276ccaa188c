import type { StripeCardElement } from '@stripe/stripe-js'
import { loadStripe } from '@stripe/stripe-js/pure'
import type { CardClient } from './CardClient'

export async function stripeClient(publishableKey: string): Promise<CardClient> {
  const stripe = await loadStripe(publishableKey)
  if (!stripe) throw new Error('The card gateway has not loaded')
  let field: StripeCardElement | undefined
  return {
    mountCardField(element, onChange) {
      const card = stripe
        .elements()
        .create('card', { hidePostalCode: true, style: { base: { fontSize: '17px' } } })
      card.on('change', ({ complete }) => onChange(complete))
      card.mount(element)
      field = card
      return () => card.destroy()
    },
    async confirmSetupIntent(clientSecret, billing_details, onTaken) {
      if (!field) throw new Error('No card field is shown')
      const card = await stripe.createPaymentMethod({ type: 'card', card: field, billing_details })
      if (!card.paymentMethod) return card
      onTaken()
      return stripe.confirmCardSetup(clientSecret, { payment_method: card.paymentMethod.id })
    },
    async confirmPayment(clientSecret, { billingDetails: { email = '' }, returnUrl }) {
      const answer = await stripe.confirmP24Payment(
        clientSecret,
        { payment_method: { billing_details: { email } }, return_url: returnUrl },
        // By default the gateway would replace the whole application by the bank's page, and the driver would go offline.
        { handleActions: false },
      )
      return { ...answer, bankPage: answer.paymentIntent?.next_action?.redirect_to_url?.url ?? undefined }
    },
    retrievePayment: clientSecret => stripe.retrievePaymentIntent(clientSecret),
  }
}
