import { deleteBusinessNumberToEngage } from '#/actions/callMasking'
import { forgetDriver } from '#/actions/signOut'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { loginApi } from '#/net/clients/loginApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

/** Signs the driver out, if the server agrees. */
export function logout(closeDrawer: () => void): void {
  const { user, is_engage_registered } = store.getState().session
  ProgressDialog.show()
  if (EditionConfig.engageServiceEnable && is_engage_registered) {
    const dialCode = user?.dial_code?.replace('+', '%2B') ?? ''
    deleteBusinessNumberToEngage(dialCode + (user?.phone_number ?? ''))
  }
  loginApi.logout(user?.id ?? '', () => {
    forgetDriver()
    closeDrawer()
    NavigationService.reset('Splash')
  })
}
