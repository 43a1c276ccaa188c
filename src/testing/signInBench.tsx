import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import { Text, View } from 'react-native'
import { Provider } from 'react-redux'
import { expect } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/app/core/navigation/NavigationService'
import type { RouteParams } from '#/app/core/navigation/RouteParams'
import { RESTORE_SLICES } from '#/app/core/store/actions'
import { type SessionRecord, store } from '#/app/core/store/store'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { ForgotPassword } from '#/features/auth/ForgotPassword/ForgotPassword'
import { LoginWithPassword } from '#/features/auth/LoginWithPassword/LoginWithPassword'
import { OtpVerification } from '#/features/auth/OtpVerification/OtpVerification'
import { ResetPassword } from '#/features/auth/ResetPassword/ResetPassword'
import { SelectCountry } from '#/ui/choices/SelectCountry'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

// For the tests of the sign-in: its screens in a stack, under the real dialogs.

const Stack = createStackNavigator<RouteParams>()

const { session: freshSession } = store.getState()

/** A phone on which nobody has signed in yet, but for these fields. */
export function startSession(fields: Partial<SessionRecord> = {}): void {
  const session = { ...freshSession, company_config: getDefautDriverConfig(), ...fields }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
}

export async function mountScreens(): Promise<void> {
  await render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
            <Stack.Screen name="IntroScreen">{() => <Text>Landing</Text>}</Stack.Screen>
            <Stack.Screen name="LoginWithPassword" component={LoginWithPassword} />
            <Stack.Screen name="OtpVerification" component={OtpVerification} />
            <Stack.Screen name="ForgotPassword" component={ForgotPassword} />
            <Stack.Screen name="ResetPassword" component={ResetPassword} />
            <Stack.Screen name="SelectCountry" component={SelectCountry} />
            <Stack.Screen name="Home">{() => <Text>Home</Text>}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
        <Snackbar />
      </View>
    </Provider>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}

export const openRoutes = () => navigationRef.getRootState()?.routes.map(route => route.name)

export const field = (name: string) => page.getByLabelText(name, { exact: true })
export const button = (name: string | RegExp) => page.getByRole('button', { name })
export const toast = page.getByRole('alert')

/** Types into a field and presses Enter, once the spinner is gone that holds the focus. */
export async function enter(name: string, text: string): Promise<void> {
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await field(name).fill(text)
  await userEvent.keyboard('{Enter}')
}
