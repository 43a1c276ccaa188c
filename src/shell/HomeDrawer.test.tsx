/*
 * Checks when the side menu changes its language, and where the keyboard focus goes while the menu
 * is open. Both homes are mocked, the offline one as a single button that opens the menu.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { StringTableSelector } from '#/strings/StringTableSelector'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { HomeDrawer } from './HomeDrawer'

vi.mock('#/features/home/OfflineHome/OfflineHome', () => ({
  OfflineHome: ({ navigation }: { navigation: { openDrawer(): void } }) => (
    <button type="button" aria-label="Menu" onClick={navigation.openDrawer} />
  ),
}))

vi.mock('#/features/home/OnlineHome/OnlineHome', () => ({ OnlineHome: () => 'Online' }))

// English is a table that is ready, Spanish a function that loads later and knows a single word,
// so 'Cartera' proves the change.
vi.mock('#/strings/StringTableSelector', async () => {
  const { EnglishStrings: en } = await import('#/strings/EnglishStrings')
  return { StringTableSelector: { en, es: async () => ({ Wallet: 'Cartera' }) } }
})

test("if the driver's language has loaded late, the menu is in it from the next home on", async () => {
  Strings.setContent(StringTableSelector)
  signIn({ language: { id: 2, name: 'Español', keyword: 'es' } })
  await mountScreen('Home' as never, HomeDrawer)
  // The closed menu is drawn but hidden beside the page, so the test asks only whether the text
  // exists.
  await expect.element(page.getByText('Wallet')).toBeInTheDocument()
  await Strings.fetchLanguage('es')
  NavigationService.reset('NewRequestScreen', { body: { trip: { trip_id: 4 } } })
  // The driver will come back to screens that are already drawn, so the language must not change yet.
  expect(Strings.Wallet).toBe('Wallet')
  closeRequest()
  NavigationService.reset('MainHome')
  await expect.element(page.getByText('Online')).toBeVisible()
  await expect.element(page.getByText('Cartera')).toBeInTheDocument()
  // Strings is shared by the tests of this file, so the language is set back.
  Strings.setLanguage('en')
})

test('while the menu is open it has the focus, and no key reaches the home beneath it', async () => {
  await mountScreen('Home' as never, HomeDrawer)
  const opener = button('Menu').element() as HTMLElement
  opener.focus()
  await userEvent.keyboard('{Enter}')
  const menu = page.getByRole('navigation')
  await expect.element(menu).toHaveFocus()
  // An inert element around the button keeps keys from it and from all else inside that element.
  expect(opener.closest('[inert]')).not.toBeNull()
  await userEvent.keyboard('{Tab}')
  const close = menu.getByRole('button', { name: 'Close' })
  await expect.element(close).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  // The focus comes back through the clean-up that lendFocus() returns, which runs only once the
  // drawer's status has changed, hence the polling.
  await expect.poll(() => document.activeElement).toBe(opener)
})
