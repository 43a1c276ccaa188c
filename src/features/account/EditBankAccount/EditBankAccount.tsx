import { AddBankAccountUI } from '#/features/registration/AddBankAccount/AddBankAccountUI'
import { useEditBankAccount } from './useEditBankAccount'

/** Shows where the driver's money goes, and lets him change it. */
export const EditBankAccount = () => <AddBankAccountUI isForRegistration={false} {...useEditBankAccount()} />
