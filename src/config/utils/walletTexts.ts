/*
 * Turns the letter of a wallet entry into its text and its colour, both from one table, so that
 * they cannot disagree.
 */
import { type StringKey, Strings } from '#/strings/Strings'

type HistoryStatus = { key: StringKey; color: string }

const LOST = '#FF3360'
const FAILED: HistoryStatus = { key: 'Failed', color: LOST }

/** By the letter that the server writes. */
const HISTORY_STATUSES = new Map<string | null | undefined, HistoryStatus>([
  ['D', { key: 'statusDeducted', color: LOST }],
  ['C', { key: 'statusCredited', color: '#00BD81' }],
  ['W', { key: 'statusWithdraw', color: LOST }],
  ['P', { key: 'Pending', color: '#fdc731' }],
  ['R', { key: 'statusRejected', color: LOST }],
])

/**
 * Letters must match exactly. A missing or unknown one, such as "d", counts as failed.
 */
const statusOf = (letter: string | null | undefined) => HISTORY_STATUSES.get(letter) ?? FAILED

/**
 * The table holds keys, so the text is looked up at the time of the call.
 */
export const getWalletStatus = (letter?: string | null): string => Strings[statusOf(letter).key]

export const getWalletStatusColor = (letter?: string | null): string => statusOf(letter).color
