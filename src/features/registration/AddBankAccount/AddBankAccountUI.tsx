/*
 * Lays out the inputs for a bank account and keeps no state of its own: values and handlers come
 * from the form that useBankForm returns. The edition's settings decide which optional fields
 * appear. The check in useBankForm reads the same settings, so a field that is hidden here is not
 * demanded there.
 */
import type { ReactElement } from 'react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Strings } from '#/strings/Strings'
import { RadioGroup } from '#/ui/choices/RadioGroup'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { FormBody, Labelled } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import type { BankForm } from './useBankForm'

/**
 * The caller supplies the button, because what a tap does, and when it shows as loading, is
 * decided outside this form.
 */
type Props = { form: BankForm; button: ReactElement }

/** For fields with a number or code: the phone must neither correct nor complete it. */
const asCode = { autoCapitalize: 'characters', autoComplete: 'off' } as const

/** The form for a bank account, in a step of the registration and on a screen of the profile. */
export function AddBankAccountUI({ form, button }: Props) {
  // Both variants of the bank field share these props. Without a fixed list of banks
  // onBankNamePressed is undefined, and the driver types the name instead of choosing it.
  const bankName = { ...form.field('bankName'), label: Strings.BankNameplaceholder }
  return (
    <FormBody button={button}>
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
  )
}
