import { EnglishStrings } from '#/strings/EnglishStrings'

/** Points are coins, and a cash top-up shows where to send the money. */
export const own = {
  lblEHailing: '{brand}',
  E_hailing_message: 'Enable {brandInLowerCase} to take taxi ride request.',
  CashPending_Status: '{bankAccount} {bankName} \n {company} \n {supportPhone}',
  total_points: 'Total Coins',
  walletWithdrawRequest: 'Withdrawal is successful \n Contact our admin after 24hr',
}

export const CoinWalletOverrides = { ...EnglishStrings, ...own }
