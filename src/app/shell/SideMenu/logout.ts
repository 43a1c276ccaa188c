/*
 * Asks the server to end the session and clears the phone only in the reply's callback, so until
 * then the driver stays signed in here.
 */
import { NavigationService } from '#/app/core/navigation/NavigationService'
import { store } from '#/app/core/store/store'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { forgetDriver } from '#/config/resources/signOut'
import { Utils } from '#/config/resources/Utils'
import { loginApi } from '#/net/clients/loginApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** Signs the driver out, if the server agrees. */
export function logout(closeDrawer: () => void): void {
  const { user, is_engage_registered } = store.getState().session
  ProgressDialog.show()
  if (EditionConfig.engageServiceEnable && is_engage_registered) {
    // A bare plus in a URL query can be read as a space, so "+44" becomes "%2B44"; a missing code
    // becomes an empty string.
    const dialCode = user?.dial_code?.replace('+', '%2B') ?? ''
    Utils.deleteBusinessNumberToEngage(dialCode + (user?.phone_number ?? ''))
  }
  loginApi.logout(user?.id ?? '', () => {
    forgetDriver()
    closeDrawer()
    NavigationService.reset('Splash')
  })
}
