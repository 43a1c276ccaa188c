import { useState } from 'react'
import { askToSignInAgain } from '#/actions/signOut'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { driverId } from '#/features/account/signedIn'
import { showFailure } from '#/features/auth/failures'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { holds } from '#/net/clients/fields'
import { registerApi } from '#/net/clients/registerApi'
import { validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { keepAsker } from '#/ui/dialogs/createLayer'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useForm } from '#/ui/forms/useForm'

type Phone = { dial_code: string; phone_number: string }

function tellOfChange(): void {
  ProgressDialog.hide()
  askToSignInAgain({ title: Strings.numberChanges, message: Strings.numberChangesMsg })
}

/** Whether the number is the driver's by now, though the phone has not heard of it: an earlier reply was lost. */
async function isChanged(user_id: Id, phone: Phone): Promise<boolean> {
  if (holds(store.getState().session.user ?? {}, phone)) return false
  const { user } = await DriverProfileApi.getUserProfileAPIPromise(user_id)
  return holds(user, phone)
}

/** Checks the password, then that the number is free, then that it is the driver's; only then is it stored. */
function changeNumber(user_id: Id, password: string, phone: Phone): void {
  const update = () =>
    DriverProfileApi.updateDriverApi({ _path: user_id, ...phone }, tellOfChange, showFailure)
  const sendCode = () =>
    openOtpVerification({ dial_code: phone.dial_code, phone_no: phone.phone_number }, update)
  const onTaken = async (...failure: Parameters<typeof showFailure>) =>
    (await keepAsker(isChanged(user_id, phone).catch(() => false))) ? tellOfChange() : showFailure(...failure)

  ProgressDialog.show()
  registerApi.checkPassword(
    { user_id, password },
    data => {
      if (data) registerApi.checkUserApi({ ...phone, user_type: COMMON_USER_TYPE_DRIVER }, sendCode, onTaken)
      else ProgressDialog.hide()
    },
    // Without its code: the text for that speaks of a sign-in.
    message => showFailure(message),
  )
}

export function useUpdatePhoneNumber() {
  const form = useForm({ mobileNumber: '', password: '' })
  const [country, setCountry] = useState(store.getState().session.default_country)

  function onSubmitClicked() {
    const { password } = form.values
    const phone_number = form.values.mobileNumber.trim()
    if (!phone_number) return form.refuse('mobileNumber', Strings.validation_phone)
    if (!country || !validateMobileNumber(phone_number))
      return form.refuse('mobileNumber', Strings.validation_invalid_phone)
    if (!password) return showErrorToast(Strings.pleaseEnterCurrentPassword)
    changeNumber(driverId() ?? '', password, { dial_code: country.code, phone_number })
  }

  const onClickCountry = () => NavigationService.navigate('SelectCountry', { onSelect: setCountry })

  return { form, country, onClickCountry, onSubmitClicked }
}
