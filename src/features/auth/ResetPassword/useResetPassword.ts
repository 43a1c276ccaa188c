/*
 * Checks a new password on the phone and sends it to the server for the user named in the route's
 * model. The first check that fails marks its field and ends the attempt, so one refusal is made
 * at a time. Success hands the password to whoever opened the screen and closes it; failure leaves
 * the form as it is.
 */
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { deviceFields } from '#/features/auth/deviceFields'
import { showFailure } from '#/features/auth/failures'
import { useNumberProof } from '#/features/auth/numberProof'
import { isAllowedPassword, passwordRuleText } from '#/features/auth/passwordRule'
import { loginApi } from '#/net/clients/loginApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { useForm } from '#/ui/forms/useForm'

const user_type = Number(COMMON_USER_TYPE_DRIVER)

export function useResetPassword(model: RouteParams['ResetPassword']['model']) {
  const { dial_code, phone_no: phone_number, user_id, onPasswordSet } = model
  const form = useForm({ newPassword: '', confirmPassword: '' })
  useNumberProof(model, 'ResetPassword')

  function onSubmitClicked() {
    // The trimmed text is what gets checked, sent and handed on: ' abcdefg# ' counts as 8
    // characters. Blanks inside stay.
    const password = form.values.newPassword.trim()
    const confirmation = form.values.confirmPassword.trim()
    if (!password) return form.refuse('newPassword', Strings.pleaseEnterNewPassword)
    if (!isAllowedPassword(password)) return form.refuse('newPassword', passwordRuleText())
    if (!confirmation) return form.refuse('confirmPassword', Strings.pleaseEnterConfirmPassword)
    if (confirmation !== password) return form.refuse('confirmPassword', Strings.passwordNotMatched)
    // The callback gets the password before the screen closes.
    const finish = () => {
      ProgressDialog.hide()
      onPasswordSet?.(password)
      NavigationService.goBack()
    }
    // Shown only after all checks have passed, as a refusal has no step that would hide it. Both
    // outcomes of the request do.
    ProgressDialog.show()
    const credentials = { dial_code, phone_number, password, ...deviceFields(), user_type }
    loginApi.setPassword(user_id, credentials, finish, showFailure)
  }

  return { form, onSubmitClicked }
}
