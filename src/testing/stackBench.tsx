/*
 * Turns a record of screens into a stack navigator with the application's store and dialogs around
 * it, and returns once navigation can be used. The container is bound to the shared
 * `navigationRef`, so code outside the screens can move the stack too.
 */
import { type InitialState, NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import type { ComponentType } from 'react'
import { View } from 'react-native'
import { Provider } from 'react-redux'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

const Stack = createStackNavigator()

/** A screen of which a test only asks whether it is open. */
export const Blank = () => null

/** Some screens in a stack, under the real dialogs. The stack begins at the first, unless its routes are given. */
export async function mountInStack(
  screens: Record<string, ComponentType<never>>,
  routes?: InitialState['routes'],
): Promise<void> {
  // Without `routes` the initial state is undefined, and the navigator opens the first key of
  // `screens`, so the order of that object matters. With routes A and B given, both are in the
  // stack and B is on top.
  await render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <AlertDialog onRef={AlertDialog.register} />
        <BottomAlertDialog onRef={BottomAlertDialog.register} />
        <NavigationContainer
          ref={navigationRef}
          documentTitle={{ enabled: false }}
          initialState={routes && { routes }}
        >
          <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
            {Object.entries(screens).map(([name, screen]) => (
              <Stack.Screen key={name} name={name} component={screen as ComponentType} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
        <Snackbar />
      </View>
    </Provider>,
  )
  // The ref is ready only when the container has mounted its navigator. A test that navigated
  // before that would have its action dropped.
  await expect.poll(() => navigationRef.isReady()).toBe(true)
}
