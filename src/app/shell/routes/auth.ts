/*
 * Supplies the rows for signing in and registering, all of which slide in from the right.
 * IntroScreen is imported directly, because a signed-out driver lands on it and should not wait
 * for another script. The password and OTP screens load through `onDemand`, and the registration
 * steps show `PlainScreen`.
 */
import type { AuthParams } from '#/app/core/navigation/params/auth'
import { onDemand } from '#/app/shell/onDemand'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { IntroScreen } from '#/features/auth/IntroScreen/IntroScreen'
import { noGesture, type Routes, slide } from './Route'

/**
 * IntroScreen alone turns the swipe off. Its two spreads set different keys, so their order does
 * not matter.
 */
export const authRoutes: Routes<AuthParams> = {
  IntroScreen: { screen: IntroScreen, ...noGesture, ...slide },
  ForgotPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/ForgotPassword/ForgotPassword')).ForgotPassword,
    ),
    ...slide,
  },
  LoginWithPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/LoginWithPassword/LoginWithPassword')).LoginWithPassword,
    ),
    ...slide,
  },
  OtpVerification: {
    screen: onDemand(
      async () => (await import('#/features/auth/OtpVerification/OtpVerification')).OtpVerification,
    ),
    ...slide,
  },
  ResetPassword: {
    screen: onDemand(async () => (await import('#/features/auth/ResetPassword/ResetPassword')).ResetPassword),
    ...slide,
  },
  RegisterBasicDetails: { screen: PlainScreen, ...slide },
  AddBankAccount: { screen: PlainScreen, ...slide },
  DriverExtraFields: { screen: PlainScreen, ...slide },
  UploadDocumentsDriver: { screen: PlainScreen, ...slide },
  AddVehicle: { screen: PlainScreen, ...slide },
  VehicleExtraFields: { screen: PlainScreen, ...slide },
  UploadDocumentsVehicle: { screen: PlainScreen, ...slide },
}
