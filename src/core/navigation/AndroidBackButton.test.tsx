import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setSessionField, store } from '#/core/store/store'
import { exitApp } from '#/platform/application'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { mountNavigator } from '#/testing/mountNavigator'
import { openRoutes } from '#/testing/openRoutes'
import { handleAndroidBackButton, removeAndroidBackButtonHandler } from './AndroidBackButton'
import { NavigationService } from './NavigationService'

vi.mock('#/shell/SplashScreen/SplashScreen', () => ({ SplashScreen: () => null }))
vi.mock('#/features/auth/IntroScreen/IntroScreen', () => ({ IntroScreen: () => null }))
// Vitest moves `vi.mock` above the imports, so the factory has to import `NamedScreen` itself.
vi.mock('#/features/taxi/ScheduleMain/ScheduleMain', async () => ({
  ScheduleMain: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/home/OfflineHome/OfflineHome', async () => ({
  OfflineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
vi.mock('#/features/home/OnlineHome/OnlineHome', async () => ({
  OnlineHome: (await import('#/testing/NamedScreen')).NamedScreen,
}))
// The rest of the module stays real, because the navigator's other code may need it.
vi.mock('#/platform/application', async importOriginal => ({
  ...(await importOriginal<object>()),
  exitApp: vi.fn(),
}))
vi.mock('#/shell/routes/account', async () => {
  const plain = { screen: (await import('#/testing/NamedScreen')).NamedScreen }
  return { accountRoutes: { HelpList: plain, Notifications: plain } }
})

const pressBack = () => userEvent.keyboard('{Escape}')

beforeEach(async () => {
  // Clears the counted calls of `exitApp`, which would otherwise add up from test to test.
  vi.clearAllMocks()
  await mountNavigator()
})

test('if no screen handles the press, it goes back one screen, and leaves the application at the last one', async () => {
  NavigationService.push('ScheduleMain')
  NavigationService.push('HelpList')
  await pressBack()
  expect(openRoutes()).toEqual(['Splash', 'ScheduleMain'])
  await pressBack()
  expect(openRoutes()).toEqual(['Splash'])
  expect(exitApp).not.toHaveBeenCalled()
  await pressBack()
  expect(exitApp).toHaveBeenCalledOnce()
})

test('the back button closes nothing while the driver is online, and a swipe on an iPhone never does', async () => {
  store.dispatch(setSessionField('isOnline', true))
  await pressBack()
  // Each condition is tried alone: first online, then offline on iOS. The last press, with
  // neither, must exit, which shows that these conditions had held the earlier ones back.
  store.dispatch(setSessionField('isOnline', false))
  phoneSwitches.system = 'ios'
  await pressBack()
  phoneSwitches.system = undefined
  expect(exitApp).not.toHaveBeenCalled()
  await pressBack()
  expect(exitApp).toHaveBeenCalledOnce()
})

test('the back button closes the side menu, but never leads from the online home to the offline one', async () => {
  NavigationService.reset('Home', { screen: 'MainHome' })
  await page.getByRole('button', { name: 'Menu' }).click()
  const close = page.getByRole('button', { name: 'Close', exact: true })
  await expect.element(close).toBeVisible()
  await pressBack()
  await expect.element(close).not.toBeInTheDocument()
  expect(exitApp).not.toHaveBeenCalled()
  await pressBack()
  expect(NavigationService.getRoute()?.name).toBe('MainHome')
  expect(exitApp).toHaveBeenCalledOnce()
})

test('only the handler of the latest open screen runs, also after an earlier screen has closed late', async () => {
  NavigationService.push('Notifications')
  // Returning true marks the press as handled, so `Notifications` stays open until both handlers
  // are gone.
  const list = vi.fn(() => true)
  const request = vi.fn(() => true)
  const closeList = handleAndroidBackButton(list)
  const closeRequest = handleAndroidBackButton(request)

  await pressBack()
  expect([list.mock.calls.length, request.mock.calls.length]).toEqual([0, 1])
  closeList()
  // A second call must do nothing. If it removed whichever handler is on top, `request` would miss
  // the next press and its count would stay at 1 instead of reaching 2.
  closeList()
  await pressBack()
  expect([list.mock.calls.length, request.mock.calls.length]).toEqual([0, 2])
  closeRequest()
  expect(openRoutes()).toEqual(['Splash', 'Notifications'])
  await pressBack()
  expect(openRoutes()).toEqual(['Splash'])
})

test('a handler can also be removed by passing the handler itself', async () => {
  const handler = vi.fn(() => true)
  // Removing a handler that is not registered, here before adding and again after removing, must
  // not throw.
  removeAndroidBackButtonHandler(handler)
  handleAndroidBackButton(handler)
  removeAndroidBackButtonHandler(handler)
  removeAndroidBackButtonHandler(handler)
  await pressBack()
  expect(handler).not.toHaveBeenCalled()
})
