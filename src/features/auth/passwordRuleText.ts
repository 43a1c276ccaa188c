import { EditionConfig } from '#/config/edition/EditionConfig'
import { Strings } from '#/strings/Strings'

/** What the edition asks of a new password, in words. */
export function passwordRuleText(): string {
  const { specialCharValidation, passwordMinLength, passwordMaxLength } = EditionConfig
  const rule = specialCharValidation
    ? Strings.validation_invalid_password_with_special_char
    : Strings.validation_invalid_password_length_only
  return Strings.formatString(rule, passwordMinLength, passwordMaxLength)
}
