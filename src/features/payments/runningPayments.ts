// A payment outlives its reply, its screen and the page: the connection may break while a bank asks the driver on his
// phone, and the phone may drop the application while he is in that of his bank. So each payment is kept here until the
// server has called it paid or failed, and the driver has read that.

import { isSameId } from '#/base/ids'
import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { NoAnswer } from '#/net/request/answerOf'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { serverTime } from '#/platform/phoneClock'
import { fetchReachability } from '#/platform/reachability'
import { hundredths } from '#/rules/amounts'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { confirmPayment, type PaymentRoute, settlingTimeOf } from './pageGateways'
import { generate_uuid, payer, wait } from './paymentService'
import { type Finding, findInHistory, readKnownEntries } from './walletEntries'

/** What the driver reads of a payment. */
export type PaymentResult = {
  /** Absent when it came to no payment. */
  transaction_id?: string
  type: WalletPaymentType
  paymentStatus: PaymentStatus
  amount: number
  /** It was a request to the company, not a payment. */
  isCash?: boolean
}

/** Milliseconds between two questions while the driver waits for a lost reply, and while he has his wallet open. */
const LOOK_EVERY = 5000
const ASK_EVERY = 10_000

const kept = () => store.getState().session.running_payments ?? []

const keep = (payments: RunningPayment[]) => store.dispatch(setSessionField('running_payments', payments))

const allBut = (id: string) => kept().filter(({ transaction_id }) => transaction_id !== id)

const find = (id?: string) => kept().find(({ transaction_id }) => transaction_id === id)

const ofThisDriver = () => kept().filter(({ driver_id }) => isSameId(driver_id, payer().id))

/** Keeps a payment from the moment at which money may move, by the clock that dates the wallet's history. */
export function keepPayment(payment: RunningPayment): RunningPayment {
  const type = WalletPaymentType.TopUpCash
  const owned = { type, startedAt: serverTime(), ...payment, driver_id: payer().id }
  keep([...allBut(payment.transaction_id), owned])
  return owned
}

const forget = ({ transaction_id }: RunningPayment) => keep(allBut(transaction_id))

function amend({ transaction_id }: RunningPayment, change: Partial<RunningPayment>): void {
  keep(
    kept().map(payment => (payment.transaction_id === transaction_id ? { ...payment, ...change } : payment)),
  )
}

/** An entry of the history belongs to one payment: the others of its amount may not take it for theirs. */
function claimEntry(payment: RunningPayment, result: PaymentStatus, entry?: string): void {
  const { type, amount, startedAt = 0 } = payment
  for (const other of allBut(payment.transaction_id)) {
    const { knownEntries, laterResults = [] } = other
    const isAlike = other.type === type && hundredths(other.amount) === hundredths(amount)
    if (!knownEntries || !isAlike) continue
    if (entry) amend(other, { knownEntries: [...knownEntries, entry] })
    else if (startedAt > (other.startedAt ?? 0)) amend(other, { laterResults: [...laterResults, result] })
  }
}

/** A request to the company needs no more than to be taken: its money comes by another way. */
const isLastWord = ({ isCash }: RunningPayment, status: PaymentStatus) =>
  status !== PAYMENT_STATUS_PENDING || !!isCash

/** Whether a status is no news. A request that was called pending was one of which nobody knew, so "taken" still is. */
const isTold = ({ told, isCash }: RunningPayment, status: PaymentStatus) => status === told && !isCash

/** Keeps what the server says of a payment. Its last word waits until the driver has read it. */
export function noteStatus(payment: RunningPayment, status: PaymentStatus, entry?: string): void {
  if (!isLastWord(payment, status)) return
  claimEntry(payment, status, entry)
  if (isTold(payment, status)) forget(payment)
  else amend(payment, { result: status })
}

/** The driver has read a result. One that was not the server's last word may change, or has changed before his eyes. */
export function noteRead({ transaction_id, paymentStatus }: PaymentResult): void {
  const payment = find(transaction_id)
  if (!payment) return
  const canBeAsked = payment.route || payment.knownEntries
  if (payment.result === paymentStatus || !canBeAsked) forget(payment)
  else amend(payment, { told: paymentStatus })
}

const resultOf = (
  { transaction_id, type = WalletPaymentType.TopUpCash, amount, payout, isCash }: RunningPayment,
  paymentStatus: PaymentStatus,
): PaymentResult => ({ transaction_id, type, paymentStatus, amount: Number(payout ?? amount), isCash })

const askGateway = (route: PaymentRoute, payment: RunningPayment): Promise<Finding | undefined> =>
  confirmPayment(route, payment).then(
    status => ({ status }),
    () => undefined,
  )

/** The server's word on a payment; nothing when it gives none, or one that comes too early to count. */
async function askServer(payment: RunningPayment): Promise<PaymentStatus | undefined> {
  if (payment.result) return payment.result
  const { isConnected } = await fetchReachability()
  if (!isConnected) return undefined
  const route = payment.route as PaymentRoute | undefined
  // Whoever asks here has left the gateway's page, which may only now be telling the platform.
  const openUntil = payment.openUntil ?? serverTime() + (route ? settlingTimeOf(route) : 0)
  if (payment.openUntil === undefined) amend(payment, { openUntil })
  const finding = await (route ? askGateway(route, payment) : findInHistory(payment))
  if (!finding) return undefined
  const { status, entry } = finding
  const isSure = status === PAYMENT_STATUS_SUCCESS || (!!entry && isLastWord(payment, status))
  if (!isSure && serverTime() < openUntil) return undefined
  noteStatus(payment, status, entry)
  return status
}

/** Asks until the call's own time has run out: a bank may need all of it. Gives nothing when he has read it elsewhere. */
async function findOut(
  { transaction_id }: RunningPayment,
  lost: NoAnswer,
): Promise<PaymentResult | undefined> {
  for (;;) {
    const payment = find(transaction_id)
    if (!payment) return undefined
    const isLastLook = serverTime() >= (payment.openUntil ?? 0)
    const status = await askServer(payment)
    // No sheet tells of a transfer.
    if (status === PAYMENT_STATUS_FAILED && payment.type === WalletPaymentType.TopUpCredit)
      showErrorToast(lost.message)
    if (status) return resultOf(payment, status)
    // "Requested" would be a promise.
    if (isLastLook) return { ...resultOf(payment, PAYMENT_STATUS_PENDING), isCash: false }
    await wait(LOOK_EVERY)
  }
}

type Charge = Pick<RunningPayment, 'type' | 'amount' | 'payout' | 'isCash'> & {
  /** Milliseconds that its call may take. */
  timeLimit?: number
}

type Step = () => Promise<PaymentStatus | undefined> | undefined

async function run({ timeLimit = REQUEST_TIMEOUT, ...charge }: Charge, step: Step) {
  const knownEntries = await readKnownEntries()
  const openUntil = serverTime() + timeLimit
  const payment = keepPayment({ ...charge, transaction_id: generate_uuid(), knownEntries, openUntil })
  const conclude = (status: PaymentStatus) => {
    noteStatus(payment, status)
    return resultOf(payment, status)
  }
  try {
    const status = await step()
    if (status) return conclude(status)
    forget(payment)
    return undefined
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) return conclude(PAYMENT_STATUS_FAILED)
    // The toast of the lost reply would contradict the result.
    Snackbar.hide()
    return findOut(payment, failure)
  }
}

/** With the session in which it began, as one that ends leaves its calls without an answer. */
let underWay: { token?: string; result: ReturnType<typeof run> } | undefined

/**
 * Moves money without a page, and gives the result; nothing when a page has taken over, which reports by itself. The form
 * may have closed before the last payment had its result. The driver then gets that one first, as he may only press again
 * because he has heard nothing.
 */
export async function pay(charge: Charge, step: Step): ReturnType<typeof run> {
  const { token } = store.getState().session
  const last = underWay?.token === token ? await underWay?.result : undefined
  const payment = find(last?.transaction_id)
  if (payment && !payment.told && payment.type === charge.type) return last
  underWay = { token, result: run(charge, step) }
  return underWay.result
}

/** What the driver has yet to hear of a payment. Of one that he was told had failed, only its success is news. */
async function findNews(payment: RunningPayment): Promise<PaymentResult | undefined> {
  const status = await askServer(payment)
  if (!status || isTold(payment, status)) return undefined
  const isDoubt = status === PAYMENT_STATUS_PENDING && payment.told === PAYMENT_STATUS_FAILED
  return isDoubt ? undefined : resultOf(payment, status)
}

/** Asks about all payments again and again, and tells the news one by one, until the function that it gives is called. */
export function followPayments(tell: (news: PaymentResult) => Promise<void>): () => void {
  let isFollowed = true
  async function follow(): Promise<void> {
    while (isFollowed) {
      for (const payment of ofThisDriver()) {
        const news = await findNews(payment)
        if (!isFollowed) return
        if (news) await tell(news)
      }
      await wait(ASK_EVERY)
    }
  }
  follow()
  return () => {
    isFollowed = false
  }
}
