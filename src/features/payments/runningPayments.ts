// What the server says of a payment, and when the driver hears it. Only a success, a refusal and an entry of the wallet's
// history prove anything: "not paid" may be early, as a bank needs its time, and who reads "Failed" pays once more.

import { within } from '#/base/within'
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
  canBeAsked,
  forgetPayment,
  isLastWord,
  isTold,
  keepPayment,
  noteStatus,
  noteUnpaid,
  ownPayment,
  ownPayments,
  takePayoutStep,
} from './keptPayments'
import { getTopUpTransactionId } from './PaymentEntry'
import { confirmPayment, type PaymentRoute, pageGateways } from './pageGateways'
import { type Outcome, type Visit, wait } from './paymentService'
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
/** For so long is a gateway asked while the driver waits. After that his wallet asks, and tells him. */
const LONGEST_WAIT = 20_000
/** The same for one who has broken a payment off, or is about to begin the next. */
const SHORT_WAIT = 4500
/** Milliseconds after which a gateway's page takes no more money, if the driver has left it without our seeing it. */
const LONGEST_VISIT = 15 * 60_000
/** Milliseconds for which a payment is kept that was called failed, or of which nobody can tell how it went. */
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
  // Who has lost his page at the gateway is back from it now.
  const { startedAt = 0, openUntil = Math.min(askedAt, startedAt + LONGEST_VISIT) + BANK_TIME } =
    ownPayment(payment.transaction_id) ?? payment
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

/** A bank's time begins once the driver is back from it, however long he was there. */
const noteBack = (payment: RunningPayment) => amendPayment(payment, { openUntil: serverTime() + BANK_TIME })

/** The result for a driver who waits for it. Gives nothing when he has read it elsewhere, or another has signed in. */
export async function findOut(
  started: RunningPayment,
  until = serverTime() + LONGEST_WAIT,
): Promise<PaymentResult | undefined> {
  if (started.route) noteBack(started)
  for (;;) {
    const payment = ownPayment(started.transaction_id)
    if (!payment) return undefined
    const word = await within(Math.max(until - serverTime(), SHORT_WAIT), askServer(payment))
    if (word?.isFinal) return resultOf(payment, word.status)
    // "Requested" would be a promise.
    if (serverTime() >= until || (word?.status === PAYMENT_STATUS_PENDING && !isSoonKnown(payment)))
      return { ...resultOf(payment, PAYMENT_STATUS_PENDING), isCash: false }
    await wait(LOOK_EVERY)
  }
}

/** Whether the server knows of no money that has moved. An entry that waits may only have been announced. */
const isUnpaid = ({ status, entry }: Finding) =>
  status === PAYMENT_STATUS_FAILED || (status === PAYMENT_STATUS_PENDING && !!entry)

/**
 * What a driver reads who has broken a payment off at the gateway. He may have paid, and only the way back been lost. Else
 * he knows that he has not, so the server's "not paid" counts at once. `delay` is the time that the gateway needs first.
 */
export async function findOutOnLeaving(payment: RunningPayment, delay = 0): Promise<PaymentStatus> {
  noteBack(payment)
  const answer = delay ? wait(delay).then(() => askServer(payment)) : askServer(payment)
  const word = await within(SHORT_WAIT, answer)
  if (!word) return PAYMENT_STATUS_PENDING
  return isUnpaid(word) ? PAYMENT_STATUS_FAILED : word.status
}

type Charge = Pick<RunningPayment, 'type' | 'amount' | 'payout' | 'payoutStep' | 'isCash' | 'gateway'> & {
  /** Milliseconds that its call may take. */
  timeLimit?: number
  /** The driver pays in the gateway's own screens, and its time begins once he is back. */
  isPaidThere?: boolean
}

/** Gives nothing when a page has taken over. */
export type Step = (payment: RunningPayment, visit: Visit) => Promise<Outcome | undefined> | undefined

/** What a payment needs of the form in which the driver has pressed DONE. */
export type PaymentForm = {
  /** Asks whether he wants another payment, though his last one may still go through. */
  askForAnother(last: PaymentResult): Promise<boolean>
  /** From now on the payment needs him no more. Throws when he has left before. */
  begin(): void
}

async function run(
  { timeLimit = REQUEST_TIMEOUT, isPaidThere, ...charge }: Charge,
  knownEntries: string[] | undefined,
  step: Step,
  begin: PaymentForm['begin'],
) {
  const hasBank = !charge.isCash && charge.type !== WalletPaymentType.TopUpCredit
  const startedAt = serverTime()
  const until = startedAt + timeLimit
  const endOfCall = hasBank ? Math.max(until, startedAt + BANK_TIME) : until
  const openUntil = isPaidThere ? undefined : endOfCall
  const transaction_id = getTopUpTransactionId()
  const payment: RunningPayment = { ...charge, transaction_id, knownEntries, startedAt, openUntil }
  const visit: Visit = {
    begin() {
      begin()
      keepPayment(payment)
    },
    end: () => noteBack(payment),
  }
  if (!isPaidThere) visit.begin()
  const conclude = (status: PaymentStatus) => {
    noteStatus(payment, status)
    return resultOf(payment, status)
  }
  function findResult() {
    if (!charge.gateway && !isPaidThere) return findOut(payment, until)
    // A payout is first asked for, and then asked about.
    return findOut(payment, serverTime() + LONGEST_WAIT + (charge.payoutStep ? LOOK_EVERY : 0))
  }
  try {
    const status = await step(payment, visit)
    if (status === 'unsettled') return findResult()
    if (status === 'left') return resultOf(payment, await findOutOnLeaving(payment))
    if (status) return conclude(status)
    forgetPayment(payment)
    return undefined
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) return conclude(PAYMENT_STATUS_FAILED)
    // The toast of the lost reply would contradict the result.
    Snackbar.hide()
    const result = await findResult()
    // No sheet tells of a transfer.
    if (result?.paymentStatus === PAYMENT_STATUS_FAILED && charge.type === WalletPaymentType.TopUpCredit)
      showErrorToast(failure.message)
    return result
  }
}

/** The last payment of a kind, if the driver has yet to hear of it, or it may still go through. */
const lastOf = (type: RunningPayment['type']) =>
  ownPayments().findLast(
    ({ told, result, openUntil = 0, ...payment }) =>
      payment.type === type && (!told || result || openUntil > serverTime()),
  )

/**
 * Pays, unless the last payment of that kind may still go through, or has done so unheard: then the driver hears that, and
 * pays no more. A failed one holds nobody up. Where the server cannot tell, only he knows whether he has paid.
 */
export async function hearLastOrPay(
  type: RunningPayment['type'],
  payNow: () => Promise<PaymentResult | undefined>,
  askForAnother: PaymentForm['askForAnother'],
): Promise<PaymentResult | undefined> {
  const last = lastOf(type)
  if (!last) return payNow()
  const word = await within(SHORT_WAIT, askServer(last))
  // He may have begun another in a form that has opened since.
  if (lastOf(type)?.transaction_id !== last.transaction_id) return hearLastOrPay(type, payNow, askForAnother)
  const isBrokenOff = last.told === PAYMENT_STATUS_FAILED
  if (word && (isBrokenOff ? isUnpaid(word) : word.isFinal && word.status === PAYMENT_STATUS_FAILED))
    return payNow()
  if (word?.isFinal && !isTold(last, word.status)) return resultOf(last, word.status)
  if (!(await askForAnother(resultOf(last, PAYMENT_STATUS_PENDING)))) {
    if (!canBeAsked(last)) amendPayment(last, { told: PAYMENT_STATUS_PENDING })
    return undefined
  }
  // It may have gone through while he was asked.
  const { result } = ownPayment(last.transaction_id) ?? {}
  if (result && result !== PAYMENT_STATUS_FAILED) return resultOf(last, result)
  noteUnpaid(last)
  return payNow()
}

/** Moves money without a page, and gives the result; nothing when a page has taken over, which reports by itself. */
export async function pay(
  charge: Charge,
  step: Step,
  { askForAnother, begin }: PaymentForm,
): Promise<PaymentResult | undefined> {
  let knownEntries = await readKnownEntries()
  // Asked last, as nothing may come between it and the new payment.
  return hearLastOrPay(
    charge.type,
    () => run(charge, knownEntries, step, begin),
    async last => {
      const isWanted = await askForAnother(last)
      // The last one's entry may have come meanwhile.
      if (isWanted) knownEntries = await readKnownEntries()
      return isWanted
    },
  )
}

/** What the driver has yet to hear of a payment. Of one that he was told had failed, only its success is news. */
async function findNews(payment: RunningPayment): Promise<PaymentResult | undefined> {
  const word = await askServer(payment)
  return word?.isFinal && !isTold(payment, word.status) ? resultOf(payment, word.status) : undefined
}

/** Whether a payment is worth a question: the older it is, the less often. */
function isDue({ result, startedAt = 0, askedAt = startedAt }: RunningPayment): boolean {
  return !!result || serverTime() - askedAt >= (askedAt - startedAt) / 10
}

/** Whether nothing more will be heard of a payment. The server is asked a last time: a payout may still be due. */
function isOver(payment: RunningPayment): boolean {
  const { result, told, startedAt = 0, askedAt = startedAt } = payment
  if (result) return false
  if (!canBeAsked(payment)) return serverTime() - startedAt > LATEST_SUCCESS
  return told === PAYMENT_STATUS_FAILED && askedAt - startedAt > LATEST_SUCCESS
}

/** Asks about all payments again and again, and tells the news one by one, until the function that it gives is called. */
export function followPayments(tell: (news: PaymentResult) => Promise<void>): () => void {
  let isFollowed = true
  const since = serverTime()
  /** Whether he may be back from the gateway. For a payment that he has begun here since, he is only on his way there. */
  const isBack = ({ openUntil, startedAt = 0 }: RunningPayment) => !!openUntil || startedAt <= since
  async function follow(): Promise<void> {
    while (isFollowed) {
      for (const payment of ownPayments().filter(isOver)) forgetPayment(payment)
      for (const payment of ownPayments().filter(isBack).filter(isDue)) {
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
