// A payment outlives its reply, its screen and the page: the connection may break while a bank asks the driver on his
// phone, and the phone may drop the application while he is in that of his bank. So each payment is kept here until the
// server has called it paid or failed, and the driver has read that. Another may have signed in meanwhile.
//
// Two fields say how it stands: where it is, and what the driver knows of it. The two tables below say what each event makes
// of them, and what he reads. What his next press on DONE leads to stands in the table of `runningPayments.test.ts`.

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

/** What each event makes of a payment. One that is over and no news to him is forgotten. */
const EVENTS = {
  'he goes to the gateway': { place: 'gateway' },
  'the gateway has led him back': { place: 'back' },
  'he is gone from the gateway': { place: 'left' },
  'the server has decided': { place: 'over' },
  'he reads "pending"': { knows: 'pending', told: PENDING },
  'he reads "failed"': { knows: 'failed', told: FAILED },
  // So he has not paid this one. If he reads "failed" after he has paid another, he pays a third time.
  'he pays anew': { knows: 'unpaid', told: FAILED },
} satisfies Record<string, Partial<State>>

/** What he reads of what the server says, by what he knows. */
const NEWS: Record<State['knows'], PaymentStatus[]> = {
  nothing: [SUCCESS, PENDING, FAILED],
  pending: [SUCCESS, FAILED],
  failed: [SUCCESS],
  unpaid: [SUCCESS],
}

/** A request to the company needs no more than to be taken: its money comes by another way. */
const isLastWord = ({ isCash }: RunningPayment, status: PaymentStatus) => status !== PENDING || !!isCash

/**
 * Until the gateway has led him back, nobody knows whether he has paid there. Then only a proof is news, and one against
 * him has ended the payment.
 */
export const isNews = (payment: RunningPayment, status: PaymentStatus) =>
  payment.place === 'left'
    ? status === SUCCESS
    : NEWS[payment.knows].includes(status) || (status === PENDING && isLastWord(payment, status))

/** Whether he takes a payment for failed already, by what he has read or done. */
export const isGivenUp = ({ knows }: RunningPayment) => !NEWS[knows].includes(FAILED)

/** Milliseconds that a bank may need, whatever stands between it and us. */
export const BANK_TIME = 180_000
/** Milliseconds after which a gateway's page takes no more money, if the driver has left it without our seeing it. */
const LONGEST_VISIT = 15 * 60_000

const kept = () => store.getState().session.running_payments ?? []

const keep = (payments: RunningPayment[]) => store.dispatch(setSessionField('running_payments', payments))

const allBut = (id: string) => kept().filter(({ transaction_id }) => transaction_id !== id)

const find = (id?: string) => kept().find(({ transaction_id }) => transaction_id === id)

/** Whether he is gone from its gateway, and nobody has seen that lead him back. */
export const isLeft = (id?: string) => find(id)?.place === 'left'

/** Those of the driver who is signed in. Nobody else may hear of them, or have them asked about in his wallet. */
export const ownPayments = () => kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))

export const ownPayment = (id: string) => ownPayments().find(({ transaction_id }) => transaction_id === id)

type Begun = Pick<RunningPayment, 'transaction_id' | 'amount'> & Partial<RunningPayment>

/** Keeps a payment from the moment at which money may move, by the clock that dates the wallet's history. */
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

/** A bank's time begins once the driver is back from it, however long he was there. */
export const noteBack = (payment: RunningPayment, isLedBack: boolean, backAt = serverTime()) =>
  note(payment, isLedBack ? 'the gateway has led him back' : 'he is gone from the gateway', {
    openUntil: backAt + BANK_TIME,
  })

/** To be called where the driver has his wallet or a form before him: he is at no gateway, and has lost its page. */
export function noteLostPages(): void {
  for (const payment of ownPayments())
    if (payment.place === 'gateway')
      noteBack(payment, false, Math.min(serverTime(), payment.startedAt + LONGEST_VISIT))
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
  const { type, amount, startedAt } = payment
  for (const other of allBut(payment.transaction_id)) {
    const { knownEntries, laterResults = [] } = other
    const isAlike = other.type === type && hundredths(other.amount) === hundredths(amount)
    if (!knownEntries || !isAlike || !isSameId(other.driver_id, payment.driver_id)) continue
    if (entry) amendPayment(other, { knownEntries: [...knownEntries, entry] })
    else if (startedAt > other.startedAt) amendPayment(other, { laterResults: [...laterResults, result] })
  }
}

/** Keeps the server's last word on a payment until the driver has read it. Says whether it was that. */
export function noteStatus(payment: RunningPayment, result: PaymentStatus, entry?: string): boolean {
  if (!isLastWord(payment, result)) return false
  const now = find(payment.transaction_id)
  // The reply and a question about it may both bring the word. One entry is claimed once.
  if (!now || now.result) return true
  claimEntry(now, result, entry)
  note(now, 'the server has decided', { result })
  return true
}

/** The driver has read a result. One that was not the server's last word may change, or has changed before his eyes. */
export function noteRead(read: { transaction_id?: string; paymentStatus: PaymentStatus }): void {
  const payment = find(read.transaction_id)
  if (payment?.result === read.paymentStatus) forgetPayment(payment)
  // Of one that cannot be asked about he has learnt nothing: he is asked himself, before he pays again.
  else if (payment && canBeAsked(payment))
    note(payment, read.paymentStatus === PENDING ? 'he reads "pending"' : 'he reads "failed"')
}

/** Whether the server can tell how a payment went. Without a call of its gateway, and for a debit, only the history can. */
export const canBeAsked = ({ route, gateway, payoutStep, knownEntries }: RunningPayment) =>
  !!(knownEntries || route || (gateway && payoutStep !== 'debit'))
