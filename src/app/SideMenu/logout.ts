/*
 * Signs the driver out in two stages. `logout` first asks the server, and only the callback given
 * to `loginApi.logout` empties the session and trip fields in the store, closes the drawer and
 * resets to the splash. Until that callback runs, the driver stays signed in on the phone.
 */
import { EditionConfig } from '#/config/EditionConfig'
import { hasSupportChat } from '#/config/hasSupportChat'
import { SupportChat } from '#/live/SupportChat'
import { stopMQTTService } from '#/live/stopMQTTService'
import { loginApi } from '#/net/loginApi'
import { Utils } from '#/resources/Utils'
import { ProgressDialog } from '#/ui/ProgressDialog'
import { NavigationService } from '../NavigationService'
import { setSessionField, setTripField, store } from '../store/store'

/** Forgets the driver, once the server has. */
function forgetDriver(): void {
  const { dispatch } = store
  stopMQTTService()
  dispatch(setSessionField('user', {}))
  dispatch(setSessionField('HomeArray', []))
  dispatch(setTripField('trip', {}))
  dispatch(setTripField('tripPath', []))
  dispatch(setSessionField('is_logged_in', false))
  dispatch(setSessionField('token', ''))
  dispatch(setSessionField('vehicle_id', undefined))
  dispatch(setSessionField('vehicle_type_id', undefined))
  if (hasSupportChat()) SupportChat.clearFreshchat()
  dispatch(setSessionField('company', {}))
}

/** Signs the driver out, if the server agrees. */
export function logout(closeDrawer: () => void): void {
  const { user, is_engage_registered } = store.getState().session
  ProgressDialog.show()
  if (EditionConfig.engageServiceEnable && is_engage_registered) {
    // Escapes the plus sign, which a query string would read as a space: "+49" becomes "%2B49". A
    // missing dial code gives an empty text.
    const dialCode = user?.dial_code?.replace('+', '%2B') ?? ''
    Utils.deleteBusinessNumberToEngage(dialCode + (user?.phone_number ?? ''))
  }
  loginApi.logout(user?.id ?? '', () => {
    // Clear the store before the reset, so that the splash opens on a session already marked as
    // signed out.
    forgetDriver()
    closeDrawer()
    NavigationService.reset('Splash')
  })
}
