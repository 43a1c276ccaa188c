import { EditionConfig } from '#/config/edition/EditionConfig'
import { getRemainingBlockTime } from '#/rules/authAttempts'
import { secondsToHms } from '#/rules/durations'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'

/** Whether a mobile number must not start with this digit. If so, the driver is told. */
export function checkForOtherPhoneValidations(firstCharacter: string): boolean {
  const { limit_first_char_mobile_number, limit_first_char_mobile_number_array: refused } = EditionConfig
  if (!limit_first_char_mobile_number || !refused.includes(firstCharacter)) return false
  showToast(Strings.formatString(Strings.ValidationPhoneNotStartsWith, refused.join('/')))
  return true
}

/** Whether the number is blocked after too many attempts. If so, the driver is told for how long. */
export function checkFoMaxAttempts(dialCode: string, phone: string, isResend = false): boolean {
  const remaining = getRemainingBlockTime(dialCode, phone, isResend)
  if (!remaining) return false
  const text = isResend ? Strings.exceeded_max_resend_attempts : Strings.exceeded_max_login_attempts
  showErrorToast(Strings.formatString(text, secondsToHms(remaining / 1000)))
  return true
}
