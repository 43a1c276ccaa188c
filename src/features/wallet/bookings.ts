// No call tells how a charge without a page, a request for cash or a transfer went. When its reply is lost, or the page
// is reloaded meanwhile, the wallet's history is the server's only word on it. The history does not know our
// transaction ids, so the booking is the entry of its amount that was not there just before.
import type { WatchedBooking } from '#/app/core/store/SessionRecord'
import { setSessionField, store } from '#/app/core/store/store'
import { isSameId } from '#/base/ids'
import {
  COMMON_USER_TYPE_DRIVER,
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { toMilliseconds } from '#/config/utils/dates'
import { payer } from '#/features/payments/paymentService'
import type { WalletActivity } from '#/net/clients/WalletApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { apiCall } from '#/net/request/apiCall'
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
      !booking.knownEntries.includes(String(txn_number)) &&
      Math.abs(hundredths(amount)) === hundredths(booking.amount) &&
      Math.abs(toMilliseconds(topup_date) - booking.startedAt) <= WINDOW,
  )
  return entry && statuses[entry.status]
}

const resultOf = (
  { type, amount, payout, isCash }: Booking,
  paymentStatus: PaymentStatus,
): PaymentResult => ({
  type,
  paymentStatus,
  amount: payout ?? amount,
  isCash,
})

/** What is left of a failure once the history has been asked. */
async function doubtFailure(booking: WatchedBooking): Promise<PaymentResult> {
  const history = await readHistory()
  // Nobody knows. "Failed" would invite a second payment, and "requested" would be a promise.
  if (!history) return resultOf({ ...booking, isCash: false }, PAYMENT_STATUS_PENDING)
  const status = statusIn(history, booking)
  // An online top-up is entered before it is paid, so a pending entry says nothing of its money.
  const isAnnounced = booking.type === WalletPaymentType.TopUpCash && !booking.isCash
  if (!status || status === PAYMENT_STATUS_FAILED || (status === PAYMENT_STATUS_PENDING && isAnnounced)) {
    amend(booking, status === PAYMENT_STATUS_FAILED ? { untold: status } : { isCalledFailed: true })
    return resultOf(booking, PAYMENT_STATUS_FAILED)
  }
  // The toast of the lost reply would contradict the result.
  Snackbar.hide()
  amend(booking, { untold: status })
  return resultOf(booking, status)
}

/** Runs a step that moves money, and gives its result; nothing when a page has taken over, which reports by itself. */
export async function book(
  booking: Booking,
  step: () => Promise<PaymentStatus | undefined> | undefined,
): Promise<PaymentResult | undefined> {
  forgetBooking()
  const knownEntries = (await readHistory())?.map(({ txn_number }) => String(txn_number))
  const watched = knownEntries && { ...booking, knownEntries, driver_id: payer().id, startedAt: Date.now() }
  keep(watched)
  const status = await step()?.catch((): PaymentStatus => PAYMENT_STATUS_FAILED)
  if (watched && status === PAYMENT_STATUS_FAILED) return doubtFailure(watched)
  if (watched) amend(watched, status && { untold: status })
  return status && resultOf(booking, status)
}

/** The driver has his result before him. */
export function forgetToldBooking(): void {
  if (kept()?.untold) forgetBooking()
}

/** What the driver has yet to hear of his last booking. Of one that he was told had failed, only its success is news. */
export async function findUntoldBooking(): Promise<PaymentResult | undefined> {
  const booking = kept()
  if (!booking || !isSameId(booking.driver_id, payer().id)) return undefined
  if (booking.untold) return resultOf(booking, booking.untold)
  const history = await readHistory()
  if (!history || kept()?.startedAt !== booking.startedAt) return undefined
  const status = statusIn(history, booking)
  if (status === PAYMENT_STATUS_SUCCESS || (status && !booking.isCalledFailed))
    return resultOf(booking, status)
  if (status === PAYMENT_STATUS_FAILED || Date.now() - booking.startedAt > WINDOW) forgetBooking()
  return undefined
}
