// A payment outlives its reply, its screen and the page: the connection may break while a bank asks the driver on his
// phone, and the phone may drop the application while he is in that of his bank. So each payment is kept here until the
// server has called it paid or failed, and the driver has read that. Another may have signed in meanwhile.

import { isSameId } from '#/base/ids'
import { PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING, type PaymentStatus } from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'
import { hundredths } from '#/rules/amounts'
import { payer } from './paymentService'

const kept = () => store.getState().session.running_payments ?? []

const keep = (payments: RunningPayment[]) => store.dispatch(setSessionField('running_payments', payments))

const allBut = (id: string) => kept().filter(({ transaction_id }) => transaction_id !== id)

const find = (id?: string) => kept().find(({ transaction_id }) => transaction_id === id)

/** Those of the driver who is signed in. Nobody else may hear of them, or have them asked about in his wallet. */
export const ownPayments = () => kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))

export const ownPayment = (id: string) => ownPayments().find(({ transaction_id }) => transaction_id === id)

/** Keeps a payment from the moment at which money may move, by the clock that dates the wallet's history. */
export function keepPayment(payment: RunningPayment): RunningPayment {
  const type = WalletPaymentType.TopUpCash
  const owned = { type, startedAt: serverTime(), ...payment, driver_id: payer().id }
  keep([...allBut(payment.transaction_id), owned])
  return owned
}

export function forgetPayment({ transaction_id }: RunningPayment): void {
  keep(allBut(transaction_id))
}

export function amendPayment({ transaction_id }: RunningPayment, change: Partial<RunningPayment>): void {
  keep(
    kept().map(payment => (payment.transaction_id === transaction_id ? { ...payment, ...change } : payment)),
  )
}

/** Takes the next step of a payout, and says whether it was this caller's to take: two may ask about one payment. */
export function takePayoutStep(
  payment: RunningPayment,
  from: RunningPayment['payoutStep'],
  payoutStep: RunningPayment['payoutStep'],
): boolean {
  const isNext = find(payment.transaction_id)?.payoutStep === from
  if (isNext) amendPayment(payment, { payoutStep })
  return isNext
}

/** An entry of the history belongs to one payment: the driver's others of its amount may not take it for theirs. */
function claimEntry(payment: RunningPayment, result: PaymentStatus, entry?: string): void {
  const { type, amount, startedAt = 0 } = payment
  for (const other of allBut(payment.transaction_id)) {
    const { knownEntries, laterResults = [] } = other
    const isAlike = other.type === type && hundredths(other.amount) === hundredths(amount)
    if (!knownEntries || !isAlike || !isSameId(other.driver_id, payment.driver_id)) continue
    if (entry) amendPayment(other, { knownEntries: [...knownEntries, entry] })
    else if (startedAt > (other.startedAt ?? 0))
      amendPayment(other, { laterResults: [...laterResults, result] })
  }
}

/** A request to the company needs no more than to be taken: its money comes by another way. */
export const isLastWord = ({ isCash }: RunningPayment, status: PaymentStatus) =>
  status !== PAYMENT_STATUS_PENDING || !!isCash

/** Whether a status is no news. "Pending" is news of a request, which was taken, and to one who has read nothing yet. */
export const isTold = ({ told, isCash }: RunningPayment, status: PaymentStatus) =>
  status === PAYMENT_STATUS_PENDING ? !!told && !isCash : status === told

/** Keeps the server's last word on a payment until the driver has read it. */
export function noteStatus(payment: RunningPayment, status: PaymentStatus, entry?: string): void {
  const now = find(payment.transaction_id)
  // The reply and a question about it may both bring the word. One entry is claimed once.
  if (!now || now.result || !isLastWord(payment, status)) return
  claimEntry(now, status, entry)
  if (isTold(now, status)) forgetPayment(payment)
  else amendPayment(payment, { result: status })
}

/** The driver has read a result. One that was not the server's last word may change, or has changed before his eyes. */
export function noteRead(read: { transaction_id?: string; paymentStatus: PaymentStatus }): void {
  const payment = find(read.transaction_id)
  if (payment?.result === read.paymentStatus) forgetPayment(payment)
  // Of one that cannot be asked about he has learnt nothing: he is asked himself, before he pays again.
  else if (payment && canBeAsked(payment)) amendPayment(payment, { told: read.paymentStatus })
}

/** The driver says that he has not made a payment: he is asked no more about it, and only its success is news. */
export function noteUnpaid(payment: RunningPayment): void {
  const isKnown = find(payment.transaction_id)?.result === PAYMENT_STATUS_FAILED
  if (isKnown) forgetPayment(payment)
  else amendPayment(payment, { told: PAYMENT_STATUS_FAILED, openUntil: serverTime() })
}

/** Whether the server can tell how a payment went. Without a call of its gateway, and for a debit, only the history can. */
export const canBeAsked = ({ route, gateway, payoutStep, knownEntries }: RunningPayment) =>
  !!(knownEntries || route || (gateway && payoutStep !== 'debit'))
