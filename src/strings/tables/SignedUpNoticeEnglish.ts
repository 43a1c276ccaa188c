import { EnglishStrings } from '#/strings/EnglishStrings'

/** The sign-up ends with the promise of an e-mail, and asks for a city instead of an address. */
export const own = {
  register: "YOU'RE ALL SIGNED UP!",
  register_msg:
    "Congratulations, you've completed the driver sign up process. You'll be notified within 24 hours via email, once your application has been approved.",
  HomeAddressplaceholder: 'City',
  WelcomeDriverApp: 'Welcome to \n{0} app',
  Manufacturerplaceholder: 'Manufactured year',
  val_manufacturer: 'Please enter Manufactured year',
  start_ride: 'Start Ride',
  NewBroadcastHeaderTitle: 'New Job Request',
  let_s_pick: 'Ready to Pick Up',
  paymentMessage: 'Payments made are non-refundable. Please see Section 7 in our Terms & Conditions.',
}

export const SignedUpNoticeEnglish = { ...EnglishStrings, ...own }
