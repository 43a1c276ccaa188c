/*
 * Types the wallet routes, with params left optional and their fields unchecked.
 */
import type { Coming } from './Coming'

export type WalletParams = Coming<'WalletList' | 'TopUpWallet' | 'AddCard' | 'AddMoneyWallet'>
