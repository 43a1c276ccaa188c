/*
 * Rewords tips, bank transfers and the notice of a pending registration on top of the shared
 * English. Contact and bank details stay as named placeholders, so no real account stands in the
 * table.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** Tips are extras, and a cash top-up is a bank transfer. */
export const own = {
  gotTip: 'You got a extras/tips for this trip',
  gotTipFoodMsg: 'You have received a {0} {1} extras/tips for this order.',
  transaction_type_tip: 'Extras/Tips Added',
  TermsandconditionsApplied: 'Terms & Conditions',
  bankTransfer: 'Bank Transfer',
  walletWithdrawRequest: 'Withdraw request sent',
  register_msg:
    'Your information is pending verification. Approval may take 24 hours. If it is urgent, reach us by {messenger} at {supportPhone}.',
  CashPending_Status:
    'Please transfer the requested amount to our bank account:\n\n{company}\n{bankName} {bankAccount}\n\nThen send the transfer receipt with your name and contact number to {supportPhone} by {messenger}.',
}

/**
 * The line breaks in CashPending_Status survive the merge and set the company and the bank account
 * on lines of their own, apart from the instructions.
 */
export const TipsBankTransferOverrides = { ...EnglishStrings, ...own }
