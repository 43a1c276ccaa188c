import { NavigationService } from '#/app/core/navigation/NavigationService'
import { setSessionField, setTripField, store } from '#/app/core/store/store'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { Utils } from '#/config/resources/Utils'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { SupportChat } from '#/live/events/SupportChat'
import { loginApi } from '#/net/clients/loginApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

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
    const dialCode = user?.dial_code?.replace('+', '%2B') ?? ''
    Utils.deleteBusinessNumberToEngage(dialCode + (user?.phone_number ?? ''))
  }
  loginApi.logout(user?.id ?? '', () => {
    forgetDriver()
    closeDrawer()
    NavigationService.reset('Splash')
  })
}
