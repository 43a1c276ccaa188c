import { NavigationContainer } from '@react-navigation/native'
import { createStackNavigator } from '@react-navigation/stack'
import { BackHandler, Text, View } from 'react-native'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { setSessionField, store } from '#/core/store/store'
import { UnderMaintainance } from './UnderMaintainance'

const Stack = createStackNavigator<RouteParams>()

async function open(isSignedIn: boolean) {
  store.dispatch(setSessionField('is_logged_in', isSignedIn))
  await render(
    <View style={{ height: 800 }}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none' }}>
          <Stack.Screen name="IntroScreen">{() => <Text>Beneath</Text>}</Stack.Screen>
          <Stack.Screen name="UnderMaintainance" component={UnderMaintainance} />
          <Stack.Screen name="SelectCountry">{() => <Text>On top</Text>}</Stack.Screen>
          <Stack.Screen name="Splash">{() => <Text>Start</Text>}</Stack.Screen>
          <Stack.Screen name="Home">{() => <Text>Home</Text>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </View>,
  )
  await expect.poll(() => navigationRef.isReady()).toBe(true)
  NavigationService.navigate('UnderMaintainance', { message: 'Back at ten' })
  await expect.element(page.getByText('Back at ten')).toBeVisible()
}

const routes = () => navigationRef.getRootState()?.routes.map(({ name, params }) => ({ name, params }))
const beneath = vi.fn(() => true)
const subscription = BackHandler.addEventListener('hardwareBackPress', beneath)

afterEach(() => {
  beneath.mockClear()
  store.dispatch(setSessionField('is_logged_in', false))
})
afterAll(() => subscription.remove())

const pressHeader = () => page.getByRole('button', { name: 'Back' }).click()
const pressPhone = () => userEvent.keyboard('{Escape}')

test.for([
  { isSignedIn: true, press: pressHeader, opened: { name: 'Home', params: { screen: 'MainHome' } } },
  { isSignedIn: true, press: pressPhone, opened: { name: 'Home', params: { screen: 'MainHome' } } },
  { isSignedIn: false, press: pressPhone, opened: { name: 'Splash', params: undefined } },
])('signed in $isSignedIn: $press.name leads to $opened.name', async ({ isSignedIn, press, opened }) => {
  await open(isSignedIn)
  await press()
  expect(routes()).toEqual([opened])
  expect(beneath).not.toHaveBeenCalled()
})

test('beneath another screen it leaves the back button alone', async () => {
  await open(true)
  NavigationService.navigate('SelectCountry')
  await expect.element(page.getByText('On top')).toBeVisible()
  await pressPhone()
  expect(beneath).toHaveBeenCalledTimes(1)
  expect(routes()?.at(-1)?.name).toBe('SelectCountry')
})
