// No call tells how a charge without a page, a request for cash or a transfer went: the wallet's history is the server's
// only word on them. It does not know our transaction ids, so a payment's entry is the one of its amount that was not
// there when it began.

import {
  COMMON_USER_TYPE_DRIVER,
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import type { WalletActivity } from '#/net/clients/WalletApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { apiCall } from '#/net/request/apiCall'
import { hundredths } from '#/rules/amounts'
import { toMilliseconds } from '#/rules/dates'
import { payer } from './paymentService'

/** An entry dated further from the payment's start is other money of the same amount. */
const WINDOW = 10 * 60_000
const PAGE_SIZE = 10

/** The history's letter for what has gone through. */
const DONE_LETTERS = {
  [WalletPaymentType.TopUpCash]: 'C',
  [WalletPaymentType.TopUpCredit]: 'D',
  [WalletPaymentType.Transfer]: 'D',
  [WalletPaymentType.Withdraw]: 'W',
}

const numberOf = ({ txn_number }: WalletActivity) => String(txn_number)

/** A page of the history, the newest entry first; nothing when the server does not give it soon. */
const readPage = (start: number) =>
  new Promise<WalletActivity[] | undefined>(resolve =>
    apiCall<{ wallet_activities?: WalletActivity[] } | undefined>(
      {
        method: 'get',
        baseUrl: ApiEndpoints.BASE_URL_TRANSACTION,
        endPoint: ApiEndpoints.GET_DRIVER_HISTORY,
        params: { user_id: payer().id, user_type: COMMON_USER_TYPE_DRIVER, start, limit: PAGE_SIZE },
        timeout: 10_000,
      },
      page => resolve(page?.wallet_activities ?? []),
      () => resolve(undefined),
    ),
  )

/** What the history holds before a payment begins. */
export const readKnownEntries = async (): Promise<string[] | undefined> => (await readPage(0))?.map(numberOf)

/** All that has come on top of the entries that are known. */
async function readNewEntries(known: string[], start = 0): Promise<WalletActivity[] | undefined> {
  const page = await readPage(start)
  const entries = page?.filter(entry => !known.includes(numberOf(entry)))
  if (!page || !entries || page.length < PAGE_SIZE || entries.length < page.length) return entries
  const older = await readNewEntries(known, start + PAGE_SIZE)
  return older && [...entries, ...older]
}

function statusOf({ status }: WalletActivity, type: WalletPaymentType): PaymentStatus | undefined {
  if (status === DONE_LETTERS[type]) return PAYMENT_STATUS_SUCCESS
  if (status === 'P') return PAYMENT_STATUS_PENDING
  return ['F', 'R'].includes(status) ? PAYMENT_STATUS_FAILED : undefined
}

/** What the server says of a payment. */
export type Finding = {
  status: PaymentStatus
  /** The number of its entry, where the history has one. */
  entry?: string
  /** It has said no, and will not come back to it. */
  isRefused?: boolean
}

/** How an entry may stand by now whose payment once had this result. */
const LATER: Record<PaymentStatus, PaymentStatus[]> = {
  [PAYMENT_STATUS_SUCCESS]: [PAYMENT_STATUS_SUCCESS],
  [PAYMENT_STATUS_PENDING]: [PAYMENT_STATUS_PENDING, PAYMENT_STATUS_SUCCESS, PAYMENT_STATUS_FAILED],
  [PAYMENT_STATUS_FAILED]: [PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING],
}

/** Looks for a payment. One without an entry has failed; nothing comes when the history cannot tell. */
export async function findInHistory({
  type = WalletPaymentType.TopUpCash,
  amount,
  startedAt = 0,
  knownEntries,
  laterResults = [],
}: RunningPayment): Promise<Finding | undefined> {
  const history = knownEntries && (await readNewEntries(knownEntries))
  const entries = history?.flatMap(entry => {
    const status = statusOf(entry, type)
    const isOfAmount = Math.abs(hundredths(entry.amount)) === hundredths(amount)
    const isOfTime = Math.abs(toMilliseconds(Number(entry.topup_date)) - startedAt) <= WINDOW
    return status && isOfAmount && isOfTime ? [{ status, entry: numberOf(entry) }] : []
  })
  // Many a failure leaves no entry. So failures come last, and the only one left, if it is open, is taken for this payment's.
  for (const result of laterResults.toSorted((one, other) => one - other)) {
    const standsAs = LATER[result].find(now => entries?.some(({ status }) => status === now))
    const isDoubtful = result === PAYMENT_STATUS_FAILED && standsAs === PAYMENT_STATUS_PENDING
    if (!entries || !standsAs || (isDoubtful && entries.length === 1)) continue
    entries.splice(
      entries.findIndex(({ status }) => status === standsAs),
      1,
    )
  }
  return entries && (entries.at(-1) ?? { status: PAYMENT_STATUS_FAILED })
}
