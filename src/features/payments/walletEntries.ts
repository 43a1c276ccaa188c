// For a charge without a page, a request for cash or a transfer, the server has no call that tells how it went. Only
// the wallet's history shows it. The history does not know the phone's transaction ids, so a payment's entry is the one
// of its amount that was not there when the payment began.

import {
  COMMON_USER_TYPE_DRIVER,
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { type WalletActivity, WalletApi } from '#/net/clients/WalletApi'
import { hundredths } from '#/rules/amounts'
import { toMilliseconds } from '#/rules/dates'
import { payer } from './paymentService'

/** In milliseconds. If an entry is dated further than this from a payment's start, it belongs to another payment. */
const WINDOW = 10 * 60_000
const PAGE_SIZE = 10

/** The letter by which the history marks a payment that has succeeded. */
const DONE_LETTERS = {
  [WalletPaymentType.TopUpCash]: 'C',
  [WalletPaymentType.TopUpCredit]: 'D',
  [WalletPaymentType.Transfer]: 'D',
  [WalletPaymentType.Withdraw]: 'W',
}

const numberOf = ({ txn_number }: WalletActivity) => String(txn_number)

/** A page of the history, with the newest entry first. Returns nothing if the server does not answer soon. */
const readPage = (start: number) =>
  new Promise<WalletActivity[] | undefined>(resolve =>
    WalletApi.findWalletHistory(
      { user_id: payer().id, user_type: COMMON_USER_TYPE_DRIVER, start, limit: PAGE_SIZE },
      page => resolve(page?.wallet_activities ?? []),
      () => resolve(undefined),
    ),
  )

/** The numbers of the newest entries, read before a payment begins. */
export const readKnownEntries = async (): Promise<string[] | undefined> => (await readPage(0))?.map(numberOf)

/** All entries that are newer than the known ones. */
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

/** How a payment stands, according to the server. */
export type Finding = {
  status: PaymentStatus
  /** The number of its entry in the history, if there is one. */
  entry?: string
  /** The server has refused the payment for good. */
  isRefused?: boolean
}

/** The results that an entry may show by now, by the result that its payment had at first. */
const LATER: Record<PaymentStatus, PaymentStatus[]> = {
  [PAYMENT_STATUS_SUCCESS]: [PAYMENT_STATUS_SUCCESS],
  [PAYMENT_STATUS_PENDING]: [PAYMENT_STATUS_PENDING, PAYMENT_STATUS_SUCCESS, PAYMENT_STATUS_FAILED],
  [PAYMENT_STATUS_FAILED]: [PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING],
}

/**
 * Looks for a payment in the history. A payment without an entry has failed. Returns nothing if the history cannot be
 * read.
 */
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
  // Leaves out one entry for each later payment of the same amount. A failed payment often has no entry, so failures
  // come last: if only one entry is left by then and it is still open, it belongs to this payment.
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
