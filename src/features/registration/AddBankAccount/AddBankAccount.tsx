/*
 * Checks the entered bank account, saves it through registerApi and then moves the registration
 * on. The entries, their checks and the record to send come from useBankForm, while
 * AddBankAccountUI draws the fields around the button given here. A tap runs the check first, then
 * a confirmation for the company that pays by bank code, and only then the save.
 */
import { useState } from 'react'
import { DRIVER_REGISTER_BANK_DETAILS } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { RegistrationFlow } from '#/features/registration/RegistrationFlow'
import { StepsItem } from '#/features/registration/StepsItem'
import { stepHeader, useStep } from '#/features/registration/useStep'
import { registerApi } from '#/net/clients/registerApi'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { confirm } from '#/ui/dialogs/confirm'
import { showFailureToast } from '#/ui/dialogs/toasts'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { AddBankAccountUI } from './AddBankAccountUI'
import { paysByBankCode, useBankForm } from './useBankForm'

/** The step of the registration in which the newcomer enters his bank account. */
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
        // A refused save ends the loading state, so that the driver can correct his entries and
        // send them again.
        setIsSaving(false)
        showFailureToast(message, errorCode)
      },
    )
  }

  function onSubmitClicked() {
    // The check has already shown the driver what is wrong, so nothing more is reported here.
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

  const skip = () => RegistrationFlow.navigateToNextScreen(DRIVER_REGISTER_BANK_DETAILS)
  // The second setting overrules the first: if both are true, canSkip is false.
  const canSkip = EditionConfig.showSkipWhileRegister && !EditionConfig.skipBankDetailsDisabled
  return (
    <MainContainer header={stepHeader(Strings.BankAccountTitle, skip, canSkip)}>
      <StepsItem stepNo={DRIVER_REGISTER_BANK_DETAILS} />
      <AddBankAccountUI
        form={form}
        button={<Button title={Strings.btnNext} loading={isSaving} onPress={onSubmitClicked} />}
      />
    </MainContainer>
  )
})
