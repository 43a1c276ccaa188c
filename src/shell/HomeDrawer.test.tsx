import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { HomeDrawer } from './HomeDrawer'

vi.mock('#/features/home/OfflineHome/OfflineHome', () => ({
  OfflineHome: ({ navigation }: { navigation: { openDrawer(): void } }) => (
    <button type="button" aria-label="Menu" onClick={navigation.openDrawer} />
  ),
}))

test('the open menu has the focus, and no key reaches the home beneath it', async () => {
  await mountScreen('Home' as never, HomeDrawer)
  const opener = button('Menu').element() as HTMLElement
  opener.focus()
  await userEvent.keyboard('{Enter}')
  const menu = page.getByRole('navigation')
  await expect.element(menu).toHaveFocus()
  expect(opener.closest('[inert]')).not.toBeNull()
  await userEvent.keyboard('{Tab}')
  const close = menu.getByRole('button', { name: 'Close' })
  await expect.element(close).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.activeElement).toBe(opener)
})
