import { EditionConfig } from '#/config/edition/EditionConfig'
import { myProfileApis } from '#/features/account/myProfileApis'
import { driverId } from '#/features/account/signedIn'
import { AddBankAccountUI } from '#/features/registration/AddBankAccount/AddBankAccountUI'
import type { StoredAccount } from '#/net/clients/RegistrationRecords'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { useEditBankAccount } from './useEditBankAccount'

const loadAccount: Load<StoredAccount> = (onSuccess, onError) =>
  myProfileApis.getBankDetails(driverId() ?? '', onSuccess, onError)

function Editor({ stored }: { stored: StoredAccount }) {
  const { form, onSubmitClicked } = useEditBankAccount(stored)
  const { disabledEditBankDetails } = EditionConfig
  return (
    <AddBankAccountUI
      form={form}
      button={<Button title={Strings.btnsave} disabled={disabledEditBankDetails} onPress={onSubmitClicked} />}
    />
  )
}

/**
 * Shows where the driver's money goes, and lets him change it. He can edit only after his present account has loaded,
 * so he never overwrites one that he has not seen.
 */
export function EditBankAccount() {
  const account = useLoaded(loadAccount)
  return (
    <MainContainer header={backHeader(Strings.BankAccountTitle)}>
      <WhenLoaded loaded={account}>{stored => <Editor stored={stored} />}</WhenLoaded>
    </MainContainer>
  )
}
