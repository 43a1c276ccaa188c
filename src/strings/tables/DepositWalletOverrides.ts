/*
 * Renames the wallets and rewords related messages on top of the English table. The named slots
 * are filled by withWords: "{company}" falls back to the brand, but "{supportEmail}" has no
 * fallback, so an edition that gives none would show the slot itself.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The two wallets are deposits and withdrawals. */
export const own = {
  bg_location_message:
    'The {brand} driver app uses location data to send ride requests to the nearest driver once you are online, even when the app is closed or in the background.',
  CashWallet: '{brand} Driver Deposits',
  CreditWallet: '{brand} Driver Withdrawals',
  walletLearnMoreCash: 'Deposits include {brand} ride fares and credit/debit card top-ups.',
  walletLearnMoreCredit: 'Withdrawals include payments made for monthly dispatch subscription fees.',
  transferCredit: 'Transfer to withdrawal',
  BankAccountTitle: 'Bank Account',
  register: 'Congratulations on registering with {brand}!',
  register_msg:
    'Thank you for registering with {company}. Please wait a little while we review the documents you uploaded. If you have any questions, write to {supportEmail}.',
}

/**
 * The later spread wins, so these texts replace the English ones with the same keys.
 */
export const DepositWalletOverrides = { ...EnglishStrings, ...own }
