import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack'
import { type ComponentType, useEffect, useState } from 'react'
import { BackHandler } from 'react-native'
import { useSelector } from 'react-redux'
import { exitApp } from '#/core/navigation/AndroidBackButton'
import { NavigationService, navigationRef, noteOpenRoutes } from '#/core/navigation/NavigationService'
import { requestsOnTop } from '#/core/navigation/requestsOnTop'
import type { State } from '#/core/store/store'
import { appFlyerAnalytics, firebaseAnalytics } from '#/net/reports/analytics'
import { ignoreSwipesWhile, useDirection } from '#/platform/application'
import { device } from '#/platform/device'
import { getInitialNotification, onNotificationOpenedApp } from '#/platform/push'
import { isCalm } from '#/ui/motion'
import { type FirstRoute, firstRoute, prepareFirstRoute } from './firstRoute'
import { loadUrgentScreens } from './onDemand'
import type { Route } from './routes/Route'
import { routes } from './routes/routes'
import { screenLayer } from './screenLayer'

const Stack = createStackNavigator()

/**
 * Handles the phone's back button if no screen has done so. It closes the top screen, or the application if that is the
 * last one.
 */
function goBackOrLeave(): true {
  if (navigationRef.isReady() && navigationRef.canGoBack()) navigationRef.goBack()
  else exitApp()
  return true
}

/** Whether the driver must not swipe the open screen away. */
const isHeld = () =>
  navigationRef.isReady() &&
  (navigationRef.getCurrentOptions() as StackNavigationOptions | undefined)?.gestureEnabled === false

function useFirstRoute(): FirstRoute | undefined {
  const [first, setFirst] = useState<FirstRoute>()
  useEffect(() => {
    getInitialNotification()
      .catch(() => null)
      .then(async opening => {
        console.log('Remote', opening)
        const route = firstRoute(opening)
        await prepareFirstRoute(route)
        setFirst(route)
      })
    return onNotificationOpenedApp(message => console.log('Notification opened the application', message))
  }, [])
  return first
}

/** Reports each screen that comes to the front to the analytics. */
function reportScreen(): void {
  const container: ({ previousRouteName?: string } & object) | null = navigationRef.current
  const name = NavigationService.getRoute()?.name
  if (!container || !name) return
  if (name !== container.previousRouteName) {
    firebaseAnalytics.logScreenTracking(name)
    appFlyerAnalytics.logScreenTracking(name)
  }
  container.previousRouteName = name
}

function onStateChange(): void {
  noteOpenRoutes()
  reportScreen()
}

/** The one stack that holds every screen of the application. */
export function RootNavigator() {
  const first = useFirstRoute()
  const direction = useDirection()
  const body = useSelector((state: State) => state.trip.newTripRequest?.body)
  const isSignedIn = useSelector((state: State) => state.session.is_logged_in)
  const services = useSelector((state: State) => state.session.HomeArray)

  // This handler is added before any screen is drawn. The handlers of the screens are newer, so they are asked first.
  useEffect(() => {
    ignoreSwipesWhile(isHeld)
    const subscription = BackHandler.addEventListener('hardwareBackPress', goBackOrLeave)
    return () => subscription.remove()
  }, [])

  useEffect(() => {
    if (isSignedIn) loadUrgentScreens(services.map(({ service_type_id }) => Number(service_type_id)))
  }, [isSignedIn, services])

  if (!first) return null
  const initialParams = { request: { body }, notification: first.notificationParams }

  return (
    <NavigationContainer
      ref={navigationRef}
      direction={direction}
      initialState={first.popups && { routes: first.popups }}
      onReady={noteOpenRoutes}
      onStateChange={onStateChange}
      documentTitle={{ enabled: false }}
    >
      <Stack.Navigator
        initialRouteName={first.name}
        UNSTABLE_router={requestsOnTop}
        screenLayout={screenLayer}
        screenOptions={{
          headerShown: false,
          animation: device.isIOS ? 'slide_from_right' : 'fade_from_right',
          // Without this a long screen would grow beyond the page instead of scrolling.
          cardStyle: { flex: 1 },
        }}
      >
        {Object.entries<Route>(routes).map(([name, { screen, startsWith, getId, ...options }]) => (
          <Stack.Screen
            key={name}
            name={name}
            component={screen as ComponentType}
            getId={getId}
            options={isCalm ? { ...options, animation: 'none' } : options}
            initialParams={startsWith && initialParams[startsWith]}
          />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  )
}
