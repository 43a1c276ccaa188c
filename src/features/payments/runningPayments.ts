// A payment outlives the page: the phone may drop the application while the driver is in that of his bank.
import type { RunningPayment } from '#/app/core/store/SessionRecord'
import { setSessionField, store } from '#/app/core/store/store'
import { isSameId } from '#/base/ids'
import { PAYMENT_STATUS_SUCCESS } from '#/config/codes/Constants'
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

/** The driver has his result before him. */
export function forgetAnsweredPayments(): void {
  if (kept().length > 0) keep(kept().filter(({ stage }) => stage !== 'answered'))
}

/**
 * Asks how the kept payments went, and gives the first result that the driver has yet to hear. Of a payment that he was
 * told had failed, only its success is news.
 */
export async function findUntoldResult() {
  for (const payment of kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))) {
    const status = await confirmPayment(payment.route as PaymentRoute, payment).catch(() => undefined)
    if (!status) continue
    if (payment.stage !== 'doubtful' || status === PAYMENT_STATUS_SUCCESS) return { payment, status }
    forgetPayment(payment)
  }
  return undefined
}

export function forgetPayment({ transaction_id }: RunningPayment): void {
  keep(allBut(transaction_id))
}
