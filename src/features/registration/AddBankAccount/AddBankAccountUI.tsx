import { DRIVER_REGISTER_BANK_DETAILS } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { RadioGroup } from '#/ui/choices/RadioGroup'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { FormBody, Labelled } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { RegistrationFlow } from '../RegistrationFlow'
import { StepsItem } from '../StepsItem'
import { stepHeader } from '../useStep'
import type { BankForm } from './useBankForm'

type Props = { form: BankForm; isForRegistration: boolean; isSaving?: boolean; onSubmitClicked: () => void }

/** A number or code that no dictionary and no memory of the phone should touch. */
const asCode = { autoCapitalize: 'characters', autoComplete: 'off' } as const

/** The form for a bank account, as a step of the registration or as a screen of the profile. */
export function AddBankAccountUI({ form, isForRegistration, isSaving, onSubmitClicked }: Props) {
  const header = isForRegistration
    ? stepHeader(
        Strings.BankAccountTitle,
        () => RegistrationFlow.navigateToNextScreen(DRIVER_REGISTER_BANK_DETAILS),
        EditionConfig.showSkipWhileRegister && !EditionConfig.skipBankDetailsDisabled,
      )
    : backHeader(Strings.BankAccountTitle)
  const bankName = { ...form.field('bankName'), label: Strings.BankNameplaceholder }

  return (
    <MainContainer header={header}>
      {isForRegistration && <StepsItem stepNo={DRIVER_REGISTER_BANK_DETAILS} />}
      <FormBody
        button={
          <Button
            title={isForRegistration ? Strings.btnNext : Strings.btnsave}
            disabled={!isForRegistration && EditionConfig.disabledEditBankDetails}
            loading={isSaving}
            onPress={onSubmitClicked}
          />
        }
      >
        {form.onBankNamePressed ? (
          <ChoiceField {...bankName} onPress={form.onBankNamePressed} />
        ) : (
          <CustomTextInput {...bankName} autoComplete="off" />
        )}
        {EditionConfig.showAccountHolderName && (
          <CustomTextInput
            {...form.field('accountHolderName')}
            label={Strings.AccountHolderNameplaceholder}
            autoComplete="name"
          />
        )}
        <CustomTextInput
          {...form.field('accountNumber')}
          {...asCode}
          label={Strings.AccountNumberplaceholder}
        />
        {EditionConfig.showIfsc && (
          <CustomTextInput {...form.field('ifsc')} {...asCode} label={Strings.SwiftIFSCCodeplaceholder} />
        )}
        {EditionConfig.showBankAccountType && (
          <Labelled label={Strings.AccountType}>
            <RadioGroup
              label={Strings.AccountType}
              items={[Strings.AccountTypeSavings, Strings.AccountTypeChequings]}
              selected={form.bankAccountType}
              onItemSelected={form.onBankAccountTypeSelected}
            />
          </Labelled>
        )}
      </FormBody>
    </MainContainer>
  )
}
