/*
 * Reads the driver's wallets and their history, moves money, and asks what a move will cost. The
 * rows build on each other: `wallet` gives the address and the messages, and `moneyMove` adds a
 * failure that tells the caller more. The charges come from another address and use neither row.
 */
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, messageAndCode, operation, params, toasted } from '#/net/request/operation'
import { companyId } from './fields'

/**
 * Every level is optional, so a reader must allow for a missing wallet as well as a missing
 * balance.
 */
export type DriverWallet = {
  wallet?: { wallet_id?: Id; wallet_balance?: Numeric; nonrefundable_balance?: Numeric }
}

export type WalletActivity = {
  description: string
  txn_number: Id
  /** Unix seconds. */
  topup_date: Numeric
  amount: Numeric
  status: string
}

type Amount = number | string
type Charge = { value: Numeric }
/**
 * Only the wallet's id is required in a money move.
 */
type WalletIds = { driver_id?: Id; wallet_id: Id }

const wallet = { ...toasted, baseUrl: ApiEndpoints.BASE_URL_TRANSACTION }

/** The caller learns whether the server has refused or has not answered at all. */
const moneyMove = { ...wallet, failure: messageAndCode }

/**
 * Two operations are made from this row under different names, so a change here affects both.
 */
const transferToCredit = {
  ...moneyMove,
  endPoint: ApiEndpoints.WALLET_TRANSFER_BALANCE,
  send: params<WalletIds & { value: Amount }>,
  answer: data,
}

/**
 * Also the base of `findWalletHistory`, which puts its own `toast` and `timeout` after the spread
 * to replace what comes from here.
 */
const history = {
  ...wallet,
  method: 'get',
  endPoint: ApiEndpoints.GET_DRIVER_HISTORY,
  send: params<{ user_id?: Id; user_type: string; start: number; limit: number }>,
  answer: data<{ wallet_activities?: WalletActivity[]; is_last?: string } | undefined>,
} as const

/** The driver's cash wallet and credit wallet. */
export const WalletApi = {
  getDriverWalletAPI: operation({
    ...wallet,
    method: 'get',
    endPoint: ApiEndpoints.GET_DRIVER_WALLET,
    send: (driverId: Id | undefined) => ({ _path: driverId }),
    answer: data<DriverWallet | undefined>,
  }),
  getWalletHistoryAPI: operation(history),

  /** The same in the background, where an answer that is late is of no use. */
  findWalletHistory: operation({ ...history, toast: undefined, timeout: 10_000 }),

  walletAddBalanceAPI: operation({
    ...moneyMove,
    endPoint: ApiEndpoints.WALLET_ADD_BALANCE,
    send: params<WalletIds & { value: Amount; payment_mode: number; transaction_id?: string }>,
    answer: data,
  }),
  walletWithdrawBalanceAPI: operation({
    ...moneyMove,
    endPoint: ApiEndpoints.WALLET_WITHDRAW_BALANCE,
    send: params<WalletIds & { amount: Amount; transaction_id: string }>,
    answer: data,
  }),
  walletTransferToCredit: operation(transferToCredit),
  walletCashToCreditAPI: operation(transferToCredit),
  /** The type is "4" for a top-up and "6" for a withdrawal. */
  getTransactionCharges: operation({
    failure: messageAndCode,
    method: 'get',
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    endPoint: ApiEndpoints.API_OTHER_CHARGES,
    // The company is looked up at each call, so a change of company in the session takes effect at
    // once.
    send: (type: '4' | '6', amount: Amount) => ({
      type,
      amount,
      company_id: companyId(),
    }),
    // Adds up the charges and also passes the list on as it came. Values of "2.5", 1 and "x" give
    // 3.5, because text that is no number counts as 0 instead of turning the sum into NaN.
    // Anything but an array gives 0.
    answer: (otherCharges: Charge[] | undefined) => ({
      otherCharges,
      transaction_charges_amount: (Array.isArray(otherCharges) ? otherCharges : []).reduce(
        (sum, { value }) => sum + (Number(value) || 0),
        0,
      ),
    }),
  }),
}
