import { EditionConfig } from '#/config/edition/EditionConfig'
import { validatePassword } from '#/rules/validators'
import { Strings } from '#/strings/Strings'

/** Whether the password obeys the rule that `passwordRuleText` shows the driver. */
export function isAllowedPassword(password: string): boolean {
  const hasSpecial = !EditionConfig.specialCharValidation || /[!@#$%^&*]/.test(password)
  return hasSpecial && validatePassword(password)
}

/** What the edition asks of a new password, in words. */
export function passwordRuleText(): string {
  const { specialCharValidation, passwordMinLength, passwordMaxLength } = EditionConfig
  const rule = specialCharValidation
    ? Strings.validation_invalid_password_with_special_char
    : Strings.validation_invalid_password_length_only
  return Strings.formatString(rule, passwordMinLength, passwordMaxLength)
}
