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

// For the tests of screens. The store and the dialogs are those of the application.

drawNothing()

/**
 * Milliseconds for which messages stay that disappear by themselves. On a busy machine a test may look at them late, so
 * they stay as long as it waits for them.
 */
const SHOWN_FOR = 30_000

const { show } = Snackbar
const { show: showBanner } = FlashMessage
Snackbar.show = notice => show({ ...notice, duration: SHOWN_FOR })
FlashMessage.show = banner => showBanner({ ...banner, duration: SHOWN_FOR })

const Stack = createStackNavigator()

/** Replaces a screen if a test only checks whether it is open. */
export const Elsewhere = ({ route }: { route: { name: string } }) => <Text>{`The screen ${route.name}`}</Text>

/** The screens that many others open. */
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

/**
 * Mounts some screens in a stack, and opens these routes. `Elsewhere` replaces the screens to which they lead.
 */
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

/** Mounts one screen in such a stack, with nothing beneath it. */
export const mountScreen = (name: keyof ScreenParams, screen: ComponentType<never>, params?: object) =>
  mountStack({ [name]: screen }, [{ name, params }])
