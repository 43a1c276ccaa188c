import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import type { ComponentType } from 'react'
import { View } from 'react-native'
import { Provider } from 'react-redux'
import { expect, onTestFinished } from 'vitest'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/app/core/navigation/NavigationService'
import type { AccountParams } from '#/app/core/navigation/params/account'
import { type SessionRecord, store } from '#/app/core/store/store'
import { accountRoutes } from '#/app/shell/routes/account'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { EditionRecord } from '#/config/edition/EditionRecord'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { startSession } from './signInBench'

// For the tests of the account: its screens in a stack above an empty home, under the real dialogs.

const Stack = createStackNavigator()

const Empty = () => null

/** Changes the edition until the test ends. */
export function changeEdition(fields: Partial<EditionRecord>): void {
  const before = Object.keys(fields).map(name => [name, EditionConfig[name as keyof EditionRecord]])
  Object.assign(EditionConfig, fields)
  onTestFinished(() => {
    Object.assign(EditionConfig, Object.fromEntries(before))
  })
}

/** Signs driver 7 in and opens one screen. */
export async function openScreen<Name extends keyof AccountParams>(
  name: Name,
  params?: AccountParams[Name],
  session?: Partial<SessionRecord>,
): Promise<void> {
  startSession({ user: { id: 7 }, is_logged_in: true, token: 'Bearer 7', ...session })
  await render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <AlertDialog onRef={AlertDialog.register} />
        <BottomAlertDialog onRef={BottomAlertDialog.register} />
        <NavigationContainer
          ref={navigationRef}
          documentTitle={{ enabled: false }}
          initialState={{ routes: [{ name: 'Home' }, { name, params }] }}
        >
          <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
            <Stack.Screen name="Home" component={Empty} />
            <Stack.Screen name="NewRequestScreen" component={Empty} />
            {Object.entries(accountRoutes).map(([route, { screen }]) => (
              <Stack.Screen key={route} name={route} component={screen as ComponentType} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
        <Snackbar />
      </View>
    </Provider>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
