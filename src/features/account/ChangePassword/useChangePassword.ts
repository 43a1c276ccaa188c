/*
 * Checks a password change step by step and sends it to the server. The first check that fails
 * refuses its field and ends the attempt, so no request leaves with bad input. After success the
 * driver is asked to sign in again.
 */
import { askToSignInAgain } from '#/actions/signOut'
import { settingsApi } from '#/features/account/settingsApi'
import { driverId } from '#/features/account/signedIn'
import { passwordRuleText } from '#/features/auth/passwordRule'
import { validatePassword } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { useForm } from '#/ui/forms/useForm'

export function useChangePassword() {
  const form = useForm({ oldPassword: '', newPassword: '', confirmPassword: '' })

  function onSubmitClicked() {
    // The old password is sent as typed. The trim further down merely tests whether it is blank.
    const { oldPassword } = form.values
    // Both fields are trimmed before they are compared and sent: a stray blank in the password would lock the driver
    // out.
    const new_password = form.values.newPassword.trim()
    const confirmation = form.values.confirmPassword.trim()
    if (!oldPassword.trim()) return form.refuse('oldPassword', Strings.pleaseEnterOldPassword)
    if (!new_password) return form.refuse('newPassword', Strings.pleaseEnterNewPassword)
    // The rule is tested on the trimmed text, the same text that is sent.
    if (!validatePassword(new_password)) return form.refuse('newPassword', passwordRuleText())
    if (!confirmation) return form.refuse('confirmPassword', Strings.pleaseEnterConfirmPassword)
    // Comes after the rule check, so a mismatch is reported only for an acceptable new password.
    if (confirmation !== new_password) return form.refuse('confirmPassword', Strings.passwordNotMatched)
    settingsApi.changePasswordApi({ user_id: driverId(), new_password, old_password: oldPassword }, () =>
      askToSignInAgain({ title: Strings.password_changed, message: Strings.password_changed_msg }),
    )
  }

  return { form, onSubmitClicked }
}
