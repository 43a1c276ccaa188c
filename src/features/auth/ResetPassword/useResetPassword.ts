import { useState } from 'react'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { deviceFields } from '#/features/auth/deviceFields'
import { showFailure } from '#/features/auth/failures'
import { isAllowedPassword, passwordRuleText } from '#/features/auth/passwordRule'
import { loginApi } from '#/net/clients/loginApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

const user_type = Number(COMMON_USER_TYPE_DRIVER)

type Field = 'newPassword' | 'confirmPassword'

/** What is wrong with the first field that is not right. */
function findFault(password: string, confirmation: string): Partial<Record<Field, string>> | undefined {
  if (!password) return { newPassword: Strings.pleaseEnterNewPassword }
  if (!isAllowedPassword(password)) return { newPassword: passwordRuleText() }
  if (!confirmation) return { confirmPassword: Strings.pleaseEnterConfirmPassword }
  if (confirmation !== password) return { confirmPassword: Strings.passwordNotMatched }
}

export function useResetPassword(model: RouteParams['ResetPassword']['model']) {
  const { dial_code, phone_no: phone_number, user_id, onPasswordSet } = model
  const [texts, setTexts] = useState<Record<Field, string>>({ newPassword: '', confirmPassword: '' })
  const [errors, setErrors] = useState<Partial<Record<Field, string>>>({})

  return {
    texts,
    errors,
    onTextChanged(field: Field, text: string) {
      setTexts(known => ({ ...known, [field]: text }))
      setErrors(known => ({ ...known, [field]: undefined }))
    },
    onSubmitClicked() {
      const password = texts.newPassword.trim()
      const fault = findFault(password, texts.confirmPassword.trim())
      if (fault) return setErrors(fault)
      const finish = () => {
        ProgressDialog.hide()
        onPasswordSet?.(password)
        NavigationService.goBack()
      }
      ProgressDialog.show()
      const credentials = { dial_code, phone_number, password, ...deviceFields(), user_type }
      loginApi.setPassword(user_id, credentials, finish, showFailure)
    },
  }
}
