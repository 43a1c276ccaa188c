/*
 * Opens the maintenance screen on top of another one and leaves it by the header's button or the
 * phone's back button, then compares the navigation state that results. The session in the store
 * decides where leaving leads, so it is set before the screen opens and reset after each test. A
 * back listener that belongs to no screen records the presses that the screen lets through.
 */
import { BackHandler } from 'react-native'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { Elsewhere, mountStack } from '#/testing/mount'
import { UnderMaintainance } from './UnderMaintainance'

async function open(isSignedIn: boolean) {
  store.dispatch(setSessionField('is_logged_in', isSignedIn))
  await mountStack({ IntroScreen: Elsewhere, UnderMaintainance, SelectCountry: Elsewhere }, [
    { name: 'IntroScreen' },
  ])
  NavigationService.navigate('UnderMaintainance', { message: 'Back at ten' })
  await expect.element(page.getByText('Back at ten')).toBeVisible()
}

/**
 * Leaves out the generated keys, which would differ on each run.
 */
const routes = () => navigationRef.getRootState()?.routes.map(({ name, params }) => ({ name, params }))
const beneath = vi.fn(() => true)
/**
 * Listeners are asked from the newest to the oldest until one returns true. This one is added
 * before any screen mounts, so it is called only if the screen has not handled the press.
 */
const subscription = BackHandler.addEventListener('hardwareBackPress', beneath)

afterEach(() => {
  beneath.mockClear()
  store.dispatch(setSessionField('is_logged_in', false))
})
afterAll(() => subscription.remove())

const pressHeader = () => page.getByRole('button', { name: 'Back' }).click()
/**
 * Escape plays the part of the phone's back button.
 */
const pressPhone = () => userEvent.keyboard('{Escape}')

test.for([
  { isSignedIn: true, press: pressHeader, opened: { name: 'Home', params: { screen: 'MainHome' } } },
  { isSignedIn: true, press: pressPhone, opened: { name: 'Home', params: { screen: 'MainHome' } } },
  { isSignedIn: false, press: pressPhone, opened: { name: 'Splash', params: undefined } },
])('signed in $isSignedIn: $press.name leads to $opened.name', async ({ isSignedIn, press, opened }) => {
  await open(isSignedIn)
  await press()
  // A single route shows that the stack was replaced, so that going back cannot return to the
  // notice.
  expect(routes()).toEqual([opened])
  expect(beneath).not.toHaveBeenCalled()
})

test('while another screen covers it, it does not react to the back button', async () => {
  await open(true)
  // The maintenance screen stays mounted beneath, but losing the focus removes its back listener.
  NavigationService.navigate('SelectCountry')
  await expect.element(page.getByText('The screen SelectCountry')).toBeVisible()
  await pressPhone()
  // The press went past the covered screen to the older listener, which took it, so the routes
  // stay as they were.
  expect(beneath).toHaveBeenCalledTimes(1)
  expect(routes()?.at(-1)?.name).toBe('SelectCountry')
})
