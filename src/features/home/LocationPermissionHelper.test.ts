import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { LocationPermissionHelper } from './LocationPermissionHelper'

const { apiLevel } = device

afterEach(() => {
  vi.restoreAllMocks()
  device.apiLevel = apiLevel
  Object.assign(phoneSwitches, { system: undefined, permissions: {}, canDrawOverlays: undefined })
  for (const dialog of document.querySelectorAll('dialog')) dialog.remove()
})

const alert = (name: string) => page.getByRole('alertdialog', { name })
const buttonsOf = (name: string) =>
  alert(name)
    .getByRole('button')
    .elements()
    .map(button => button.textContent)

/**
 * Sets the driver's answers: for the rough and the exact position while the application is in use, and for the position
 * at all times.
 */
function answer([coarse, fine, background]: readonly [boolean, boolean, boolean]): void {
  const status = (isGiven: boolean) => (isGiven ? 'granted' : 'denied')
  phoneSwitches.permissions = {
    'android.permission.ACCESS_COARSE_LOCATION': status(coarse),
    'android.permission.ACCESS_FINE_LOCATION': status(fine),
    'android.permission.ACCESS_BACKGROUND_LOCATION': status(background),
  }
}

test.each([
  ['android', 34, [true, true, true], true],
  ['android', 28, [true, true, false], true],
  ['android', 28, [true, false, false], false],
  ['ios', 0, [false, true, false], true],
  ['ios', 0, [false, false, false], false],
] as const)(
  '%s %i with the answers %j lets the position be taken: %s',
  async (system, level, answers, isGiven) => {
    phoneSwitches.system = system
    device.apiLevel = level
    answer(answers)
    const callback = vi.fn()
    await LocationPermissionHelper.askForLocationPermission(callback)
    if (isGiven) {
      expect(callback).toHaveBeenCalledExactlyOnceWith(true)
      await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
      return
    }
    expect(callback).not.toHaveBeenCalled()
    const more = system === 'ios' ? ['Not Now'] : []
    expect(buttonsOf('Location Permission')).toEqual(['Open Settings', ...more])
    await page.getByRole('button', { name: 'Open Settings' }).click()
    const place = system === 'ios' ? 'Precise Location' : 'the address of this page'
    await expect.element(alert('Open Settings')).toHaveTextContent(place)
  },
)

test.each([true, false])(
  'Android 10 explains why the position is needed in the background, then asks: %s',
  async isGiven => {
    answer([true, true, false])
    const callback = vi.fn()
    const asked = LocationPermissionHelper.askForLocationPermission(callback)
    await expect.element(alert('Allow Background Location')).toBeVisible()
    expect(callback).not.toHaveBeenCalled()

    answer([true, true, isGiven])
    await page.getByRole('button', { name: 'Allow' }).click()
    await asked
    expect(callback).toHaveBeenCalledTimes(isGiven ? 1 : 0)
    expect(alert('Location Permission').elements()).toHaveLength(isGiven ? 0 : 1)
  },
)

test('if the application may not be drawn over others, the driver is led to the setting for it', async () => {
  answer([true, true, true])
  phoneSwitches.canDrawOverlays = false
  const overlay = vi.spyOn(AwsUtils, 'askForDispalayOverOtherAppsPermission').mockRejectedValue(new Error())
  const battery = vi.spyOn(AwsUtils, 'checkForBatteryOptimizationPermission')
  await LocationPermissionHelper.askForLocationPermission(() => {})
  await expect.element(alert('Requires overlay permission')).toBeVisible()
  expect(battery).not.toHaveBeenCalled()
  await page.getByRole('button', { name: 'Allow' }).click()
  expect(overlay).toHaveBeenCalledOnce()
  expect(battery).toHaveBeenCalledOnce()
})
