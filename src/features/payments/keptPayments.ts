// A payment may go on after its reply was lost, its screen has closed or the page has ended: the connection may break
// while a bank asks the driver on his phone, and the phone may end this application while he uses that of his bank. So
// each payment is kept here until the server has called it paid or failed, and the driver has read that. Meanwhile
// another driver may have signed in.
//
// Two fields say how a payment stands: `place`, where it is, and `knows`, what the driver has read of it. The tables
// below say how each event changes them, and what the driver reads next. What happens if he presses DONE again is in
// the table of `runningPayments.test.ts`.

import { isSameId } from '#/base/ids'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  type PaymentStatus,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'
import { hundredths } from '#/rules/amounts'
import { payer } from './paymentService'

type State = Pick<RunningPayment, 'place' | 'knows' | 'told'>

/** How each event changes a payment. A payment that is over is forgotten once the driver has nothing new to read. */
const EVENTS = {
  'the driver goes to the gateway': { place: 'gateway' },
  'the gateway has led the driver back': { place: 'back' },
  'the driver has left the gateway': { place: 'left' },
  'the server has decided': { place: 'over' },
  'the driver reads "pending"': { knows: 'pending', told: PENDING },
  'the driver reads "failed"': { knows: 'failed', told: FAILED },
  // By paying again the driver shows that he has not paid this one. If he then read "failed" of it, he would pay a
  // third time.
  'the driver pays again': { knows: 'unpaid', told: FAILED },
} satisfies Record<string, Partial<State>>

/** Which of the server's results are news to the driver, by what he has read so far. */
const NEWS: Record<State['knows'], PaymentStatus[]> = {
  nothing: [SUCCESS, PENDING, FAILED],
  pending: [SUCCESS, FAILED],
  failed: [SUCCESS],
  unpaid: [SUCCESS],
}

/**
 * Whether a result is final. A request to the company is done as soon as the company has accepted it: its money comes
 * in another way.
 */
const isLastWord = ({ isCash }: RunningPayment, status: PaymentStatus) => status !== PENDING || !!isCash

/**
 * Whether the driver should read this result. If he has left the gateway and was not led back, nobody knows whether he
 * paid there. Then only a success is news. A proof that he has not paid just ends the payment.
 */
export const isNews = (payment: RunningPayment, status: PaymentStatus) =>
  payment.place === 'left'
    ? status === SUCCESS
    : NEWS[payment.knows].includes(status) || (status === PENDING && isLastWord(payment, status))

/** Whether the driver already believes that a payment has failed, because of what he has read or done. */
export const isGivenUp = ({ knows }: RunningPayment) => !NEWS[knows].includes(FAILED)

/** In milliseconds. A bank may need this long for a payment, whatever happens to the connection. */
export const BANK_TIME = 180_000
/**
 * In milliseconds. After that a gateway's page takes no more money, if the driver has left it without the application
 * seeing it.
 */
const LONGEST_VISIT = 15 * 60_000

const kept = () => store.getState().session.running_payments ?? []

const keep = (payments: RunningPayment[]) => store.dispatch(setSessionField('running_payments', payments))

const allBut = (id: string) => kept().filter(({ transaction_id }) => transaction_id !== id)

const find = (id?: string) => kept().find(({ transaction_id }) => transaction_id === id)

/** Whether the driver has left the gateway, and was not seen to be led back. */
export const isLeft = (id?: string) => find(id)?.place === 'left'

/**
 * The payments of the driver who is signed in. He must not read of another driver's payments, and they cannot be found
 * in his wallet.
 */
export const ownPayments = () => kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))

export const ownPayment = (id: string) => ownPayments().find(({ transaction_id }) => transaction_id === id)

type Begun = Pick<RunningPayment, 'transaction_id' | 'amount'> & Partial<RunningPayment>

/**
 * Keeps a payment from the moment when money may move. The time is the server's, which also dates the wallet's history.
 */
export function keepPayment(payment: Begun): RunningPayment {
  const startedAt = serverTime()
  const first = { place: 'gateway', knows: 'nothing', startedAt, openUntil: startedAt + BANK_TIME } as const
  const owned = { type: WalletPaymentType.TopUpCash, ...first, ...payment, driver_id: payer().id }
  keep([...allBut(payment.transaction_id), owned])
  return owned
}

export function forgetPayment({ transaction_id }: RunningPayment): void {
  keep(allBut(transaction_id))
}

export function amendPayment({ transaction_id }: RunningPayment, change: Partial<RunningPayment>): void {
  keep(
    kept().flatMap(payment => {
      if (payment.transaction_id !== transaction_id) return payment
      const amended = { ...payment, ...change }
      return amended.result && !isNews(amended, amended.result) ? [] : amended
    }),
  )
}

export const note = (payment: RunningPayment, event: keyof typeof EVENTS, change?: Partial<RunningPayment>) =>
  amendPayment(payment, { ...EVENTS[event], ...change })

/** The driver is back from the gateway. The bank's three minutes begin now, however long he was there. */
export const noteBack = (payment: RunningPayment, isLedBack: boolean, backAt = serverTime()) =>
  note(payment, isLedBack ? 'the gateway has led the driver back' : 'the driver has left the gateway', {
    openUntil: backAt + BANK_TIME,
  })

/**
 * Called when the driver has his wallet or a form on screen: then he is at no gateway, and any page of one was lost.
 */
export function noteLostPages(): void {
  for (const payment of ownPayments())
    if (payment.place === 'gateway')
      noteBack(payment, false, Math.min(serverTime(), payment.startedAt + LONGEST_VISIT))
}

/**
 * Takes the next step of a payout. Returns true if this caller has taken it: two may ask about the same payment at
 * once.
 */
export function takePayoutStep(
  payment: RunningPayment,
  from: RunningPayment['payoutStep'],
  payoutStep: RunningPayment['payoutStep'],
): boolean {
  const isNext = find(payment.transaction_id)?.payoutStep === from
  if (isNext) amendPayment(payment, { payoutStep })
  return isNext
}

/**
 * An entry of the history belongs to one payment only. The driver's other payments of the same amount must not take it
 * as theirs.
 */
function claimEntry(payment: RunningPayment, result: PaymentStatus, entry?: string): void {
  const { type, amount, startedAt } = payment
  for (const other of allBut(payment.transaction_id)) {
    const { knownEntries, laterResults = [] } = other
    const isAlike = other.type === type && hundredths(other.amount) === hundredths(amount)
    if (!knownEntries || !isAlike || !isSameId(other.driver_id, payment.driver_id)) continue
    if (entry) amendPayment(other, { knownEntries: [...knownEntries, entry] })
    else if (startedAt > other.startedAt) amendPayment(other, { laterResults: [...laterResults, result] })
  }
}

/** Keeps the server's final result until the driver has read it. Returns false if the result is not final. */
export function noteStatus(payment: RunningPayment, result: PaymentStatus, entry?: string): boolean {
  if (!isLastWord(payment, result)) return false
  const now = find(payment.transaction_id)
  // The result may come twice, by the reply and by a question about the payment. Its entry is claimed only once.
  if (!now || now.result) return true
  claimEntry(now, result, entry)
  note(now, 'the server has decided', { result })
  return true
}

/**
 * The driver has read a result. If that was not the final one, the payment is kept, because its result may still
 * change, or has changed while he read.
 */
export function noteRead(read: { transaction_id?: string; paymentStatus: PaymentStatus }): void {
  const payment = find(read.transaction_id)
  if (payment?.result === read.paymentStatus) forgetPayment(payment)
  // If the server cannot be asked about the payment, the driver has learnt nothing. So he is asked himself, before he
  // pays again.
  else if (payment && canBeAsked(payment))
    note(payment, read.paymentStatus === PENDING ? 'the driver reads "pending"' : 'the driver reads "failed"')
}

/**
 * Whether the server can tell how a payment went. If the gateway has no call for that, or the wallet is only being
 * debited, just the history can.
 */
export const canBeAsked = ({ route, gateway, payoutStep, knownEntries }: RunningPayment) =>
  !!(knownEntries || route || (gateway && payoutStep !== 'debit'))
