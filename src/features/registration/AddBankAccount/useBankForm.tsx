/*
 * Holds the entries for a bank account, checks them and turns them into the record that is sent. A
 * chosen bank lives in two places: its name in the form, for display, and the whole entry in
 * selectedBank, which supplies the bank code. The edition's settings steer the checks and the
 * record alike. Since account() does not validate, check() has to pass before its result is sent.
 */
import { BuildSettings } from '#/base/BuildSettings'
import { fullName } from '#/base/joinWords'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { specialCompanies } from '#/config/company/specialCompanies'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import type { BankAccount, StoredAccount } from '#/net/clients/RegistrationRecords'
import { validateSpecialChars } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { SingleSelectSheet } from '#/ui/choices/SingleSelectSheet'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'

type Bank = NonNullable<typeof EditionConfig.fixBanksArray>[number]

/**
 * The number that stands for a savings account, both in a stored account and in the record to
 * send. The other option is sent as 2.
 */
const SAVINGS = 1

/**
 * Turns the stored number into the text of an option, because the radio group compares texts. For
 * example, '1' gives the savings text and '2' the other one. A missing type, zero or text that is
 * no number gives undefined, so no option is selected.
 */
function typeTextOf({ account_type }: StoredAccount): string | undefined {
  const type = Number(account_type)
  if (!type) return undefined
  return type === SAVINGS ? Strings.AccountTypeSavings : Strings.AccountTypeChequings
}

export const paysByBankCode = (): boolean => BuildSettings.COMPANY_ID === specialCompanies.bankCodes

export type BankForm = ReturnType<typeof useBankForm>

/** The bank account that a driver enters, when he registers and in his profile. */
export function useBankForm(stored: StoredAccount = {}) {
  // An empty list of banks means that the driver types the name. The length of this list decides
  // that throughout the hook.
  const { fixBanksArray: banks = [], showAccountHolderName, showIfsc, showBankAccountType } = EditionConfig
  const form = useKeptForm({
    bankName: String(stored.bank_name ?? ''),
    accountHolderName: String(stored.account_name ?? ''),
    accountNumber: String(stored.account_number ?? ''),
    ifsc: String(stored.ifsc ?? ''),
  })
  /** The type of the account, as the text of the chosen option. */
  const [bankAccountType, setBankAccountType] = useKept('bankAccountType', typeTextOf(stored))
  const [selectedBank, setSelectedBank] = useKept<Bank | undefined>('selectedBank', undefined)
  // Checks and record both read the entries through this, so an entry of spaces counts as empty
  // and is never sent as it was typed.
  const trimmed = (name: keyof typeof form.values) => form.values[name].trim()

  function chooseBank() {
    const choose = (bank: Bank) => {
      BottomAlertDialog.hide()
      // Both are set together: check() and the bank code depend on the entry, the field on the
      // screen shows the name.
      setSelectedBank(bank)
      form.set('bankName', bank.bank_name)
    }
    const title = Strings.validation_select_bank
    BottomAlertDialog.show({
      title,
      cancelable: true,
      extraView: (
        <SingleSelectSheet
          title={title}
          data={banks}
          keyName="id"
          value="bank_name"
          preSelectedItem={selectedBank}
          onSubmitClick={choose}
        />
      ),
    })
  }

  /** Shows the first fault in what the driver has entered. Returns true if there is none. */
  function check(): boolean {
    const holder = trimmed('accountHolderName')
    // With a fixed list the name alone is not enough. A bank must have been chosen, since only the
    // chosen entry carries a bank code.
    if (banks.length && !selectedBank) return form.refuse('bankName', Strings.validation_select_bank)
    if (!trimmed('bankName')) return form.refuse('bankName', Strings.validation_bank_name)
    if (showAccountHolderName && !holder)
      return form.refuse('accountHolderName', Strings.validation_account_name)
    if (showAccountHolderName && !validateSpecialChars(holder))
      return form.refuse('accountHolderName', Strings.validation_account_name_special_chars)
    if (!trimmed('accountNumber')) return form.refuse('accountNumber', Strings.validation_account_number)
    if (showIfsc && !trimmed('ifsc')) return form.refuse('ifsc', Strings.validation_ifsc)
    // The account type is not one of the form's fields, so its absence is reported by a toast and
    // not through refuse.
    if (!showBankAccountType || bankAccountType) return true
    showErrorToast(Strings.ValidationBankAccountType)
    return false
  }

  /** The bank account in the form in which the server takes it. */
  function account(): Omit<BankAccount, 'user_id' | 'user_type'> {
    const { user } = store.getState().session
    // An empty holder's name, as when the edition hides that field, is replaced by the driver's
    // full name. Of the two sources for ifsc the later one wins: if both conditions hold, the
    // typed code replaces the bank's code. Members whose condition is false are left out of the
    // record altogether.
    return {
      account_name: trimmed('accountHolderName') || fullName(user),
      account_number: trimmed('accountNumber'),
      bank_name: trimmed('bankName'),
      ...(paysByBankCode() && { ifsc: selectedBank?.bank_code }),
      ...(showIfsc && { ifsc: trimmed('ifsc') }),
      ...(showBankAccountType && {
        account_type: bankAccountType === Strings.AccountTypeSavings ? SAVINGS : 2,
      }),
    }
  }

  return {
    ...form,
    bankAccountType,
    onBankAccountTypeSelected: setBankAccountType,
    onBankNamePressed: banks.length ? chooseBank : undefined,
    check,
    account,
    /** The same with the driver's id, which the server needs for his first account. */
    firstAccount: (): BankAccount => ({
      user_id: store.getState().session.user?.id,
      user_type: COMMON_USER_TYPE_DRIVER,
      ...account(),
    }),
  }
}
