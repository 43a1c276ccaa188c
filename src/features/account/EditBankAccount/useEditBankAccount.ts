import { useRoute } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent } from 'react'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import { showFailure } from '#/features/auth/failures'
import { useBankForm } from '#/features/registration/AddBankAccount/useBankForm'
import { registerApi } from '#/net/clients/registerApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'
import { myProfileApis, type StoredAccount } from '../myProfileApis'
import { driverId } from '../signedIn'

const SAVINGS = 1

export function useEditBankAccount() {
  const route = useRoute()
  const form = useBankForm()
  const stored = useLoaded<StoredAccount>(
    useCallback(
      (onSuccess, onError) => myProfileApis.getBankDetails(driverId() ?? '', onSuccess, onError),
      [],
    ),
  )

  const fillIn = useEffectEvent((account: StoredAccount) => {
    const texts = [
      ['bankName', account.bank_name],
      ['accountHolderName', account.account_name],
      ['accountNumber', account.account_number],
      ['ifsc', account.ifsc],
    ] as const
    for (const [name, text] of texts) if (text) form.set(name, String(text))
    const type = Number(account.account_type)
    if (type)
      form.onBankAccountTypeSelected(
        type === SAVINGS ? Strings.AccountTypeSavings : Strings.AccountTypeChequings,
      )
  })
  useEffect(() => {
    if (stored.data) fillIn(stored.data)
  }, [stored.data])

  function finish(): void {
    ProgressDialog.hide()
    showToast(Strings.bank_details_updated)
    NavigationService.close(route)
  }

  function onSubmitClicked(): void {
    // An account that the driver has not seen must not be overwritten.
    if (!stored.data) {
      stored.reload()
      return
    }
    if (!form.check()) return
    ProgressDialog.show()
    if (Object.keys(stored.data).length > 0)
      myProfileApis.saveBankDetails({ _path: driverId() ?? '', ...form.account() }, finish)
    else registerApi.saveBankDetails(form.firstAccount(), finish, showFailure)
  }

  return { form, onSubmitClicked }
}
