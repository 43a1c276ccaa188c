import { useState } from 'react'
import { DRIVER_REGISTER_BANK_DETAILS } from '#/config/codes/Constants'
import { registerApi } from '#/net/clients/registerApi'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showFailureToast } from '#/ui/dialogs/toasts'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { useStep } from '../useStep'
import { AddBankAccountUI } from './AddBankAccountUI'
import { paysByBankCode, useBankForm } from './useBankForm'

/** The step in which a newcomer says where his money goes. */
export const AddBankAccount = WarpperComponent(() => {
  const form = useBankForm()
  const moveOn = useStep(DRIVER_REGISTER_BANK_DETAILS)
  const [isSaving, setIsSaving] = useState(false)

  function save() {
    setIsSaving(true)
    registerApi.saveBankDetails(
      form.firstAccount(),
      () => moveOn(),
      (message, errorCode) => {
        setIsSaving(false)
        showFailureToast(message, errorCode)
      },
    )
  }

  function onSubmitClicked() {
    if (!form.check()) return
    if (!paysByBankCode()) return save()
    confirm({
      title: 'Confirm Bank Details?',
      message: `Your selected bank is ${form.values.bankName} and entered account number is ${form.values.accountNumber}`,
      yes: Strings.confirm,
      no: Strings.btnCANCEL,
      onYes: save,
    })
  }

  return (
    <AddBankAccountUI isForRegistration form={form} isSaving={isSaving} onSubmitClicked={onSubmitClicked} />
  )
})
