type BillingDetails = { email?: string; name?: string; phone?: string }

type Intent = { status?: string }

export type PaymentAnswer = { error?: { message?: string }; paymentIntent?: Intent }

/** The card gateway's client on the phone. What is typed into its field never passes through the application. */
export type CardClient = {
  /** Puts the card entry field into an element, and gives the function that takes it away. */
  mountCardField(element: HTMLElement, onChange: (isComplete: boolean) => void): () => void
  /** Saves the card that stands in the field, which may go once `onTaken` has been called. */
  confirmSetupIntent(
    clientSecret: string,
    billingDetails: BillingDetails,
    onTaken: () => void,
  ): Promise<{ error?: { message?: string }; setupIntent?: Intent }>
  /** Begins a Przelewy24 payment. With a `bankPage` the payer must go there, and is sent on to `returnUrl`. */
  confirmPayment(
    clientSecret: string,
    options: { type: 'P24'; billingDetails: BillingDetails; returnUrl: string },
  ): Promise<PaymentAnswer & { bankPage?: string }>
  retrievePayment(clientSecret: string): Promise<PaymentAnswer>
}
