/*
 * Puts a signed-in driver two screens deep, calls `askToSignInAgain`, and checks that the intro
 * screen alone remains and the session is over while the notice is still open.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { store } from '#/core/store/store'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { askToSignInAgain } from './signOut'

test('if the driver has to sign in again, his screens close at once, before he presses the button', async () => {
  signIn()
  await mountStack({ ChangePassword: Elsewhere, IntroScreen: Elsewhere }, [
    { name: 'Home' },
    { name: 'ChangePassword' },
  ])
  await askToSignInAgain({ title: 'Password changed', message: 'Sign in with the new one' })
  await expect.poll(openRoutes).toEqual(['IntroScreen'])
  expect(store.getState().session.is_logged_in).toBe(false)
  // The button only hides the notice, so the routes and the session are checked before it is
  // pressed.
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect.element(page.getByText('Password changed')).not.toBeInTheDocument()
})
