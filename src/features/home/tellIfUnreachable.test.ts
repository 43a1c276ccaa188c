/*
 * Checks in a browser page that an unreachable driver reads the hint that fits his phone, and that
 * it returns until he confirms it. A mounted AlertDialog receives the calls to AlertDialog.show,
 * while isReachable is given its result by each test. The tests change the page they share, so the
 * phone switch, the navigator property and the storage are put back after each one.
 */
import { createElement } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { device } from '#/platform/device'
import { isReachable } from '#/platform/localNotifications'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { tellIfUnreachable } from './tellIfUnreachable'

// With spy: true the module keeps its real code, yet a test can still set what an export returns.
vi.mock('#/platform/localNotifications', { spy: true })
// The hint waits until the driver touches nothing.
vi.mock('#/platform/hands', () => ({ areHandsFree: () => true, isTouching: () => false }))

const dialog = page.getByRole('dialog')

beforeEach(async () => {
  await render(createElement(AlertDialog, { onRef: AlertDialog.register }))
})
afterEach(() => {
  phoneSwitches.system = undefined
  Reflect.deleteProperty(navigator, 'standalone')
  localStorage.clear()
})

test.each([
  ["an Android phone's browser", 'android', false, 'Notifications are off', 'Touch the sign before'],
  ['an Android phone with the application', 'android', true, 'Notifications are off', 'App info'],
  ['an iPhone with the application', 'ios', true, 'Notifications are off', "In the iPhone's Settings"],
  ["an iPhone's browser", 'ios', false, 'Add the app to your Home Screen', 'Touch "Share"'],
] as const)(
  'in %s an unreachable driver reads how to change that',
  async (_, system, isInstalled, title, way) => {
    phoneSwitches.system = system
    // Without configurable, afterEach could not delete the property and the next row could not
    // define it with another value.
    Object.defineProperty(navigator, 'standalone', { value: isInstalled, configurable: true })
    vi.spyOn(device, 'isInstalled', 'get').mockReturnValue(isInstalled)
    vi.mocked(isReachable).mockResolvedValue(false)
    await tellIfUnreachable()
    await expect.element(dialog).toHaveAccessibleName(title)
    await expect.element(dialog).toHaveTextContent('you use another app')
    await expect.element(dialog).toHaveTextContent(way)
  },
)

test('he reads it again until he has confirmed it, and a driver who can be reached reads nothing', async () => {
  vi.mocked(isReachable).mockResolvedValue(true)
  const show = vi.spyOn(AlertDialog, 'show')
  await tellIfUnreachable()
  expect(show).not.toHaveBeenCalled()

  vi.mocked(isReachable).mockResolvedValue(false)
  await tellIfUnreachable()
  await expect.element(dialog).toBeVisible()
  // Closing the dialog without OKAY keeps no note, so the hint is still due.
  AlertDialog.hide()
  await Promise.all([tellIfUnreachable(), tellIfUnreachable()])
  await page.getByRole('button', { name: 'OKAY' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  await tellIfUnreachable()
  // One call came before the plain hide, and two from the pair started together, as both got past
  // the check before OKAY was pressed. The reachable driver and the confirmed one add none.
  expect(show).toHaveBeenCalledTimes(3)
})
