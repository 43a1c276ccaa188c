// What the server says of a payment, and when the driver hears it. Only a success, a refusal and an entry of the wallet's
// history prove anything. Until his bank has had its three minutes, a lost reply or a "not paid" reads as pending: reading
// "Failed", he would pay again. Only who has broken a payment off himself reads that at once.

import { within } from '#/base/within'
import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { WayBack } from '#/core/navigation/params/payments'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { isRefusal, NoAnswer } from '#/net/request/answerOf'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { serverTime } from '#/platform/phoneClock'
import { fetchReachability } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { directGateways } from './directGateways'
import {
  amendPayment,
  BANK_TIME,
  canBeAsked,
  forgetPayment,
  isGivenUp,
  isNews,
  keepPayment,
  note,
  noteBack,
  noteLostPages,
  noteStatus,
  ownPayment,
  ownPayments,
  takePayoutStep,
} from './keptPayments'
import { getTopUpTransactionId, type OpenForm, visitPage } from './PaymentEntry'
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

/** Milliseconds between two questions while the driver waits, and while he has his wallet open. */
const LOOK_EVERY = 5000
const ASK_EVERY = 10_000
/** For so long is a gateway asked while the driver waits. After that his wallet asks, and tells him. */
const LONGEST_WAIT = 20_000
/** The same for one who has broken a payment off, or is about to begin the next. */
const SHORT_WAIT = 4500
/** Milliseconds for which a payment is kept that was called failed, or of which nobody can tell how it went. */
const LATEST_SUCCESS = 24 * 60 * 60_000

const resultOf = (
  { transaction_id, type, amount, payout, isCash }: RunningPayment,
  paymentStatus: PaymentStatus,
): PaymentResult => ({ transaction_id, type, paymentStatus, amount: Number(payout ?? amount), isCash })

async function findWord(payment: RunningPayment): Promise<Finding | undefined> {
  const { route, gateway = 0, transaction_id } = payment
  const status = await (route
    ? confirmPayment(route as PaymentRoute, payment)
    : directGateways[gateway]?.confirm?.(transaction_id))
  if (status && status !== PAYMENT_STATUS_FAILED) return { status }
  // Gateways say the same of what is refused and of what is under way. The wallet's own entry tells these apart.
  const found = await findInHistory(payment)
  return !status || (found?.entry && found.status === PAYMENT_STATUS_FAILED) ? found : { status }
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

/**
 * What the server says of a payment just now, and whether that counts; nothing when nobody answers. Its last word is kept.
 * "Not paid" counts once the bank has had its time, and at once for a driver who knows that he has not paid.
 */
async function askServer(
  payment: RunningPayment,
): Promise<{ status: PaymentStatus; isFinal: boolean } | undefined> {
  if (payment.result) return { status: payment.result, isFinal: true }
  const { isConnected } = await fetchReachability()
  if (!isConnected) return undefined
  amendPayment(payment, { askedAt: serverTime() })
  const word = await (payment.payoutStep ? followPayout(payment) : findWord(payment)).catch(() => undefined)
  const now = ownPayment(payment.transaction_id)
  // What another driver's wallet says is not about this payment.
  if (!word || !now) return undefined
  const { status, entry, isRefused } = word
  const isProof = status === PAYMENT_STATUS_SUCCESS || isRefused || entry
  if (isProof && noteStatus(payment, status, entry)) return { status, isFinal: true }
  // An entry that waits may only have been announced.
  const isUnpaid = status === PAYMENT_STATUS_FAILED || entry
  if (isUnpaid && isGivenUp(payment)) return { status: PAYMENT_STATUS_FAILED, isFinal: true }
  return { status, isFinal: serverTime() >= now.openUntil }
}

/**
 * The result for a driver who waits for it, or leaves the gateway: he may have paid, and only the way back been lost. Else he
 * knows that he has not: he has broken it off. Gives nothing when he has read it elsewhere, or another has signed in.
 */
export async function findOut(
  started: RunningPayment,
  { isBrokenOff, until = serverTime() + LONGEST_WAIT }: { isBrokenOff?: boolean; until?: number } = {},
): Promise<PaymentResult | undefined> {
  for (;;) {
    const payment = ownPayment(started.transaction_id)
    if (!payment) return undefined
    const answer = askServer(isBrokenOff ? { ...payment, knows: 'unpaid' } : payment)
    const word = await within(Math.max(until - serverTime(), SHORT_WAIT), answer)
    if (word?.isFinal) return resultOf(payment, word.status)
    // A gateway that says "pending" may mean hours.
    const page = pageGateways[payment.route as PaymentRoute]
    const isLong = word?.status === PAYMENT_STATUS_PENDING && page && !page.settlesSoon
    // "Requested" would be a promise.
    if (isLong || serverTime() >= until)
      return { ...resultOf(payment, PAYMENT_STATUS_PENDING), isCash: false }
    await wait(LOOK_EVERY)
  }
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
export type PaymentForm = OpenForm & {
  /** Asks whether he wants another payment, though his last one may still go through. */
  askForAnother(last: PaymentResult): Promise<boolean>
  /** From now on the payment needs him no more. */
  begin(): void
}

async function run(
  { timeLimit = REQUEST_TIMEOUT, isPaidThere, ...charge }: Charge,
  knownEntries: string[] | undefined,
  step: Step,
  { isOpen, expectForm, begin }: PaymentForm,
) {
  const hasBank = !charge.isCash && charge.type !== WalletPaymentType.TopUpCredit
  const startedAt = serverTime()
  const until = startedAt + timeLimit
  const transaction_id = getTopUpTransactionId()
  const state = { place: 'form', knows: 'nothing', startedAt, openUntil: until } as const
  const payment: RunningPayment = { ...charge, ...state, transaction_id, knownEntries }
  let wayBack: WayBack | undefined
  const visit: Visit = {
    expectForm,
    begin() {
      expectForm()
      begin()
      // He may have typed his card for minutes before.
      const begunAt = serverTime()
      keepPayment({ ...payment, startedAt: begunAt, openUntil: hasBank ? begunAt + BANK_TIME : until })
    },
    async show(url, returnUrl) {
      expectForm()
      note(payment, 'he goes to the gateway')
      const page = { title: Strings.paymentsHeaderTitle, url, returnUrl }
      wayBack = await visitPage('GatewayPage', page)
      noteBack(payment, wayBack === 'returned')
      return wayBack === 'returned'
    },
  }
  if (!isPaidThere) visit.begin()
  const conclude = (status: PaymentStatus) => {
    noteStatus(payment, status)
    return resultOf(payment, status)
  }
  // A payout is first asked for, and then asked about.
  const longestWait = LONGEST_WAIT + (charge.payoutStep ? LOOK_EVERY : 0)
  const findResult = () =>
    findOut(payment, { until: charge.gateway || isPaidThere ? serverTime() + longestWait : until })
  try {
    const status = await step(payment, visit)
    if (status === 'unsettled') return findResult()
    // A job may have called him away instead, right after he had paid.
    if (status === 'left' && !isOpen()) return findOut(payment)
    if (status === 'left') return findOut(payment, { isBrokenOff: wayBack !== 'unseen', until: serverTime() })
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

/** The last payment of a kind that has not failed, unless the driver has said that he has not paid it. */
const lastOf = (type: WalletPaymentType) =>
  ownPayments().findLast(
    ({ result, knows, ...payment }) =>
      payment.type === type && result !== PAYMENT_STATUS_FAILED && (result || knows !== 'unpaid'),
  )

/**
 * Pays, unless the last payment of that kind has gone through unheard: then the driver hears that, and pays no more. A failed
 * one holds nobody up. Whether one that may still go through was paid, only he knows, and is asked, once.
 */
export async function hearLastOrPay(
  type: WalletPaymentType,
  payNow: () => Promise<PaymentResult | undefined>,
  form: Pick<PaymentForm, 'expectForm' | 'askForAnother'>,
): Promise<PaymentResult | undefined> {
  function payAnew() {
    form.expectForm()
    for (const payment of ownPayments()) if (payment.type === type) note(payment, 'he pays anew')
    return payNow()
  }
  noteLostPages()
  const last = lastOf(type)
  if (!last) return payAnew()
  const word = await within(SHORT_WAIT, askServer(last))
  // He may have begun another in a form that has opened since.
  if (lastOf(type)?.transaction_id !== last.transaction_id) return hearLastOrPay(type, payNow, form)
  const hasFailed = word?.status === PAYMENT_STATUS_FAILED
  if (word?.isFinal && !hasFailed && isNews(last, word.status)) return resultOf(last, word.status)
  // He has read of it, and its bank has had its time.
  const isOld = last.knows !== 'nothing' && last.openUntil <= serverTime()
  if ((word?.isFinal && hasFailed) || isOld) return payAnew()
  if (!(await form.askForAnother(resultOf(last, PAYMENT_STATUS_PENDING)))) {
    if (!canBeAsked(last)) note(last, 'he reads "pending"')
    return undefined
  }
  // It may have gone through while he was asked.
  const { result = PAYMENT_STATUS_FAILED } = ownPayment(last.transaction_id) ?? {}
  return result === PAYMENT_STATUS_FAILED ? payAnew() : resultOf(last, result)
}

/** Moves money without a page, and gives the result; nothing when a page has taken over, which reports by itself. */
export async function pay(charge: Charge, step: Step, form: PaymentForm): Promise<PaymentResult | undefined> {
  let knownEntries = await readKnownEntries()
  // Asked last, as nothing may come between it and the new payment.
  return hearLastOrPay(charge.type, () => run(charge, knownEntries, step, form), {
    ...form,
    async askForAnother(last) {
      const isWanted = await form.askForAnother(last)
      // The last one's entry may have come meanwhile.
      if (isWanted) knownEntries = await readKnownEntries()
      return isWanted
    },
  })
}

/** Whether a payment is worth a question: the older it is, the less often. At the gateway the driver is still busy with it. */
const isDue = ({ place, startedAt, askedAt = startedAt }: RunningPayment) =>
  place === 'over' || (place !== 'gateway' && serverTime() - askedAt >= (askedAt - startedAt) / 10)

/** Whether nothing more will be heard of a payment. */
function isOutdated(payment: RunningPayment): boolean {
  const { result, startedAt, askedAt = startedAt } = payment
  const isAwaited = isNews(payment, PAYMENT_STATUS_FAILED) && canBeAsked(payment)
  return !result && !isAwaited && askedAt - startedAt > LATEST_SUCCESS
}

/** Asks about all payments again and again, and tells the news one by one, until the function that it gives is called. */
export function followPayments(tell: (news: PaymentResult) => Promise<void>): () => void {
  let isFollowed = true
  async function follow(): Promise<void> {
    while (isFollowed) {
      for (const payment of ownPayments().filter(isDue)) {
        const word = await askServer(payment)
        if (!isFollowed) return
        // What is proven has ended it.
        const now = ownPayment(payment.transaction_id)
        if (word?.isFinal && now && isNews(now, word.status)) await tell(resultOf(now, word.status))
      }
      // Not before they were asked about once more: a payout may still be due.
      for (const payment of ownPayments().filter(isOutdated)) forgetPayment(payment)
      await wait(ASK_EVERY)
    }
  }
  noteLostPages()
  follow()
  return () => {
    isFollowed = false
  }
}
