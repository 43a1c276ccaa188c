// No call tells how a charge without a page, a request for cash or a transfer went. When its reply is lost, or the page
// is reloaded meanwhile, the wallet's history is the server's only word on it. The history does not know our
// transaction ids, so the booking is the entry of its amount that was not there just before.

import { isSameId } from '#/base/ids'
import {
  COMMON_USER_TYPE_DRIVER,
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { WatchedBooking } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { NoAnswer, payer, wait } from '#/features/payments/paymentService'
import type { WalletActivity } from '#/net/clients/WalletApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { apiCall } from '#/net/request/apiCall'
import { toMilliseconds } from '#/rules/dates'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import type { PaymentResult } from './PaymentResultSheet'

type Booking = Pick<WatchedBooking, 'type' | 'amount' | 'payout' | 'isCash'>

/** An entry dated further from the booking's start is other money of the same amount. */
const WINDOW = 10 * 60_000

/** The history's letter for a booking that has gone through. */
const DONE_LETTERS = {
  [WalletPaymentType.TopUpCash]: 'C',
  [WalletPaymentType.TopUpCredit]: 'D',
  [WalletPaymentType.Transfer]: 'D',
  [WalletPaymentType.Withdraw]: 'W',
}

/** Money is reckoned in hundredths: in binary fractions 8.2 less 7.2 is below 1. */
export const hundredths = (amount: number | string) => Math.round(Number(amount) * 100)

const kept = () => store.getState().session.watched_booking

const keep = (booking: WatchedBooking | undefined) =>
  store.dispatch(setSessionField('watched_booking', booking))

/** Changes the record of this booking, unless it has been told of or replaced since. */
function amend({ startedAt }: WatchedBooking, change: Partial<WatchedBooking> | undefined): void {
  const booking = kept()
  if (booking?.startedAt === startedAt) keep(change && { ...booking, ...change })
}

/** Before any new payment, whose entry could be taken for that of the last one. */
export function forgetBooking(): void {
  if (kept()) keep(undefined)
}

/** The newest entries; nothing when the server does not give them soon. */
const readHistory = () =>
  new Promise<WalletActivity[] | undefined>(resolve =>
    apiCall<{ wallet_activities?: WalletActivity[] } | undefined>(
      {
        method: 'get',
        baseUrl: ApiEndpoints.BASE_URL_TRANSACTION,
        endPoint: ApiEndpoints.GET_DRIVER_HISTORY,
        params: { user_id: payer().id, user_type: COMMON_USER_TYPE_DRIVER, start: 0, limit: 10 },
        timeout: 10_000,
      },
      page => resolve(page?.wallet_activities ?? []),
      () => resolve(undefined),
    ),
  )

/** Nothing when the history has no entry for the booking. */
function statusIn(history: WalletActivity[], booking: WatchedBooking): PaymentStatus | undefined {
  const statuses: Record<string, PaymentStatus | undefined> = {
    [DONE_LETTERS[booking.type]]: PAYMENT_STATUS_SUCCESS,
    P: PAYMENT_STATUS_PENDING,
    F: PAYMENT_STATUS_FAILED,
    R: PAYMENT_STATUS_FAILED,
  }
  const entry = history.findLast(
    ({ txn_number, amount, topup_date, status }) =>
      statuses[status] &&
      !booking.knownEntries?.includes(String(txn_number)) &&
      Math.abs(hundredths(amount)) === hundredths(booking.amount) &&
      Math.abs(toMilliseconds(topup_date) - booking.startedAt) <= WINDOW,
  )
  return entry && statuses[entry.status]
}

/** An online top-up is entered before it is paid, so a pending entry says nothing of its money. */
const isDecided = ({ type, isCash }: Booking, status: PaymentStatus) =>
  status !== PAYMENT_STATUS_PENDING || type !== WalletPaymentType.TopUpCash || isCash

const resultOf = (
  { type, amount, payout, isCash, isDoubtful }: Booking & Pick<WatchedBooking, 'isDoubtful'>,
  paymentStatus: PaymentStatus,
): PaymentResult => ({
  type,
  paymentStatus,
  amount: payout ?? amount,
  // "Requested" would be a promise.
  isCash: isCash && !isDoubtful,
})

/** Keeps the result until the driver has seen it. A doubtful one is watched on after that. */
function conclude(booking: WatchedBooking, untold: PaymentStatus, isDoubtful = false): PaymentResult {
  amend(booking, { untold, isDoubtful })
  return resultOf({ ...booking, isDoubtful }, untold)
}

/** Looks for a booking whose reply was lost, and gives a bank some time to make it. */
async function lookFor(booking: WatchedBooking, looksLeft = 3): Promise<PaymentResult> {
  const history = booking.knownEntries && (await readHistory())
  const status = history && statusIn(history, booking)
  if (status && isDecided(booking, status)) {
    // The toast of the lost reply would contradict the result.
    Snackbar.hide()
    return conclude(booking, status)
  }
  if (booking.knownEntries && looksLeft > 1) {
    await wait(5000)
    return lookFor(booking, looksLeft - 1)
  }
  // Only a history without the booking says that it has failed. Else "failed" would invite a second payment.
  return conclude(booking, history && !status ? PAYMENT_STATUS_FAILED : PAYMENT_STATUS_PENDING, true)
}

type Step = () => Promise<PaymentStatus | undefined> | undefined

async function run(booking: Booking, step: Step): Promise<PaymentResult | undefined> {
  forgetBooking()
  const knownEntries = (await readHistory())?.map(({ txn_number }) => String(txn_number))
  const watched = { ...booking, knownEntries, driver_id: payer().id, startedAt: Date.now() }
  keep(watched)
  try {
    const status = await step()
    if (status) return conclude(watched, status, status === PAYMENT_STATUS_FAILED)
    amend(watched, undefined)
    return undefined
  } catch (failure) {
    return failure instanceof NoAnswer ? lookFor(watched) : conclude(watched, PAYMENT_STATUS_FAILED, true)
  }
}

/** With the session in which it began, as one that ends leaves its calls without an answer. */
let underWay: { token?: string; result: ReturnType<typeof run> } | undefined

/** The driver's last booking, once it is no longer under way. */
async function lastBooking(): Promise<WatchedBooking | undefined> {
  if (underWay?.token === store.getState().session.token) await underWay?.result
  const booking = kept()
  return booking && isSameId(booking.driver_id, payer().id) ? booking : undefined
}

/**
 * Runs a step that moves money, and gives its result; nothing when a page has taken over, which reports by itself.
 * A request may have closed the form before the last booking had its result. The driver then gets that one first, as he
 * may only press again because he has heard nothing.
 */
export async function book(booking: Booking, step: Step): ReturnType<typeof run> {
  const last = await lastBooking()
  if (last?.untold && last.type === booking.type) return resultOf(last, last.untold)
  underWay = { token: store.getState().session.token, result: run(booking, step) }
  return underWay.result
}

/** The driver has the result before him. */
export function noteBookingTold(): void {
  const booking = kept()
  if (booking?.untold) amend(booking, booking.isDoubtful ? { untold: undefined } : undefined)
}

/** What the driver has yet to hear of his last booking. After a doubtful result, a failure is no news. */
export async function findUntoldBooking(): Promise<PaymentResult | undefined> {
  const booking = await lastBooking()
  if (booking?.untold) return resultOf(booking, booking.untold)
  const history = booking?.knownEntries && (await readHistory())
  if (!history || kept()?.startedAt !== booking.startedAt) return undefined
  const status = statusIn(history, booking)
  if (status && isDecided(booking, status) && !(booking.isDoubtful && status === PAYMENT_STATUS_FAILED))
    return conclude(booking, status)
  if (status === PAYMENT_STATUS_FAILED || Date.now() - booking.startedAt > WINDOW) forgetBooking()
  return undefined
}
