import { Text } from 'react-native'
import { expect } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { ForgotPassword } from '#/features/auth/ForgotPassword/ForgotPassword'
import { LoginWithPassword } from '#/features/auth/LoginWithPassword/LoginWithPassword'
import { OtpVerification } from '#/features/auth/OtpVerification/OtpVerification'
import { ResetPassword } from '#/features/auth/ResetPassword/ResetPassword'
import { SelectCountry } from '#/ui/choices/SelectCountry'
import { mountInStack } from './stackBench'

// For the tests of the sign-in: its screens in a stack, under the real dialogs.

const Landing = () => <Text>Landing</Text>
const Home = () => <Text>Home</Text>

const { session: freshSession } = store.getState()

/** A phone on which nobody has signed in yet, but for these fields. */
export function startSession(fields: Partial<SessionRecord> = {}): void {
  const session = { ...freshSession, company_config: getDefautDriverConfig(), ...fields }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
}

export async function mountScreens(): Promise<void> {
  await mountInStack({
    IntroScreen: Landing,
    LoginWithPassword,
    OtpVerification,
    ForgotPassword,
    ResetPassword,
    SelectCountry,
    Home,
  })
}

export const field = (name: string) => page.getByLabelText(name, { exact: true })
export const button = (name: string | RegExp) => page.getByRole('button', { name })
export const toast = page.getByRole('alert')

/** Types into a field and presses Enter, once the spinner is gone that holds the focus. */
export async function enter(name: string, text: string): Promise<void> {
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await field(name).fill(text)
  await userEvent.keyboard('{Enter}')
}
