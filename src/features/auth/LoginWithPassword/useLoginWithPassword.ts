import { useState } from 'react'
import { checkFoMaxAttempts, checkForOtherPhoneValidations } from '#/actions/phoneChecks'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { deviceFields } from '#/features/auth/deviceFields'
import { INVALID_CREDENTIALS, showFailure } from '#/features/auth/failures'
import { useReturnToProof } from '#/features/auth/numberProof'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { loginApi, type PhoneOwner } from '#/net/clients/loginApi'
import { blockUser, getAuthAttept, saveAuthAttempt } from '#/rules/authAttempts'
import { validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { StoreProps } from '#/ui/screen/WarpperComponent'
import { loginWithOTPOnly, loginWithPassword } from './setUpSession'
import { useLoginForm } from './useLoginForm'
import { usePhoneHint } from './usePhoneHint'

const user_type = Number(COMMON_USER_TYPE_DRIVER)

function phoneFault(phone: string): string | undefined {
  if (!phone) return Strings.validation_phone
  return validateMobileNumber(phone) ? undefined : Strings.validation_invalid_phone
}

/** Why the owner of a number cannot sign in. */
function refusal({ is_active, is_blocked }: PhoneOwner): string | undefined {
  if (Number(is_active) === 0) return Strings.account_inactive_msg
  return Number(is_blocked) === 1 ? Strings.account_blocked_msg : undefined
}

/** First the phone number is looked up, then its owner proves who he is by a password or a code. */
export function useLoginWithPassword({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const form = useLoginForm({ session, setSession })
  const { values, country, dial_code, passwordFieldEnabled, user, askForPassword } = form
  const [max_attempt] = useState(session.company_config?.signup_config.max_attempt ?? 4)

  /** The driver has chosen a new password. It takes the place of one that he may have typed here before. */
  const fillIn = (owner: { id: Id }) => (password: string) => {
    askForPassword(true, owner)
    form.set('password', password)
  }

  const openNewPassword = (phone_no: string, id: Id) =>
    NavigationService.navigate('ResetPassword', {
      model: { dial_code, phone_no, user_id: id, onPasswordSet: fillIn({ id }) },
    })

  const askForCode = (phone_no: string, id: Id) =>
    openOtpVerification({ dial_code, phone_no }, () => {
      if (EditionConfig.loginWithOTPOnly) loginWithOTPOnly(id, { dial_code, phone_number: phone_no })
      else openNewPassword(phone_no, id)
    })

  useReturnToProof(
    { dial_code, phone_no: values.phone_number },
    user
      ? {
          OtpVerification: () => askForCode(values.phone_number, user.id),
          ResetPassword: () => openNewPassword(values.phone_number, user.id),
        }
      : {},
  )

  const checkPhone = (phone_number: string) => {
    const goOn = (owner: PhoneOwner | undefined) => {
      ProgressDialog.hide()
      if (!owner?.id) return showErrorToast('User not exists')
      const { id, password } = owner
      const reason = refusal(owner)
      if (reason) return showErrorToast(reason)
      const hasPassword = !EditionConfig.loginWithOTPOnly && !!password
      askForPassword(hasPassword, { id })
      if (!hasPassword) askForCode(phone_number, id)
    }
    ProgressDialog.show()
    loginApi.checkPhoneNumber({ phone_number, dial_code, user_type }, goOn, showFailure)
  }

  const login = (phone_number: string) => {
    const phone = { dial_code, phone_number }
    const userAttempt = getAuthAttept(dial_code, phone_number) + 1
    const refuse = (message: string, errorCode?: number) => {
      if (errorCode === INVALID_CREDENTIALS) {
        saveAuthAttempt(dial_code, phone_number, userAttempt)
        if (userAttempt > max_attempt) blockUser(dial_code, phone_number)
      }
      showFailure(message, errorCode)
    }
    ProgressDialog.show()
    loginApi.login(
      { ...phone, password: values.password, ...deviceFields(), user_type },
      account => loginWithPassword(account, phone),
      refuse,
    )
  }

  const goOnWith = (phone_number: string, isPasswordAsked: boolean) => {
    const fault = phoneFault(phone_number)
    if (fault) return form.refuse('phone_number', fault)
    if (checkForOtherPhoneValidations(phone_number.charAt(0))) return
    if (isPasswordAsked && !values.password) return form.refuse('password', Strings.validation_password)
    if (checkFoMaxAttempts(dial_code, phone_number)) return
    // The configuration may have loaded since this screen opened, and put another country there.
    if (country) setSession('default_country', country)
    if (isPasswordAsked) login(phone_number)
    else checkPhone(phone_number)
  }

  usePhoneHint(values.phone_number, phone => {
    form.onPhoneChanged(phone)
    goOnWith(phone, false)
  })

  return {
    ...form,
    onLoginClicked: () => goOnWith(values.phone_number, passwordFieldEnabled),
    onForgotPassword() {
      if (!user) return
      // This clears the error at the field: after his return the driver need not read that the password is missing.
      form.set('password', values.password)
      const model = { dial_code, phone_no: values.phone_number, user, onPasswordSet: fillIn(user) }
      NavigationService.navigate('ForgotPassword', { model })
    },
  }
}
