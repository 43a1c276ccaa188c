/*
 * Turns the wallet's vocabulary into units and the toll's into parking charges, while the keys
 * keep speaking of wallets and tolls. Callers go on using the same keys, and texts not listed here
 * come from the shared English. Cash units and credit units remain two separate balances in the
 * wording, so the two must not be mixed up when a text is edited.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The wallet holds units, and tolls are parking charges. */
export const own = {
  tolls: '+ Parking Charges',
  ViewTollsHeaderTitle: 'View Parking Charges',
  AddTollTitle: 'Add Parking Charge',
  confirm_tolls_fare: 'Confirm Parking Charge',
  tollAdded: 'Parking charges added sucessfully',
  CashWallet: 'Cash Units',
  CreditWallet: 'Credit Units',
  aboutCreditWallet: 'about Credit units',
  aboutCashWallet: 'about Cash units',
  TopupCreditWallet: 'Topup Credit Units',
  TopupCreditwallet: 'Top up to Units',
  walletLearnMoreCash:
    'You can make a request to Add units to your units. Also you can add units through online payment or using credit/debit card',
  walletLearnMoreCredit:
    'Trip fees and taxes will be deducted from credit units. Please note that you can not transfer units back to your cash units.',
  walletbalance: 'Your units balance',
  AddedToWallet: 'Added To Units',
  SubscribeInfo:
    'Tap on any plan to select and the amount will be deducted from your cash units,so make sure that you have enough balance',
  Per_Ride_From_Your_Wallet_For_Every_Ride: ' per ride from your credit units for every ride.',
  Error_3001: 'Your units balance is insufficient!',
  Wallet: 'Units',
  wallet_payment: 'Units Payment',
  ValidationWithdrawAmount: 'Withdrawal amount can not be greater than cash units balance!!',
  credited_to_wallet: 'Credited to units',
  TopUpAmount: 'Amount to be added to the units',
  transaction_type_add_to_wallet: 'Added To Units',
  transaction_type_withdraw_from_wallet: 'Withdraw From Units',
  transaction_type_wallet_to_wallet: 'Units to units',
  transaction_type_wallet_transaction_charge: 'Units Transfer Charges',
  ValidationSelectCard: 'Please select payment option to add units',
  amountCardCollect: 'Amount collect from card',
}

/**
 * TopupCreditWallet and TopupCreditwallet differ in the case of one letter and carry different
 * texts, so both survive the merge as separate entries. Per_Ride_From_Your_Wallet_For_Every_Ride
 * starts with a space, which lets it follow a price directly: "$2" and this text give "$2 per ride
 * from your credit units for every ride."
 */
export const UnitsWalletOverrides = { ...EnglishStrings, ...own }
