import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
} from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { EnteredCard } from '#/core/navigation/params/wallet'
import { AwsUtils } from '#/platform/AwsUtils'
import type { NativePayment } from '#/platform/nativePayments'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { beforePaying, getTopUpTransactionId, recordTopUp } from './PaymentEntry'
import {
  askPayments,
  askSettings,
  type Call,
  messageOf,
  type Outcome,
  payer,
  statusOf,
  type Visit,
} from './paymentService'

type NativeGateway = {
  /** The server records the top-up only when it charges it. */
  isRecordedLater?: true
  /** Gets what the gateway's screens need besides amount and id. Rejects if that cannot be had. */
  prepare(payment: NativePayment): Promise<object>
  /** Asks the server for the result. If this is missing, the result of the gateway's screens counts. */
  confirm?(result: NativePayment): Promise<Outcome>
}

/** Asks the driver for a card. Returns nothing if he leaves the form. */
const collectCardDetails = (payment_gateway_id: number) =>
  new Promise<EnteredCard | undefined>(onCardAdded =>
    NavigationService.push('AddCard', { payment_gateway_id, onCardAdded }),
  )

const configAt = (call: Call, name: string) =>
  askSettings(call, [name]).catch(failure => {
    showErrorToast(messageOf(failure))
    throw failure
  })

/**
 * For payments that are already made. Here "not paid" only means that the platform has not heard of the payment yet.
 */
const confirmingAt =
  (call: Call) =>
  async ({ transaction_id }: NativePayment): Promise<Outcome> => {
    const reply = await askPayments(call, { transaction_id }).catch(() => ({}))
    const status = statusOf(reply, 'payment_sucess')
    return status === PAYMENT_STATUS_FAILED ? 'unsettled' : status
  }

function contact() {
  const { email, dial_code, phone_number = '' } = payer()
  return { email, dial_code, phone_no: String(phone_number) }
}

const fullName = () => ({ first_name: payer().first_name, last_name: payer().last_name })

const nativeGateways: { readonly [id: number]: NativeGateway | undefined } = {
  [codes.PAYMENT_GATEWAY_MOL_PAY]: {
    prepare: async () => ({ ...fullName(), ...contact() }),
    confirm: confirmingAt('post molpay/view'),
  },
  [codes.PAYMENT_GATEWAY_CXPAY]: {
    isRecordedLater: true,
    async prepare({ selectedPaymentGatewayId }) {
      const card = await collectCardDetails(selectedPaymentGatewayId)
      if (!card) throw new Error('No card was entered')
      const { sdk_key } = await configAt('get api/v3/cxpay/getconfig', 'sdk_key')
      return { sdk_key, card_number: card.cardNo, exp: card.expMonth + card.expYear.slice(-2), cvv: card.cvv }
    },
    async confirm({ amount, transaction_id, encryptedCardData: encrypted_card_data }) {
      const charge = { user_id: payer().id, amount, transaction_id, encrypted_card_data }
      return statusOf(await askPayments('post api/v3/cxpay/wallet_payment', charge), 'payment_success')
    },
  },
  [codes.PAYMENT_GATEWAY_THE_TELLER]: {
    prepare: async () => ({
      ...(await configAt('get v3/theteller/config', 'apiuser')),
      ...fullName(),
      email: payer().email,
      narration: 'Wallet Payment',
    }),
  },
  [codes.PAYMENT_GATEWAY_RAZORPAY]: {
    async prepare({ amount, transaction_id }) {
      const order = await askSettings('get v3/razorpay/razorpayorder', ['order_id'], {
        amount,
        transaction_id,
      })
      return {
        razorOrderId: order.order_id,
        razorAmount: order.amount,
        razorAppKey: order.app_key,
        razorCurrency: order.currency,
        razorTransactionId: order.transaction_id ?? transaction_id,
        ...contact(),
      }
    },
    confirm: confirmingAt('post razorpay/view'),
  },
}

/** Pays in a gateway's own screens. If it rejects, the payment has failed, except with `NoAnswer`: nobody knows yet. */
export async function nativePayment(amount: number, gatewayId: number, visit: Visit): Promise<Outcome> {
  const gateway = nativeGateways[gatewayId]
  const transaction_id = gateway?.isRecordedLater ? getTopUpTransactionId() : await recordTopUp(amount)
  const payment = { amount, transaction_id, selectedPaymentGatewayId: gatewayId }
  visit.expectForm()
  const details = gateway && (await beforePaying(gateway.prepare(payment)))
  visit.begin()
  const result = await AwsUtils.openNativePaymentGateway({ ...details, ...payment }, visit.show)
  if (result.paymentStatus === PAYMENT_STATUS_SUCCESS)
    return gateway?.confirm?.(result) ?? PAYMENT_STATUS_SUCCESS
  return result.paymentStatus === PAYMENT_STATUS_PENDING ? PAYMENT_STATUS_PENDING : 'left'
}
