// What the server says of a payment, and when the driver hears it. Only a success, a refusal and an entry of the wallet's
// history prove anything: "not paid" may be early, as a bank needs its time.

import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { isRefusal, NoAnswer } from '#/net/request/answerOf'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { serverTime } from '#/platform/phoneClock'
import { fetchReachability } from '#/platform/reachability'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { directGateways } from './directGateways'
import {
  amendPayment,
  forgetPayment,
  isLastWord,
  isTold,
  keepPayment,
  noteStatus,
  ownPayment,
  ownPayments,
  takePayoutStep,
} from './keptPayments'
import { getTopUpTransactionId } from './PaymentEntry'
import { confirmPayment, type PaymentRoute, pageGateways } from './pageGateways'
import { type Outcome, wait } from './paymentService'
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

/** Milliseconds that a bank may need, whatever stands between it and us. */
const BANK_TIME = 180_000
/** Milliseconds between two questions while the driver waits, and while he has his wallet open. */
const LOOK_EVERY = 5000
const ASK_EVERY = 10_000
/** So often is a gateway asked while the driver waits. */
const MOST_LOOKS = 5
/** Milliseconds for which a payment that was called failed may still turn out to be paid. */
const LATEST_SUCCESS = 24 * 60 * 60_000

const resultOf = (
  { transaction_id, type = WalletPaymentType.TopUpCash, amount, payout, isCash }: RunningPayment,
  paymentStatus: PaymentStatus,
): PaymentResult => ({ transaction_id, type, paymentStatus, amount: Number(payout ?? amount), isCash })

/** The word of the gateway's own call; nothing where it has none. */
function askGateway(payment: RunningPayment): Promise<PaymentStatus> | undefined {
  const { route, gateway = 0, transaction_id } = payment
  return route
    ? confirmPayment(route as PaymentRoute, payment)
    : directGateways[gateway]?.confirm?.(transaction_id)
}

async function findWord(payment: RunningPayment): Promise<Finding | undefined> {
  const answer = askGateway(payment)
  if (!answer) return findInHistory(payment)
  const status = await answer
  if (status !== PAYMENT_STATUS_FAILED) return { status }
  // Gateways say the same of what is refused and of what is under way. The wallet's own entry tells these apart.
  const found = await findInHistory(payment)
  return found?.entry && found.status === PAYMENT_STATUS_FAILED ? found : { status }
}

/** Goes on with a payout once the wallet is debited, also after a reload. The debit alone is no payment. */
async function followPayout(payment: RunningPayment): Promise<Finding | undefined> {
  if (payment.payoutStep === 'debit') {
    const debit = await findInHistory(payment)
    if (!debit?.entry || debit.status === PAYMENT_STATUS_FAILED) return debit
    takePayoutStep(payment, 'debit', 'due')
  }
  if (ownPayment(payment.transaction_id) && takePayoutStep(payment, 'due', 'asked'))
    try {
      await directGateways[payment.gateway ?? 0]?.payOut?.(payment)
    } catch (failure) {
      if (isRefusal(failure)) return { status: PAYMENT_STATUS_FAILED, isRefused: true }
      // Only without a connection nothing was sent.
      if (!(failure instanceof NoAnswer)) takePayoutStep(payment, 'asked', 'due')
    }
  const word = await findWord(payment)
  // He has been debited: "failed" would make him withdraw again.
  return word?.entry || word?.status !== PAYMENT_STATUS_FAILED ? word : { status: PAYMENT_STATUS_PENDING }
}

/** What the server says of a payment just now; nothing when nobody answers. Its last word is kept. */
export async function askServer(
  payment: RunningPayment,
): Promise<(Finding & { isFinal: boolean }) | undefined> {
  if (payment.result) return { status: payment.result, isFinal: true }
  const { isConnected } = await fetchReachability()
  if (!isConnected) return undefined
  const askedAt = serverTime()
  // Whoever asks about a gateway's page has left it, and it may only now be telling the platform.
  const { openUntil = askedAt + BANK_TIME } = payment
  amendPayment(payment, { askedAt, openUntil })
  const word = await (payment.payoutStep ? followPayout(payment) : findWord(payment)).catch(() => undefined)
  // What another driver's wallet says is not about this payment.
  if (!word || !ownPayment(payment.transaction_id)) return undefined
  const { status, entry, isRefused } = word
  const isProven = status === PAYMENT_STATUS_SUCCESS || isRefused || (!!entry && isLastWord(payment, status))
  if (isProven) noteStatus(payment, status, entry)
  return { ...word, isFinal: isProven || serverTime() >= openUntil }
}

/** Whether a gateway that says "pending" will soon know more. Others may mean hours. */
const isSoonKnown = ({ route }: RunningPayment) => !route || !!pageGateways[route as PaymentRoute].settlesSoon

/** The result for a driver who waits for it. Gives nothing when he has read it elsewhere, or another has signed in. */
export async function findOut(
  { transaction_id }: Pick<RunningPayment, 'transaction_id'>,
  until = 0,
): Promise<PaymentResult | undefined> {
  for (let looks = 1; ; looks++) {
    const payment = ownPayment(transaction_id)
    if (!payment) return undefined
    const isLastLook = payment.route || payment.gateway ? looks === MOST_LOOKS : serverTime() >= until
    const word = await askServer(payment)
    if (word?.isFinal) return resultOf(payment, word.status)
    // "Requested" would be a promise.
    if (isLastLook || (word?.status === PAYMENT_STATUS_PENDING && !isSoonKnown(payment)))
      return { ...resultOf(payment, PAYMENT_STATUS_PENDING), isCash: false }
    await wait(LOOK_EVERY)
  }
}

type Charge = Pick<RunningPayment, 'type' | 'amount' | 'payout' | 'payoutStep' | 'isCash' | 'gateway'> & {
  /** Milliseconds that its call may take. */
  timeLimit?: number
}

/** Gives nothing when a page has taken over. */
export type Step = (payment: RunningPayment) => Promise<Outcome | undefined> | undefined

async function run(
  { timeLimit = REQUEST_TIMEOUT, ...charge }: Charge,
  knownEntries: string[] | undefined,
  step: Step,
) {
  const hasBank = !charge.isCash && charge.type !== WalletPaymentType.TopUpCredit
  const startedAt = serverTime()
  const until = startedAt + timeLimit
  const openUntil = hasBank ? Math.max(until, startedAt + BANK_TIME) : until
  const transaction_id = getTopUpTransactionId()
  const payment = keepPayment({ ...charge, transaction_id, knownEntries, startedAt, openUntil })
  const conclude = (status: PaymentStatus) => {
    noteStatus(payment, status)
    return resultOf(payment, status)
  }
  try {
    const status = await step(payment)
    if (status === 'unsettled') return findOut(payment, until)
    if (status === 'left') return resultOf(payment, PAYMENT_STATUS_FAILED)
    if (status) return conclude(status)
    forgetPayment(payment)
    return undefined
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) return conclude(PAYMENT_STATUS_FAILED)
    // The toast of the lost reply would contradict the result.
    Snackbar.hide()
    const result = await findOut(payment, until)
    // No sheet tells of a transfer.
    if (result?.paymentStatus === PAYMENT_STATUS_FAILED && charge.type === WalletPaymentType.TopUpCredit)
      showErrorToast(failure.message)
    return result
  }
}

/**
 * Pays, unless the driver has yet to hear of his last payment of that kind: he may only press again because he has heard
 * nothing. Then the press gives him that result and pays no more, even if he has read it elsewhere meanwhile. `onWait` is
 * told for what he waits.
 */
export async function hearLastOrPay(
  type: RunningPayment['type'],
  payNow: () => Promise<PaymentResult | undefined>,
  onWait?: (last: PaymentResult) => void,
): Promise<PaymentResult | undefined> {
  const last = ownPayments().find(payment => payment.type === type && !payment.told)
  if (!last) return payNow()
  if (!last.result) onWait?.(resultOf(last, PAYMENT_STATUS_PENDING))
  return findOut(last, last.openUntil)
}

/** Moves money without a page, and gives the result; nothing when a page has taken over, which reports by itself. */
export async function pay(
  charge: Charge,
  step: Step,
  onWait?: Parameters<typeof hearLastOrPay>[2],
): Promise<PaymentResult | undefined> {
  const knownEntries = await readKnownEntries()
  // Asked last, as nothing may come between it and the new payment.
  return hearLastOrPay(charge.type, () => run(charge, knownEntries, step), onWait)
}

/** What the driver has yet to hear of a payment. Of one that he was told had failed, only its success is news. */
async function findNews(payment: RunningPayment): Promise<PaymentResult | undefined> {
  const word = await askServer(payment)
  if (!word?.isFinal || isTold(payment, word.status)) return undefined
  const isDoubt = word.status === PAYMENT_STATUS_PENDING && payment.told === PAYMENT_STATUS_FAILED
  return isDoubt ? undefined : resultOf(payment, word.status)
}

/** Whether a payment is worth a question: the older it is, the less often. */
function isDue({ result, startedAt = 0, askedAt = startedAt }: RunningPayment): boolean {
  return !!result || serverTime() - askedAt >= (askedAt - startedAt) / 10
}

const isOver = ({ result, told, startedAt = 0 }: RunningPayment) =>
  !result && told === PAYMENT_STATUS_FAILED && serverTime() - startedAt > LATEST_SUCCESS

/** Asks about all payments again and again, and tells the news one by one, until the function that it gives is called. */
export function followPayments(tell: (news: PaymentResult) => Promise<void>): () => void {
  let isFollowed = true
  async function follow(): Promise<void> {
    while (isFollowed) {
      for (const payment of ownPayments().filter(isOver)) forgetPayment(payment)
      for (const payment of ownPayments().filter(isDue)) {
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
