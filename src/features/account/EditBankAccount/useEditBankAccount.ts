/*
 * Saves the bank details that a driver has edited. The submit handler checks the form, learns
 * whether the server already holds an account, and then either updates that account or registers a
 * first one. Both requests end in the same step, which hides the progress dialog, tells the driver
 * and closes this screen's route.
 */
import { useRoute } from '@react-navigation/native'
import { NavigationService } from '#/core/navigation/NavigationService'
import { myProfileApis } from '#/features/account/myProfileApis'
import { driverId } from '#/features/account/signedIn'
import { showFailure } from '#/features/auth/failures'
import { useBankForm } from '#/features/registration/AddBankAccount/useBankForm'
import type { StoredAccount } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showToast } from '#/ui/dialogs/toasts'

export function useEditBankAccount(stored: StoredAccount) {
  const route = useRoute()
  const form = useBankForm(stored)

  function finish(): void {
    ProgressDialog.hide()
    showToast(Strings.bank_details_updated)
    NavigationService.close(route)
  }

  // An object without keys stands for "no account yet". So `{}` leads to the registration call
  // with `firstAccount()`, while an object with even one field leads to the update under the
  // driver's id.
  function save(held: StoredAccount): void {
    ProgressDialog.show()
    if (Object.keys(held).length > 0)
      myProfileApis.saveBankDetails({ _path: driverId() ?? '', ...form.account() }, finish)
    else registerApi.saveBankDetails(form.firstAccount(), finish, showFailure)
  }

  function onSubmitClicked(): void {
    if (!form.check()) return
    if (Object.keys(stored).length > 0) save(stored)
    // An earlier save may have reached the server though its reply was lost. So the server is asked first, or there
    // would be two accounts.
    else myProfileApis.getBankDetailsToSave(driverId() ?? '', save)
  }

  return { form, onSubmitClicked }
}
