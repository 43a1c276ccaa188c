import { EditionConfig } from '#/config/edition/EditionConfig'
import { getRemainingBlockTime } from '#/rules/authAttempts'
import { secondsToHms } from '#/rules/durations'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'

/** Tells the driver when a mobile number may not begin so. */
export function checkForOtherPhoneValidations(firstCharacter: string): boolean {
  const { limit_first_char_mobile_number, limit_first_char_mobile_number_array: refused } = EditionConfig
  if (!limit_first_char_mobile_number || !refused.includes(firstCharacter)) return false
  showToast(Strings.formatString(Strings.ValidationPhoneNotStartsWith, refused.join('/')))
  return true
}

/** Tells the driver when a number is blocked, and how long. */
export function checkFoMaxAttempts(dialCode: string, phone: string, isResend = false): boolean {
  const remaining = getRemainingBlockTime(dialCode, phone, isResend)
  if (!remaining) return false
  const text = isResend ? Strings.exceeded_max_resend_attempts : Strings.exceeded_max_login_attempts
  showErrorToast(Strings.formatString(text, secondsToHms(remaining / 1000)))
  return true
}
