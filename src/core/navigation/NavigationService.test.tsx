/*
 * Checks what each `NavigationService` call does to the open routes, with a navigator mounted in a
 * browser page. The screens that the tests look for are stubs that draw a heading, usually with
 * the route's name, and some others draw nothing. A test makes its calls, then compares
 * `openRoutes()` and `shown()`, which reflect a call at once, while what is drawn has to be
 * awaited. The first group starts with "Splash" alone, and the second waits until the home drawer
 * is drawn.
 */
import { Text } from 'react-native'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { mountNavigator } from '#/testing/mountNavigator'
import { openRoutes } from '#/testing/openRoutes'
import { foodLiveTaskInStack, NavigationService, navigationRef } from './NavigationService'

vi.mock('#/shell/SplashScreen/SplashScreen', () => ({ SplashScreen: () => null }))
vi.mock('#/features/auth/IntroScreen/IntroScreen', () => ({ IntroScreen: () => null }))
// `vi.mock` is hoisted above the imports, so the factory loads `NamedScreen` itself. A normal
// import at the top might not be initialised yet when the factory runs.
vi.mock('#/features/taxi/ScheduleMain/ScheduleMain', async () => ({
  ScheduleMain: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/parcel/ParcelOnTrip/ParcelOnTrip', async () => ({
  ParcelOnTrip: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/food/FoodLiveTask/FoodLiveTask', () => ({ FoodLiveTask: () => null }))
vi.mock('#/features/food/FoodNewRequest/FoodNewRequest', async () => ({
  FoodNewRequest: (await import('#/testing/NamedScreen')).NamedScreen,
}))
// The heading follows the route and not the component: this one reads "Home", and that of
// `OnlineHome` reads "MainHome".
vi.mock('#/features/home/OfflineHome/OfflineHome', async () => ({
  OfflineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/home/OnlineHome/OnlineHome', async () => ({
  OnlineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
// Replaces the whole table of account routes, so the navigator knows only these four of them. A
// test that opens another account route must add it here, or the call is ignored.
vi.mock('#/shell/routes/account', async () => {
  const plain = { screen: (await import('#/testing/NamedScreen')).NamedScreen }
  const { MyTabs } = await import('#/ui/screen/MyTabs')
  const Week = () => <Text role="heading">This week</Text>
  // The tab has a name and a heading unlike the route's, so a test can tell whether a result came
  // from the tab or from "Notifications".
  const Tabs = () => <MyTabs tabs={[{ name: 'Weekly', component: Week }]} />
  return {
    accountRoutes: {
      HelpList: plain,
      Notifications: { screen: Tabs },
      PersonalInfo: plain,
      Settings: plain,
    },
  }
})

/**
 * In the home drawer this is the inner route, "Home" or "MainHome", with its own key and params.
 * Without a ready navigator it is undefined.
 */
const shown = () => NavigationService.getRoute()
/**
 * Without `exact`, the name "Home" would also match the heading "MainHome".
 */
const heading = (name: string) => page.getByRole('heading', { name, exact: true })

test('before the navigator is mounted every call is ignored', async () => {
  NavigationService.navigate('Chat')
  NavigationService.push('Chat')
  NavigationService.replace('Chat')
  NavigationService.reset('Chat')
  NavigationService.goBack()
  expect(shown()).toBeUndefined()

  await mountNavigator()
  // The earlier calls were dropped, not queued: none of them opens "Chat" once the navigator is
  // ready.
  expect(openRoutes()).toEqual(['Splash'])
})

describe('in the root stack', () => {
  beforeEach(() => mountNavigator())

  test('the tabs of a screen do not count as screens', async () => {
    NavigationService.push('Notifications')
    // Wait until the tab is drawn, so that the next check runs with the tabs in place. `getRoute`
    // looks inside a route only if it is "Home".
    await expect.element(heading('This week')).toBeVisible()
    expect(shown()?.name).toBe('Notifications')
  })

  test('navigate returns to an open route and merges its params', async () => {
    NavigationService.push('ScheduleMain', { trip: { id: 7 }, page: 1 })
    const { key } = shown() ?? {}
    NavigationService.push('HelpList')
    NavigationService.push('PersonalInfo')
    // Two routes are closed to get back to "ScheduleMain". `trip` is kept from its old params and
    // `page` goes from 1 to 2, under the same key.
    NavigationService.navigate('ScheduleMain', { page: 2 })

    expect(openRoutes()).toEqual(['Splash', 'ScheduleMain'])
    expect(shown()).toMatchObject({ key, params: { trip: { id: 7 }, page: 2 } })
    await expect.element(heading('ScheduleMain')).toBeVisible()
    await expect.element(heading('PersonalInfo')).not.toBeInTheDocument()
  })

  test('push adds another instance, and navigate returns to the latest one', () => {
    NavigationService.push('ScheduleMain', { page: 1 })
    NavigationService.push('ScheduleMain', { page: 2 })
    NavigationService.push('HelpList')
    NavigationService.push('ScheduleMain', { page: 3 })
    expect(openRoutes()).toEqual(['Splash', 'ScheduleMain', 'ScheduleMain', 'HelpList', 'ScheduleMain'])

    NavigationService.push('PersonalInfo')
    // The stack has six routes here. Only "PersonalInfo" is closed, which leaves five, and without
    // new params the latest instance keeps page 3.
    NavigationService.navigate('ScheduleMain')
    expect(openRoutes()).toHaveLength(5)
    expect(shown()?.params).toEqual({ page: 3 })
  })

  test('reopen opens an open route anew, in its place, and closes those above it', () => {
    // No such route is open yet, so `reopen` finds nothing to replace and merely navigates.
    NavigationService.reopen('ScheduleMain', { trip: { id: 7 }, page: 1 })
    const { key } = shown() ?? {}
    NavigationService.push('HelpList')
    // Resetting to a request closes only other requests, so the three screens stay open beneath
    // it.
    NavigationService.reset('FoodNewRequest', { body: { id: 1 } })
    NavigationService.reopen('ScheduleMain', { page: 0 })
    expect(openRoutes()).toEqual(['Splash', 'ScheduleMain', 'FoodNewRequest'])
    // `shown()` would give the request on top, so the screen beneath it is read with `getScreen`.
    const screen = NavigationService.getScreen()
    expect(screen).toMatchObject({ params: { page: 0 } })
    // The params are replaced and not merged as `navigate` does, so the old `trip` must be gone.
    expect(screen?.params).not.toHaveProperty('trip')
    expect(screen?.key).not.toBe(key)
  })

  test('replace opens a route in place of the one that shows', () => {
    NavigationService.push('AddVehicle')
    NavigationService.replace('VehicleExtraFields', { vehicleId: 7 })
    expect(openRoutes()).toEqual(['Splash', 'VehicleExtraFields'])
    expect(shown()?.params).toEqual({ vehicleId: 7 })
  })

  test('reset leaves a single route from any depth', async () => {
    NavigationService.push('ScheduleMain')
    NavigationService.push('HelpList')
    NavigationService.reset('ParcelOnTrip', { trip: { id: 5 } })
    expect(openRoutes()).toEqual(['ParcelOnTrip'])
    expect(shown()?.params).toEqual({ trip: { id: 5 } })

    const { key } = shown() ?? {}
    NavigationService.reset('ParcelOnTrip', { trip: { id: 6 } })
    // The name is the same but the key is new, so the second job gets a fresh screen and not the
    // first one with changed params.
    expect(shown()?.key).not.toBe(key)
    await expect.element(heading('ParcelOnTrip')).toBeVisible()
  })

  test('goBack closes the route that shows, but never the last one', () => {
    NavigationService.push('ScheduleMain')
    // The first call gets an event, as from a press handler, and closes "ScheduleMain". The second
    // finds only "Splash" left and does nothing.
    NavigationService.goBack({ type: 'press' })
    NavigationService.goBack()
    expect(openRoutes()).toEqual(['Splash'])
  })

  test('a name that no mounted navigator knows changes nothing', () => {
    const before = navigationRef.getRootState()
    // The cast lets an unknown name past the type check. "MainHome" is a valid name, but it
    // belongs to the home drawer, which is not open in this group.
    for (const name of ['CallPopup' as 'Chat', 'MainHome'] as const) {
      NavigationService.navigate(name)
      NavigationService.push(name)
      NavigationService.replace(name)
      NavigationService.reset(name)
    }
    // `toBe` compares identity: even an equal but newly built state would fail.
    expect(navigationRef.getRootState()).toBe(before)
  })

  test('`foodLiveTaskInStack` is true while the live food order is open, also beneath other screens', async () => {
    NavigationService.reset('FoodLiveTask')
    // The flag is set when the navigator reports a change, so it is polled. The import is a live
    // binding, so each poll reads the current value.
    await expect.poll(() => foodLiveTaskInStack).toBe(true)
    NavigationService.push('FoodNewRequest', { body: { id: 3 } })
    await expect.element(heading('FoodNewRequest')).toBeVisible()
    expect(foodLiveTaskInStack).toBe(true)
    NavigationService.reset('Home', { screen: 'MainHome' })
    await expect.poll(() => foodLiveTaskInStack).toBe(false)
  })
})

describe('to the homes in the drawer', () => {
  const selectedArray = [{ service_type_id: 1 }]

  beforeEach(async () => {
    await mountNavigator()
    NavigationService.reset('Home')
    // "MainHome" is found only through the state of a mounted drawer. Without this wait, a reset
    // to it could come too early and be ignored.
    await expect.element(heading('Home')).toBeVisible()
  })

  test('reset to "Home" opens a new offline home', async () => {
    const { key } = shown() ?? {}
    NavigationService.reset('MainHome')
    NavigationService.push('Settings')
    NavigationService.reset('Home')

    expect(openRoutes()).toEqual(['Home'])
    await expect.element(heading('Home')).toBeVisible()
    await expect.poll(() => shown()?.name).toBe('Home')
    expect(shown()?.key).not.toBe(key)
  })

  test('reset to "Home" can show the online home at once', async () => {
    NavigationService.reset('OnTrip')
    // The old offline home must be gone first, or its heading could still be found by the last
    // check of this test.
    await expect.element(heading('Home')).not.toBeInTheDocument()
    NavigationService.reset('Home', { screen: 'MainHome', params: { selectedArray } })

    await expect.element(heading('MainHome')).toBeVisible()
    expect(openRoutes()).toEqual(['Home'])
    expect(shown()).toMatchObject({ name: 'MainHome', params: { selectedArray } })
    // The offline home has not been drawn: once it had, it would stay mounted.
    expect(heading('Home').query()).toBeNull()
  })

  test('reset to "MainHome" changes only the screen inside the home drawer', async () => {
    const drawer = navigationRef.getRootState()?.routes[0]
    NavigationService.reset('MainHome', { selectedArray })

    await expect.element(heading('MainHome')).toBeVisible()
    expect(shown()).toMatchObject({ name: 'MainHome', params: { selectedArray } })
    // The root stack still holds the same drawer under the same key, so the reset reached only the
    // navigator inside it.
    expect(navigationRef.getRootState()?.routes.map(route => route.key)).toEqual([drawer?.key])
  })

  test('navigate to "MainHome" closes the screens above the home drawer', async () => {
    NavigationService.reset('MainHome', { selectedArray })
    NavigationService.navigate('Notifications')
    NavigationService.push('PersonalInfo')
    // The call is aimed at the drawer, yet the two screens above it close as well. The params are
    // merged: `selectedArray` stays and `service_type` is added.
    NavigationService.navigate('MainHome', { service_type: 8 })

    await expect.element(heading('MainHome')).toBeVisible()
    expect(openRoutes()).toEqual(['Home'])
    expect(shown()).toMatchObject({ name: 'MainHome', params: { selectedArray, service_type: 8 } })
  })

  test('navigate to "Home" returns to the home drawer, whichever of its two homes shows there', async () => {
    NavigationService.reset('Home', { screen: 'MainHome' })
    await expect.element(heading('MainHome')).toBeVisible()
    NavigationService.push('Settings')
    // Both the root stack and the drawer have a route "Home". The root stack is asked first, so
    // the drawer comes back as it was, with "MainHome" inside.
    NavigationService.navigate('Home')
    expect(openRoutes()).toEqual(['Home'])
    expect(shown()?.name).toBe('MainHome')
  })

  test('the side menu can be reached only while it is open, and a reset closes it', async () => {
    const close = page.getByRole('button', { name: 'Close', exact: true })
    await expect.element(close).not.toBeInTheDocument()
    await page.getByRole('button', { name: 'Menu' }).click()
    // Make sure that the menu has really opened, or the last check would pass without the reset
    // having closed anything.
    await expect.element(close).toBeInViewport()
    NavigationService.reset('Home', { screen: 'MainHome' })
    await expect.element(heading('MainHome')).toBeInViewport()
    await expect.element(close).not.toBeInTheDocument()
  })
})
