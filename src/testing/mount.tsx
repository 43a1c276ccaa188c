import { type InitialState, NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import type { ComponentType, ReactNode } from 'react'
import { Text, View } from 'react-native'
import { Provider } from 'react-redux'
import { expect } from 'vitest'
import { render } from 'vitest-browser-react'
import { navigationRef, noteOpenRoutes } from '#/core/navigation/NavigationService'
import type { RouteName, ScreenParams } from '#/core/navigation/RouteParams'
import { requestsOnTop } from '#/core/navigation/requestsOnTop'
import { store } from '#/core/store/store'
import { screenLayer } from '#/shell/screenLayer'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { FlashMessage } from '#/ui/dialogs/FlashMessage'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { drawNothing } from './drawNothing'

// For the tests of screens: the store and the dialogs are the application's own.

drawNothing()

const Stack = createStackNavigator()

/** Stands for a screen of which a test only asks whether it is open. */
export const Elsewhere = ({ route }: { route: { name: string } }) => <Text>{`The screen ${route.name}`}</Text>

/** Where many screens lead. */
const neighbours: RouteName[] = [
  'Home',
  'Splash',
  'NewRequestScreen',
  'FoodNewRequest',
  'OnTrip',
  'Ratings',
  'FareBreakdownView',
  'ScheduleMain',
  'Chat',
  'CancelTrip',
  'ViewTolls',
]

/** A screen without a navigator. */
export const mountAlone = (screen: ReactNode) =>
  render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <AlertDialog onRef={AlertDialog.register} />
        <BottomAlertDialog onRef={BottomAlertDialog.register} />
        {screen}
        <Snackbar />
        <FlashMessage onRef={FlashMessage.register} />
      </View>
    </Provider>,
  )

/** Some screens in a stack that stands at "Home", or at these routes. `Elsewhere` takes the place of their neighbours. */
export async function mountStack(
  screens: Partial<Record<keyof ScreenParams, ComponentType<never>>>,
  routes: InitialState['routes'] = [{ name: 'Home' }],
) {
  const all = { ...Object.fromEntries(neighbours.map(name => [name, Elsewhere])), ...screens }
  const mounted = await mountAlone(
    <NavigationContainer
      ref={navigationRef}
      documentTitle={{ enabled: false }}
      initialState={{ routes }}
      onReady={noteOpenRoutes}
      onStateChange={noteOpenRoutes}
    >
      <Stack.Navigator
        UNSTABLE_router={requestsOnTop}
        screenLayout={screenLayer}
        screenOptions={{ headerShown: false, animation: 'none', cardStyle: { flex: 1 } }}
      >
        {Object.entries(all).map(([name, screen]) => (
          <Stack.Screen key={name} name={name} component={screen as ComponentType} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
  return mounted
}

/** One screen, at the bottom of such a stack. */
export const mountScreen = (name: keyof ScreenParams, screen: ComponentType<never>, params?: object) =>
  mountStack({ [name]: screen }, [{ name, params }])
