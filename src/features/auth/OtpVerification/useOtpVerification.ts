import { useRoute } from '@react-navigation/native'
import { useRef, useState } from 'react'
import { checkFoMaxAttempts } from '#/actions/phoneChecks'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { INVALID_CREDENTIALS, showFailure } from '#/features/auth/failures'
import { otpVerificationApi } from '#/features/auth/otpVerificationApi'
import { blockUser, getAuthAttept, saveAuthAttempt, unblockUser } from '#/rules/authAttempts'
import { isDigit } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { StoreProps } from '#/ui/screen/WarpperComponent'
import { useResend } from './useResend'
import { useSmsCode } from './useSmsCode'

const LENGTH = 4

/** Has the server check the code. Wrong codes count for the phone number, together with wrong passwords. */
export function useOtpVerification(
  model: RouteParams['OtpVerification']['model'],
  { session }: Pick<StoreProps, 'session'>,
) {
  const route = useRoute()
  const { dial_code, phone_no, onVerified } = model
  const [enteredOtp, setEnteredOtp] = useState('')
  const [max_attempt] = useState(session.company_config?.signup_config.max_attempt ?? 4)
  const resend = useResend(model, max_attempt)
  const isChecking = useRef(false)

  const accept = () => {
    ProgressDialog.hide()
    unblockUser(dial_code, phone_no)
    unblockUser(dial_code, phone_no, true)
    // If the driver has left this screen meanwhile, such as for a job, nothing more may open.
    if (!NavigationService.isOpen(route)) return
    // This screen closes first, so that the next screen opens right above the one that asked for the code.
    NavigationService.close(route)
    onVerified()
  }

  const verifyOTP = (otp: string) => {
    if (isChecking.current || checkFoMaxAttempts(dial_code, phone_no)) return
    const attempt = getAuthAttept(dial_code, phone_no) + 1
    if (attempt > max_attempt) {
      blockUser(dial_code, phone_no)
      return showErrorToast(Strings.exceeded_max_attempts)
    }
    const refuse = (message: string, errorCode?: number) => {
      isChecking.current = false
      // Only a refusal of the code itself counts as a wrong attempt.
      if (errorCode !== INVALID_CREDENTIALS) return showFailure(message, errorCode)
      ProgressDialog.hide()
      saveAuthAttempt(dial_code, phone_no, attempt)
      showErrorToast(Strings.wrong_otp)
    }
    isChecking.current = true
    ProgressDialog.show()
    otpVerificationApi.verifyOtp({ phone_number: phone_no, dial_code, otp }, accept, refuse)
  }

  useSmsCode(setEnteredOtp, verifyOTP)

  const isComplete = enteredOtp.length === LENGTH && isDigit(enteredOtp)
  return {
    ...resend,
    enteredOtp,
    setEnteredOtp,
    isComplete,
    verifyOTP() {
      if (isComplete) verifyOTP(enteredOtp)
    },
  }
}
