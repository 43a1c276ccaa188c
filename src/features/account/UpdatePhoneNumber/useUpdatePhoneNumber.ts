import { askToSignInAgain } from '#/actions/signOut'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { keepAsker } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { driverId } from '#/features/account/signedIn'
import { showFailure } from '#/features/auth/failures'
import { useReturnToProof } from '#/features/auth/numberProof'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { holds } from '#/net/clients/fields'
import { registerApi } from '#/net/clients/registerApi'
import { validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useForm, useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'

type Phone = { dial_code: string; phone_number: string }

function tellOfChange(): void {
  ProgressDialog.hide()
  askToSignInAgain({ title: Strings.numberChanges, message: Strings.numberChangesMsg })
}

/**
 * Whether the server already has this number for the driver, though the phone does not know it: an earlier change went
 * through, but its reply was lost.
 */
async function isChanged(user_id: Id, phone: Phone): Promise<boolean> {
  if (holds(store.getState().session.user ?? {}, phone)) return false
  const { user } = await DriverProfileApi.getUserProfileAPIPromise(user_id)
  return holds(user, phone)
}

/** Sends a code to the new number, and changes the account once the driver has entered it. */
function proveNumber(user_id: Id, phone: Phone): void {
  const update = () =>
    DriverProfileApi.updateDriverApi({ _path: user_id, ...phone }, tellOfChange, showFailure)
  openOtpVerification({ dial_code: phone.dial_code, phone_no: phone.phone_number }, update)
}

/** Checks the password and that the new number is free, then has the driver prove the number. */
function changeNumber(user_id: Id, password: string, phone: Phone): void {
  const onTaken = async (...failure: Parameters<typeof showFailure>) =>
    (await keepAsker(isChanged(user_id, phone).catch(() => false))) ? tellOfChange() : showFailure(...failure)

  ProgressDialog.show()
  registerApi.checkPassword(
    { user_id, password },
    data => {
      if (!data) return ProgressDialog.hide()
      const owner = { ...phone, user_type: COMMON_USER_TYPE_DRIVER }
      registerApi.checkUserApi(owner, () => proveNumber(user_id, phone), onTaken)
    },
    // The error code is left out: the text that belongs to it speaks of signing in.
    message => showFailure(message),
  )
}

/**
 * After a reload everything but the password is filled in again, and the screen that asks for the code is open again.
 */
export function useUpdatePhoneNumber() {
  const number = useKeptForm({ mobileNumber: '' })
  const secret = useForm({ password: '' })
  const [country, setCountry] = useKept('country', store.getState().session.default_country)
  const user_id = driverId() ?? ''
  const phone_number = number.values.mobileNumber.trim()
  const phone = { dial_code: country?.code ?? '', phone_number }

  useReturnToProof(
    { dial_code: phone.dial_code, phone_no: phone_number },
    { OtpVerification: () => proveNumber(user_id, phone) },
  )

  function onSubmitClicked() {
    const { password } = secret.values
    if (!phone_number) return number.refuse('mobileNumber', Strings.validation_phone)
    if (!country || !validateMobileNumber(phone_number))
      return number.refuse('mobileNumber', Strings.validation_invalid_phone)
    if (!password) return showErrorToast(Strings.pleaseEnterCurrentPassword)
    changeNumber(user_id, password, phone)
  }

  return { number, secret, country, setCountry, onSubmitClicked }
}
