/*
 * Takes the contact form through two stages, told apart by `userData`. While that is undefined,
 * `submit` checks the number and looks it up. The answer fills `userData`, with a `user_id` only
 * if the passenger is known, and the next `submit` requires a name before it starts the trip or
 * opens the price screen. Editing the number clears `userData` and so returns to the first stage.
 */
import { useState } from 'react'
import { COMMON_USER_TYPE_PASSENGER } from '#/config/codes/Constants'
import type { CountryRecord } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { StreetPassenger } from '#/core/navigation/params/home'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { NO_SUCH_USER } from '#/features/auth/failures'
import { startStreetPickup } from '#/features/home/streetPickup/startStreetPickup'
import { loginApi } from '#/net/clients/loginApi'
import { validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showFailureToast } from '#/ui/dialogs/toasts'
import { useForm } from '#/ui/forms/useForm'

export function useStreetPickUpInfo(params: RouteParams['StreetPickUpInfo']) {
  // The default is read once, when the form opens. A later change of it in the store does not
  // alter the driver's choice.
  const [country, setCountry] = useState(store.getState().session.default_country)
  const { values, set, refuse, field } = useForm({ phone: '', name: '' })
  /** The person with the phone number in the field. `undefined` until the number has been looked up. */
  const [userData, setUserData] = useState<StreetPassenger>()
  const dial_code = country?.code ?? ''

  function forgetRider(): void {
    set('name', '')
    setUserData(undefined)
  }

  function onCountrySelected(chosen: CountryRecord): void {
    // With another dial code the number is not that rider's, and the trip would start for the wrong person.
    if (userData?.user_id && chosen.code !== dial_code) forgetRider()
    setCountry(chosen)
  }

  function lookUp(): void {
    // The same object goes into the request and into `userData`, so the stored passenger has the
    // number that was looked up.
    const phone = { dial_code, phone_number: values.phone }
    ProgressDialog.show()
    loginApi.checkPhoneNumber(
      { ...phone, user_type: Number(COMMON_USER_TYPE_PASSENGER) },
      rider => {
        ProgressDialog.hide()
        // Without an id `userData` stays undefined, and the next press asks again.
        if (!rider?.id) return
        // A flag that is missing becomes NaN, which equals neither 0 nor 1, so it stops nobody.
        if (Number(rider.is_active) === 0) return showErrorToast(Strings.account_inactive_msg)
        if (Number(rider.is_blocked) === 1) return showErrorToast(Strings.account_blocked_msg)
        set('name', rider.first_name ?? '')
        setUserData({ user_id: rider.id, ...phone })
      },
      (message, errorCode) => {
        ProgressDialog.hide()
        // An unknown number is a valid outcome: `userData` without a `user_id` shows the name
        // field and leaves it editable.
        if (errorCode === NO_SUCH_USER) setUserData(phone)
        else showFailureToast(message, errorCode)
      },
    )
  }

  return {
    country,
    field,
    isLookedUp: !!userData,
    isKnownRider: !!userData?.user_id,

    onCountrySelected,

    onChangePhoneNumber(text: string): void {
      set('phone', text)
      forgetRider()
    },

    submit(): void {
      const { location, type } = params
      const { phone, name } = values
      if (!phone) refuse('phone', Strings.validation_phone)
      else if (!validateMobileNumber(phone)) refuse('phone', Strings.validation_invalid_phone)
      else if (!userData) lookUp()
      else if (!name.trim()) refuse('name', Strings.validation_name)
      else if (type === 1) startStreetPickup(params, { ...userData, dial_code, name })
      else NavigationService.navigate('StreetPickupTrip', { location, type, userData: { ...userData, name } })
    },
  }
}
