/*
 * Gives an English table in which the driver's secret is called a pin. The keys still speak of
 * passwords, so code that looks them up needs no change, and the shared table supplies what is not
 * reworded here.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The password is a pin. */
export const own = {
  Passwordplaceholder: 'Pin',
  ForgotPasswordTitle: 'Forgot Pin',
  validation_password: 'Please enter pin',
  validation_invalid_password_length_only: 'The pin must be {0} to {1} characters long',
  validation_invalid_password_with_special_char:
    'The pin must be {0} to {1} characters long and must contain at least one special character',
  validation_invalid_password_with_pin: 'Please enter valid PIN',
  Changepassword: 'Change Pin',
  pleaseEnterNewPassword: 'Please enter new pin',
  pleaseEnterOldPassword: 'Please enter old pin',
  pleaseEnterConfirmPassword: 'Please enter confirm pin',
  passwordNotMatched: "New pin and confirm pin doesn't match",
  oldPasswordPlaceholder: 'Old Pin',
  NewpasswordPlaceholder: 'New Pin',
  ConfirmpasswordPlaceholder: 'Confirm Pin',
  ChangepasswordHeader: 'Change Pin',
  ResetpasswordHeaderTitle: 'Reset Pin',
  Newpassword: 'New pin',
  Confirmpassword: 'Confirm pin',
  btnForgotpassword: 'FORGOT PIN',
  btnChange: 'CHANGE PIN',
}

/**
 * Later spreads win, so `own` must come second: validation_password then reads "Please enter pin".
 * With the order reversed, the shared English would replace each rewording whose key it also
 * holds.
 */
export const PinWordingEnglish = { ...EnglishStrings, ...own }
