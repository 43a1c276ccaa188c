/*
 * Asks for the Home Screen hint three times in one browser page: before the system is iOS, on iOS,
 * and after the driver has closed it.
 */
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { showWayToHomeScreen } from './showPermissions'

afterEach(() => {
  phoneSwitches.system = undefined
  Reflect.deleteProperty(navigator, 'standalone')
})

test("in an iPhone's browser the driver learns once that he needs the application on his Home Screen", async () => {
  const hint = page.getByRole('alertdialog', { name: 'Add the app to your Home Screen' })
  // It must be configurable, or the clean-up after the test could not delete it from `navigator`
  // again.
  Object.defineProperty(navigator, 'standalone', { value: false, configurable: true })
  showWayToHomeScreen()
  phoneSwitches.system = 'ios'
  expect(hint.elements()).toHaveLength(0)
  showWayToHomeScreen()
  await expect.element(hint).toHaveTextContent('Share')
  await page.getByRole('button', { name: /ok/i }).click()
  await expect.element(hint).not.toBeInTheDocument()
  showWayToHomeScreen()
  expect(hint.elements()).toHaveLength(0)
})
