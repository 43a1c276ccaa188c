/*
 * Mounts the real sign-in screens through `mountStack`, or ends the page and starts them again
 * through `reloadPage`.
 */
import { ForgotPassword } from '#/features/auth/ForgotPassword/ForgotPassword'
import { LoginWithPassword } from '#/features/auth/LoginWithPassword/LoginWithPassword'
import { OtpVerification } from '#/features/auth/OtpVerification/OtpVerification'
import { ResetPassword } from '#/features/auth/ResetPassword/ResetPassword'
import { SelectCountry } from '#/ui/choices/SelectCountry'
import { Elsewhere, mountStack } from './mount'
import { reloadPage } from './reloadPage'

/**
 * Home and Splash need no entry, since `mountStack` adds plain screens for them.
 */
const screens = {
  IntroScreen: Elsewhere,
  LoginWithPassword,
  OtpVerification,
  ForgotPassword,
  ResetPassword,
  SelectCountry,
}

/** For tests: the screens of the sign-in, above the landing screen. */
export const mountSignIn = () => mountStack(screens, [{ name: 'IntroScreen' }])

/**
 * Begins at Splash, not at IntroScreen: `openFirstScreen` then chooses the route.
 */
export const reloadSignIn = () => reloadPage(screens)
