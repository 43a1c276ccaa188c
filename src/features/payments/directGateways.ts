// Gateways that have neither stored cards nor a route of their own: mobile money, and the bank transfer of the card
// gateway.

import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { readyCardSdk, StripeCardApi } from '#/net/clients/StripeCardApi'
import { NoAnswer } from '#/net/request/answerOf'
import type { PaymentAnswer } from '#/platform/cardSdk/CardClient'
import { returnPage } from '#/platform/returnPage'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { beforePaying, recordTopUp } from './PaymentEntry'
import { askPayments, messageOf, type Outcome, payer, statusOf, type Visit, wait } from './paymentService'

type DirectGateway = {
  /** Whether the provider knows the driver's phone number. If this is missing, any number can pay. */
  isVerified?(): Promise<boolean>
  /** In milliseconds. The call may take this long, because the driver may have to confirm on his phone. */
  timeLimit?: number
  /** The driver pays on his bank's page, which `pay` opens. */
  isPaidThere?: true
  pay(amount: string, transaction_id: string, visit: Visit): Promise<Outcome>
  /** Asks the server how a payment with this id went. If this is missing, only the wallet's history can tell. */
  confirm?(transaction_id: string): Promise<PaymentStatus>
  /** Pays a withdrawal out to the driver's phone number, once the wallet has been debited under the same id. */
  payOut?(withdrawal: Pick<RunningPayment, 'transaction_id' | 'payout'>): Promise<unknown>
  /** Asks the provider to look at a payment again. The answer shows in the wallet, not here. Nothing calls this. */
  verifyPayment?(reference: string): Promise<unknown>
}

function statusOfIntent({ error, paymentIntent }: PaymentAnswer): PaymentStatus {
  if (error) showErrorToast(error.message)
  if (error || !paymentIntent) return PAYMENT_STATUS_FAILED
  const status = paymentIntent.status?.toLowerCase() ?? 'succeeded'
  if (status === 'succeeded') return PAYMENT_STATUS_SUCCESS
  return status === 'processing' ? PAYMENT_STATUS_PENDING : PAYMENT_STATUS_FAILED
}

async function addMoneyStripe24(amount: string, _: string, visit: Visit): Promise<Outcome> {
  const transaction_id = await recordTopUp(Number(amount))
  const { id: user_id, email, currency } = payer()
  const payment = { user_id, amount, currency: currency.toLowerCase(), transaction_id }
  const intent = await StripeCardApi.getP24PaymentClientSecret(payment).catch(failure =>
    showErrorToast(messageOf(failure)),
  )
  if (!intent?.client_secret) return PAYMENT_STATUS_FAILED
  const sdk = await beforePaying(readyCardSdk())
  visit.begin()
  const returnUrl = returnPage()
  const answer = await sdk.confirmPayment(intent.client_secret, {
    type: 'P24',
    billingDetails: { email },
    returnUrl,
  })
  if (answer.error || !answer.bankPage) return statusOfIntent(answer)
  const hasReturned = await visit.show(answer.bankPage, returnUrl)
  // An error here means that the question failed, not the payment.
  const { paymentIntent } = await sdk.retrievePayment(intent.client_secret).catch((): PaymentAnswer => ({}))
  if (!paymentIntent) throw new NoAnswer()
  // The bank has not decided yet.
  if (paymentIntent.status === 'requires_action') return hasReturned ? 'unsettled' : 'left'
  return statusOfIntent({ paymentIntent })
}

/** In milliseconds. Safaricom cannot say earlier how a payment went. */
const SAFARICOM_DELAY = 5000

const MOBILE_MONEY_LIMIT = 180_000
const CGRATE_LIMIT = 35_000

/** The gateways by their ids. If a payment rejects, it has failed, except with `NoAnswer`: then nobody knows yet. */
export const directGateways: { readonly [id: number]: DirectGateway | undefined } = {
  [codes.PAYMENT_GATEWAY_MOBILE_MONEY]: {
    async isVerified() {
      const { phone_number, dial_code } = payer()
      return (await askPayments('get v3/pegpay/validatephone', { phone_number, dial_code })).verified === 'Y'
    },
    timeLimit: MOBILE_MONEY_LIMIT,
    async pay(amount) {
      const charge = { user_id: payer().id, amount }
      return statusOf(await askPayments('post v3/pegpay/pegpay_wallet_payment', charge, MOBILE_MONEY_LIMIT))
    },
  },
  [codes.PAYMENT_GATEWAY_SAFARICOM]: {
    async pay(amount, transaction_id) {
      await recordTopUp(Number(amount), undefined, transaction_id)
      await askPayments('post v3/safari/payment', { transaction_id, amount, mobile: payer().mobile })
      await wait(SAFARICOM_DELAY)
      return 'unsettled'
    },
    confirm: async transaction_id => statusOf(await askPayments('post v3/safari/view', { transaction_id })),
    async payOut({ transaction_id, payout: amount }) {
      const { mobile, first_name: name } = payer()
      await askPayments('post v3/safari/withdraw', { transaction_id, amount, mobile, name })
      await wait(SAFARICOM_DELAY)
    },
  },
  [codes.PAYMENT_GATEWAY_CGRATE]: {
    timeLimit: CGRATE_LIMIT,
    async pay(amount) {
      const charge = { reference: await recordTopUp(Number(amount)), amount, mobile: payer().mobile }
      return statusOf(await askPayments('post v3/c_grate/payment', charge, CGRATE_LIMIT))
    },
    verifyPayment: reference => askPayments('post v3/c_grate/verify_payment', { reference }),
  },
  [codes.PAYMENT_GATEWAY_ASIA_HAWALA]: {
    async pay(typed) {
      const amount = Number(typed)
      await askPayments('post v3/asia_hawala/payment', { amount, transaction_id: await recordTopUp(amount) })
      return PAYMENT_STATUS_SUCCESS
    },
  },
  [codes.PAYMENT_GATEWAY_STRIPE_P24]: { isPaidThere: true, pay: addMoneyStripe24 },
}
