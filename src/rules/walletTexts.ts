/*
 * Turns the codes of wallet entries into what the driver sees: a letter gives a status text and
 * its colour, a number gives the purpose of a transaction. Both go through a table that holds keys
 * of Strings and not the words, which are looked up at each call and so follow the language in
 * use. A code without an entry leads to a general result instead of an error.
 */
import * as Constants from '#/config/codes/Constants'
import { type StringKey, Strings } from '#/strings/Strings'

type HistoryStatus = { key: StringKey; color: string }

const LOST = '#FF3360'
/**
 * The result for every letter that HISTORY_STATUSES lacks, and for null and undefined.
 */
const FAILED: HistoryStatus = { key: 'Failed', color: LOST }

/** The statuses in the wallet's history, by the letters that the server sends. */
const HISTORY_STATUSES = new Map<string | null | undefined, HistoryStatus>([
  ['D', { key: 'statusDeducted', color: LOST }],
  ['C', { key: 'statusCredited', color: '#00BD81' }],
  ['W', { key: 'statusWithdraw', color: LOST }],
  ['P', { key: 'Pending', color: '#fdc731' }],
  ['R', { key: 'statusRejected', color: LOST }],
])

/**
 * Both getters below go through this, so text and colour belong to the same status. 'C' gives
 * statusCredited and #00BD81; 'X', a lower-case 'c' or null gives FAILED.
 */
const statusOf = (letter: string | null | undefined) => HISTORY_STATUSES.get(letter) ?? FAILED

export const getWalletStatus = (letter?: string | null): string => Strings[statusOf(letter).key]

export const getWalletStatusColor = (letter?: string | null): string => statusOf(letter).color

/**
 * The value type includes undefined, so the compiler makes a reader of this table deal with a type
 * that has no entry.
 */
const TEXTS: { readonly [type: number]: StringKey | undefined } = {
  [Constants.TRANSACTION_TYPE_ADD_TO_WALLET]: 'transaction_type_add_to_wallet',
  [Constants.TRANSACTION_TYPE_WITHDRAW_FROM_WALLET]: 'transaction_type_withdraw_from_wallet',
  [Constants.TRANSACTION_TYPE_TRIP_TRANSACTION]: 'transaction_type_trip_transaction',
  [Constants.TRANSACTION_TYPE_SUBSCRIPTION_CHARGES]: 'transaction_type_subscription_charges',
  [Constants.TRANSACTION_TYPE_INCENTIVE]: 'transaction_type_incentive',
  [Constants.TRANSACTION_TYPE_REFERRAL_REWARD]: 'transaction_type_referral_reward',
  [Constants.TRANSACTION_TYPE_PAYOUT]: 'transaction_type_payout',
  [Constants.TRANSACTION_TYPE_PAYIN]: 'transaction_type_payin',
  [Constants.TRANSACTION_TYPE_WALLET_TO_WALLET]: 'transaction_type_wallet_to_wallet',
  [Constants.TRANSACTION_TYPE_WALLET_TRANSACTION_CHARGE]: 'transaction_type_wallet_transaction_charge',
  [Constants.TRANSACTION_TYPE_REWARD]: 'transaction_type_reward',
  [Constants.TRANSACTION_TYPE_DELIVERY_ORDER_PAYMENT]: 'transaction_type_delivery_order_payment',
  [Constants.TRANSACTION_TYPE_DELIVERY_FEE]: 'transaction_type_delivery_fee',
  [Constants.TRANSACTION_TYPE_VENDOR_PAYOUT]: 'transaction_type_vendor_payout',
  [Constants.TRANSACTION_TYPE_DELIVERY_ORDER_CANCELLATION]: 'transaction_type_delivery_order_cancellation',
  [Constants.TRANSACTION_TYPE_DELIVERY_ORDER_REJECTION]: 'transaction_type_delivery_order_rejection',
  [Constants.TRANSACTION_TYPE_DELIVERY_VENDOR_FARE]: 'transaction_type_delivery_vendor_fare',
  [Constants.TRANSACTION_TYPE_DELIVERY_VENDOR_SUBSCRIPTION]: 'transaction_type_delivery_vendor_subscription',
  [Constants.TRANSACTION_TYPE_DELIVERY_VENDOR_CANCELLATION]: 'transaction_type_delivery_vendor_cancellation',
  [Constants.TRANSACTION_TYPE_CASH_TO_CREDIT]: 'transaction_type_cash_to_credit',
  [Constants.TRANSACTION_TYPE_USER_RULES]: 'transaction_type_user_rules',
  [Constants.TRANSACTION_TYPE_TIP]: 'transaction_type_tip',
  [Constants.TRANSACTION_TYPE_DELIVERY_VENDOR_REJECTION]: 'transaction_type_delivery_vendor_rejection',
}

/**
 * The purpose of a wallet transaction; `fallback` if its type has no text. Nothing here uses it. Others may know it by
 * this name, so keep it, but do not build on it.
 */
export function getWalletTransactionDesc(type: number, fallback: string): string {
  // Comes before the lookup, so this type gets an empty text and not the caller's fallback.
  if (type === Constants.REFERAL_DRIVER_TRANSACTOIN) return ''
  const key = TEXTS[type]
  // There is no entry for 99, so the arguments 99 and 'Correction' give 'Correction'.
  return key ? Strings[key] : fallback
}
