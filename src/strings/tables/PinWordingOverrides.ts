/*
 * Builds an English table that says PIN in capitals and replaces several notices about
 * registration, the wallet and subscription plans. The wording is held under the existing keys and
 * then laid over the shared English. Two kinds of placeholder meet here: numbered ones such as
 * {0}, and named ones such as {brand} or {supportEmail}. Nothing in this module fills either kind;
 * the strings keep their braces when the table is built.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The password is a PIN, and the notices name the brand. */
export const own = {
  Passwordplaceholder: 'Enter PIN',
  ForgotPasswordTitle: 'Forgot PIN',
  validation_password: 'Please enter PIN',
  validation_invalid_password_length_only: 'The PIN must be {0} to {1} characters long',
  validation_invalid_password_with_special_char:
    'The PIN must be {0} to {1} characters long and must contain at least one special character',
  validation_invalid_password_with_pin: 'The PIN must be digits only.',
  Changepassword: 'Change PIN',
  pleaseEnterNewPassword: 'Please enter new PIN',
  pleaseEnterOldPassword: 'Please enter old PIN',
  pleaseEnterConfirmPassword: 'Please enter confirm PIN',
  passwordNotMatched: "New PIN and confirm PIN doesn't match",
  oldPasswordPlaceholder: 'Old PIN',
  NewpasswordPlaceholder: 'New PIN',
  ConfirmpasswordPlaceholder: 'Confirm PIN',
  ChangepasswordHeader: 'Change PIN',
  ResetpasswordHeaderTitle: 'Reset PIN',
  Newpassword: 'New PIN',
  Confirmpassword: 'Confirm PIN',
  password_changed: 'PIN changed',
  password_changed_msg: 'PIN has been changed successfully. Please login again with new PIN.',
  setPasswordPlaceHolder: 'Set PIN',
  INTROPAGE1_TITLE: 'Get trips instantly',
  register_msg: 'Thank you for registering with {0}. We will verify your details and get back to you soon.',
  register_back_msg:
    'Thanks for connecting with us. To verify your details please contact our support team for further verification and activate your account.',
  PendingRegistrationMsg: 'Your registration process is pending, do you want to proceed?',
  walletLearnMoreCash:
    'You can make a request to Add money to your wallet. Also you can add money through cash and bank apps.',
  walletLearnMoreCredit:
    'Trip fees will be deducted from credit wallet. Please note that you can not transfer money back to your cash wallet.',
  Cash: 'Cash or Bank App',
  E_hailing_message: '',
  lblEHailing: '{taxiBrand}',
  DetailInfo: 'Thank you for using the {brand} app.',
  PleaseSelectService: 'Welcome to {brand}',
  no_services_msg:
    'You have no subscription plan. The {brand} administrator will assign one and let you know. Questions? Write to {supportEmail}.',
  no_service_area_assigned:
    'You have no subscription plan. The {brand} administrator will assign one and let you know. Questions? Write to {supportEmail}.',
}

/**
 * Copies both objects into a new one and leaves EnglishStrings as it was. A key in `own` replaces
 * the shared text as a whole, so a reworded notice must carry its own placeholders.
 * no_services_msg and no_service_area_assigned hold the same sentence twice, so a change to one
 * belongs in the other too.
 */
export const PinWordingOverrides = { ...EnglishStrings, ...own }
