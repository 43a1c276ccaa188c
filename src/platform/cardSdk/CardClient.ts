type BillingDetails = { email?: string; name?: string; phone?: string }

type Intent = { status?: string }

export type PaymentAnswer = { error?: { message?: string }; paymentIntent?: Intent }

/**
 * The card gateway's own code on the phone. The driver types his card into its field, so the application never sees the
 * number.
 */
export type CardClient = {
  /** Puts the card field into an element. Returns a function that removes it. */
  mountCardField(element: HTMLElement, onChange: (isComplete: boolean) => void): () => void
  /** Saves the card typed into the field. The field must stay until `onTaken` has been called. */
  confirmSetupIntent(
    clientSecret: string,
    billingDetails: BillingDetails,
    onTaken: () => void,
  ): Promise<{ error?: { message?: string }; setupIntent?: Intent }>
  /**
   * Begins a Przelewy24 payment. If the answer has a `bankPage`, the driver must pay there; the bank then opens
   * `returnUrl`.
   */
  confirmPayment(
    clientSecret: string,
    options: { type: 'P24'; billingDetails: BillingDetails; returnUrl: string },
  ): Promise<PaymentAnswer & { bankPage?: string }>
  retrievePayment(clientSecret: string): Promise<PaymentAnswer>
}
