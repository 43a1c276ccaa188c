// Asks the server how payments went, and decides when the driver reads which result.
//
// Only a success, a refusal and an entry in the wallet's history prove anything. A lost reply or the answer "not paid"
// does not, because the bank may still be at work for three minutes. Until then the driver reads "pending": if he read
// "Failed", he would pay again. He reads "Failed" at once only after a refusal, or if he has broken the payment off
// himself.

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

/** The result of a payment, as the driver reads it. */
export type PaymentResult = {
  /** Missing if no payment was made. */
  transaction_id?: string
  type: WalletPaymentType
  paymentStatus: PaymentStatus
  amount: number
  /** Set if this was a request to the company, not a payment. */
  isCash?: boolean
}

/** Milliseconds between two questions to the server while the driver waits for a result. */
const LOOK_EVERY = 5000
/** The same while he only has his wallet open. */
const ASK_EVERY = 10_000
/** Milliseconds that the driver waits for a gateway's result. After that his wallet goes on asking, and tells him. */
const LONGEST_WAIT = 20_000
/** The same for a driver who has broken a payment off, or is about to begin the next one. */
const SHORT_WAIT = 4500
/**
 * Milliseconds for which a payment is kept if the driver takes it for failed, or if the server cannot be asked about
 * it. It may still turn out to have succeeded.
 */
const LONGEST_KEPT = 24 * 60 * 60_000

const resultOf = (
  { transaction_id, type, amount, payout, isCash }: RunningPayment,
  paymentStatus: PaymentStatus,
): PaymentResult => ({ transaction_id, type, paymentStatus, amount: Number(payout ?? amount), isCash })

/**
 * Asks the gateway how a payment stands, and looks into the wallet's history where the gateway's answer proves nothing.
 */
async function readFinding(payment: RunningPayment): Promise<Finding | undefined> {
  const { route, gateway = 0, transaction_id } = payment
  const status = await (route
    ? confirmPayment(route as PaymentRoute, payment)
    : directGateways[gateway]?.confirm?.(transaction_id))
  if (status && status !== PAYMENT_STATUS_FAILED) return { status }
  // Gateways give the same answer for a refused payment and for one that is still on its way. The entry in the wallet
  // tells them apart.
  const found = await findInHistory(payment)
  return !status || (found?.entry && found.status === PAYMENT_STATUS_FAILED) ? found : { status }
}

/**
 * Goes on with a payout once the wallet has been debited, also after a reload. With the debit alone the driver has no
 * money yet.
 */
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
      // If no answer came, the request may have arrived, so it is not sent again. Any other failure means that nothing
      // was sent.
      if (!(failure instanceof NoAnswer)) takePayoutStep(payment, 'asked', 'due')
    }
  const finding = await readFinding(payment)
  // The wallet has been debited already. If the driver read "Failed" now, he would withdraw again.
  return finding?.entry || finding?.status !== PAYMENT_STATUS_FAILED
    ? finding
    : { status: PAYMENT_STATUS_PENDING }
}

/**
 * Asks the server how a payment stands, and whether that is final. Returns nothing if no answer comes. A proven result
 * is kept. "Not paid" is final only after the bank's three minutes, or at once if the driver already believes that he
 * has not paid.
 */
async function askServer(
  payment: RunningPayment,
): Promise<{ status: PaymentStatus; isFinal: boolean } | undefined> {
  if (payment.result) return { status: payment.result, isFinal: true }
  const { isConnected } = await fetchReachability()
  if (!isConnected) return undefined
  amendPayment(payment, { askedAt: serverTime() })
  const finding = await (payment.payoutStep ? followPayout(payment) : readFinding(payment)).catch(
    () => undefined,
  )
  const now = ownPayment(payment.transaction_id)
  // If another driver has signed in meanwhile, the answer comes from his wallet and says nothing about this payment.
  if (!finding || !now) return undefined
  const { status, entry, isRefused } = finding
  const isProof = status === PAYMENT_STATUS_SUCCESS || isRefused || entry
  if (isProof && noteStatus(payment, status, entry)) return { status, isFinal: true }
  // An entry that is still open may only mean that the payment was announced.
  const isUnpaid = status === PAYMENT_STATUS_FAILED || entry
  if (isUnpaid && isGivenUp(payment)) return { status: PAYMENT_STATUS_FAILED, isFinal: true }
  return { status, isFinal: serverTime() >= now.openUntil }
}

/**
 * Finds out the result while the driver waits for it. If he has left the gateway's page, he may have paid all the same,
 * and only the way back to the application was lost. Set `isBrokenOff` if he knows that he has not paid. Returns
 * nothing if he has read the result elsewhere, or if another driver has signed in.
 */
export async function awaitResult(
  started: RunningPayment,
  { isBrokenOff, until = serverTime() + LONGEST_WAIT }: { isBrokenOff?: boolean; until?: number } = {},
): Promise<PaymentResult | undefined> {
  for (;;) {
    const payment = ownPayment(started.transaction_id)
    if (!payment) return undefined
    const question = askServer(isBrokenOff ? { ...payment, knows: 'unpaid' } : payment)
    const answer = await within(Math.max(until - serverTime(), SHORT_WAIT), question)
    if (answer?.isFinal) return resultOf(payment, answer.status)
    // At some gateways a payment may stay "pending" for hours. The driver does not wait for that.
    const page = pageGateways[payment.route as PaymentRoute]
    const isLong = answer?.status === PAYMENT_STATUS_PENDING && page && !page.settlesSoon
    // `isCash` would make this read "Requested", but nobody knows whether the request has arrived.
    if (isLong || serverTime() >= until)
      return { ...resultOf(payment, PAYMENT_STATUS_PENDING), isCash: false }
    await wait(LOOK_EVERY)
  }
}

type Charge = Pick<RunningPayment, 'type' | 'amount' | 'payout' | 'payoutStep' | 'isCash' | 'gateway'> & {
  /** In milliseconds. The call may take this long. */
  timeLimit?: number
  /** The driver pays in the gateway's own screens. The bank's time begins when he is back from them. */
  isPaidThere?: boolean
}

/** Makes the payment. Returns nothing if a gateway's page has opened, which reports the result itself. */
export type Step = (payment: RunningPayment, visit: Visit) => Promise<Outcome | undefined> | undefined

/** What a payment needs from the form in which the driver has pressed DONE. */
export type PaymentForm = OpenForm & {
  /** Asks the driver whether he wants another payment, although his last one may still succeed. */
  askForAnother(last: PaymentResult): Promise<boolean>
  /** Called when the payment no longer needs the driver. */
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
      // The driver may have typed his card for minutes, so the time of the payment begins only now.
      const begunAt = serverTime()
      keepPayment({ ...payment, startedAt: begunAt, openUntil: hasBank ? begunAt + BANK_TIME : until })
    },
    async show(url, returnUrl) {
      expectForm()
      note(payment, 'the driver goes to the gateway')
      const page = { title: Strings.paymentsHeaderTitle, url, returnUrl }
      wayBack = await visitPage('GatewayPage', page)
      const isBack = wayBack === 'returned' || wayBack === 'finished'
      noteBack(payment, isBack)
      return isBack
    },
  }
  if (!isPaidThere) visit.begin()
  const conclude = (status: PaymentStatus) => {
    noteStatus(payment, status)
    return resultOf(payment, status)
  }
  // A payout takes one question more: first it is requested, and only then the server can say how it went.
  const longestWait = LONGEST_WAIT + (charge.payoutStep ? LOOK_EVERY : 0)
  const findResult = () =>
    awaitResult(payment, { until: charge.gateway || isPaidThere ? serverTime() + longestWait : until })
  try {
    const status = await step(payment, visit)
    // A gateway may call a payment unpaid that it has not heard of yet. If the driver says that he has finished, that
    // counts more.
    if (status === 'unsettled' || (status === 'left' && wayBack === 'finished')) return findResult()
    // The form may have closed for a job right after the driver had paid.
    if (status === 'left' && !isOpen()) return awaitResult(payment)
    if (status === 'left')
      return awaitResult(payment, { isBrokenOff: wayBack !== 'unseen', until: serverTime() })
    if (status) return conclude(status)
    forgetPayment(payment)
    return undefined
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) return conclude(PAYMENT_STATUS_FAILED)
    // The message about the lost reply would contradict the result.
    Snackbar.hide()
    const result = await findResult()
    // A transfer has no result sheet, so a message tells of the failure.
    if (result?.paymentStatus === PAYMENT_STATUS_FAILED && charge.type === WalletPaymentType.TopUpCredit)
      showErrorToast(failure.message)
    return result
  }
}

/**
 * The last payment of this kind that has not failed. A payment does not count if the driver has said that he did not
 * make it.
 */
const lastOf = (type: WalletPaymentType) =>
  ownPayments().findLast(
    ({ result, knows, ...payment }) =>
      payment.type === type && result !== PAYMENT_STATUS_FAILED && (result || knows !== 'unpaid'),
  )

/**
 * Pays, unless the last payment of this kind has succeeded and the driver does not know it yet: then he reads that
 * result, and nothing more is paid. If the last payment has failed, he pays at once. If it may still succeed, only he
 * knows whether he has paid it, so he is asked once.
 */
export async function payUnlessPaid(
  type: WalletPaymentType,
  payNow: () => Promise<PaymentResult | undefined>,
  form: Pick<PaymentForm, 'expectForm' | 'askForAnother'>,
): Promise<PaymentResult | undefined> {
  function payAgain() {
    form.expectForm()
    for (const payment of ownPayments()) if (payment.type === type) note(payment, 'the driver pays again')
    return payNow()
  }
  noteLostPages()
  const last = lastOf(type)
  if (!last) return payAgain()
  const answer = await within(SHORT_WAIT, askServer(last))
  // The driver may have begun another payment meanwhile, in a form that opened later.
  if (lastOf(type)?.transaction_id !== last.transaction_id) return payUnlessPaid(type, payNow, form)
  const hasFailed = answer?.status === PAYMENT_STATUS_FAILED
  if (answer?.isFinal && !hasFailed && isNews(last, answer.status)) return resultOf(last, answer.status)
  // The driver has read of the payment, and the bank's time is over.
  const isOld = last.knows !== 'nothing' && last.openUntil <= serverTime()
  if ((answer?.isFinal && hasFailed) || isOld) return payAgain()
  if (!(await form.askForAnother(resultOf(last, PAYMENT_STATUS_PENDING)))) {
    if (!canBeAsked(last)) note(last, 'the driver reads "pending"')
    return undefined
  }
  // The last payment may have succeeded while the driver was asked.
  const { result = PAYMENT_STATUS_FAILED } = ownPayment(last.transaction_id) ?? {}
  return result === PAYMENT_STATUS_FAILED ? payAgain() : resultOf(last, result)
}

/**
 * Makes a payment without a page, and returns the result. Returns nothing if a gateway's page has opened after all,
 * which reports the result itself.
 */
export async function pay(charge: Charge, step: Step, form: PaymentForm): Promise<PaymentResult | undefined> {
  let knownEntries = await readKnownEntries()
  // The history is read before the question about the last payment, because nothing may come between that question and
  // the new payment.
  return payUnlessPaid(charge.type, () => run(charge, knownEntries, step, form), {
    ...form,
    async askForAnother(last) {
      const isWanted = await form.askForAnother(last)
      // The entry of the last payment may have come meanwhile.
      if (isWanted) knownEntries = await readKnownEntries()
      return isWanted
    },
  })
}

/**
 * Whether it is time to ask about a payment: the older it is, the more rarely. While the driver is at the gateway, the
 * server is not asked at all. A payment that is over is always due, because the driver has yet to read its result.
 */
const isDue = ({ place, startedAt, askedAt = startedAt }: RunningPayment) =>
  place === 'over' || (place !== 'gateway' && serverTime() - askedAt >= (askedAt - startedAt) / 10)

/** Whether nothing more is to be expected of a payment. */
function isOutdated(payment: RunningPayment): boolean {
  const { result, startedAt, askedAt = startedAt } = payment
  const isAwaited = isNews(payment, PAYMENT_STATUS_FAILED) && canBeAsked(payment)
  return !result && !isAwaited && askedAt - startedAt > LONGEST_KEPT
}

/**
 * Asks the server about all payments again and again, and tells the driver each result, one after the other. Returns
 * the function that ends this.
 */
export function followPayments(tell: (news: PaymentResult) => Promise<void>): () => void {
  let isFollowed = true
  async function follow(): Promise<void> {
    while (isFollowed) {
      for (const payment of ownPayments().filter(isDue)) {
        const answer = await askServer(payment)
        if (!isFollowed) return
        // Read the payment again: `askServer` may have changed it, and the driver may have read its result elsewhere.
        const now = ownPayment(payment.transaction_id)
        if (answer?.isFinal && now && isNews(now, answer.status)) await tell(resultOf(now, answer.status))
      }
      // An outdated payment is forgotten only after this last question, because a payout may still have to be
      // requested.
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
