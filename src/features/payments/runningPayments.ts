// A payment outlives the page: the phone may drop the application while the driver is in that of his bank.

import { isSameId } from '#/base/ids'
import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { confirmPayment, type PaymentRoute } from './pageGateways'
import { payer } from './paymentService'

/** Those that the server never answers for must not pile up. */
const MOST_KEPT = 5

const kept = () => store.getState().session.running_payments ?? []

const keep = (payments: RunningPayment[]) =>
  store.dispatch(setSessionField('running_payments', payments.slice(-MOST_KEPT)))

const allBut = (id: string) => kept().filter(({ transaction_id }) => transaction_id !== id)

export function keepPayment(payment: RunningPayment): void {
  keep([...allBut(payment.transaction_id), { ...payment, driver_id: payer().id }])
}

/** The driver has this result before him. Unless it is a success, banks may still change it. */
export function notePaymentTold({ isOver, ...payment }: RunningPayment, status: PaymentStatus): void {
  if (status === PAYMENT_STATUS_SUCCESS) forgetPayment(payment)
  else keepPayment({ ...payment, told: status })
}

/** The driver has the result of the page before him that he has just left. */
export function noteResultTold(status: PaymentStatus): void {
  for (const payment of kept()) if (payment.isOver) notePaymentTold(payment, status)
}

/** Asks how the kept payments went, and gives the first result that is news to the driver. */
export async function findUntoldResult() {
  for (const payment of kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))) {
    const { told } = payment
    const status = await confirmPayment(payment.route as PaymentRoute, payment).catch(() => undefined)
    if (!status || (status === PAYMENT_STATUS_PENDING && told === PAYMENT_STATUS_PENDING)) continue
    // Of one that he was told had failed, only its success is news.
    if (told !== PAYMENT_STATUS_FAILED || status === PAYMENT_STATUS_SUCCESS) return { payment, status }
    forgetPayment(payment)
  }
  return undefined
}

function forgetPayment({ transaction_id }: RunningPayment): void {
  keep(allBut(transaction_id))
}
