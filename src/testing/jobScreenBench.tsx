/*
 * Renders one screen with the application's store, inside a navigation container bound to the
 * shared `navigationRef`, so code that navigates through that ref moves this stack. The screen
 * under test is declared first, so the stack opens on it, with `params` as its initial parameters.
 * The dialogs sit outside the container and stay mounted when the route changes.
 */
import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import type { FunctionComponent } from 'react'
import { Text, View } from 'react-native'
import { Provider } from 'react-redux'
import { render } from 'vitest-browser-react'
import { navigationRef } from '#/core/navigation/NavigationService'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

const Stack = createStackNavigator<Record<string, object | undefined>>()
/**
 * Each shows only its name, such as "The screen OnTrip", which a test can look for after the
 * screen has navigated. The mounted screen must not have one of these names, because a navigator
 * refuses two screens with the same name.
 */
const neighbours = ['Home', 'OnTrip', 'Chat', 'CancelTrip']

/** For tests: one screen around a job, alone in its stack, among plain neighbours and under the real dialogs. */
export const mountJobScreen = (name: RouteName, screen: FunctionComponent<never>, params?: object) =>
  render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <AlertDialog onRef={AlertDialog.register} />
        <BottomAlertDialog onRef={BottomAlertDialog.register} />
        <Snackbar />
        <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
          <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
            <Stack.Screen name={name} component={screen as FunctionComponent} initialParams={params} />
            {neighbours.map(neighbour => (
              <Stack.Screen key={neighbour} name={neighbour}>
                {() => <Text>{`The screen ${neighbour}`}</Text>}
              </Stack.Screen>
            ))}
          </Stack.Navigator>
        </NavigationContainer>
      </View>
    </Provider>,
  )
