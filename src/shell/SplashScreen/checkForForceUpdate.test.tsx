import { Linking } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { exitApp } from '#/platform/application'
import { device } from '#/platform/device'
import { changeEdition } from '#/testing/changeEdition'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { checkForForceUpdate } from './checkForForceUpdate'
import { UpdateDialog } from './UpdateDialog'

vi.mock(import('#/platform/application'), { spy: true })
vi.mocked(exitApp).mockReturnValue()
vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)

const config = getDefautDriverConfig()
const notNow = page.getByRole('button', { name: 'Not Now' })

const dialog = page.getByRole('dialog', { name: 'Update Available' })

const mountDialogs = () =>
  render(
    <>
      <AlertDialog onRef={AlertDialog.register} />
      <UpdateDialog onRef={UpdateDialog.register} />
    </>,
  )

afterEach(() => UpdateDialog.hide())

test('an older build offers the update, and a forced one cannot be put off', async () => {
  await mountDialogs()

  checkForForceUpdate({ ...config, app_version: { ...config.app_version, android_version: '1' } })
  await expect.element(dialog).not.toBeInTheDocument()

  const newer = { ...config.app_version, android_version: '2' }
  checkForForceUpdate({ ...config, app_version: newer })
  await expect.element(dialog).toBeVisible()
  await notNow.click()
  await expect.element(dialog).not.toBeInTheDocument()

  checkForForceUpdate({ ...config, app_version: { ...newer, android_force_update: 'Y' } })
  await expect.element(page.getByRole('button', { name: 'Update Now' })).toBeVisible()
  expect(notNow.elements()).toHaveLength(0)
  AlertDialog.show({ message: 'Another notice' })
  AlertDialog.hide()
  await expect.element(dialog).toBeVisible()

  changeEdition({ androidPackageName: 'app.other.driver' })
  await page.getByRole('button', { name: 'Update Now' }).click()
  expect(Linking.openURL).toHaveBeenCalledExactlyOnceWith('market://details?id=app.other.driver')
})

test('on an iPhone an update is forced even if the network tells nothing of the phone', async () => {
  vi.spyOn(device, 'isAndroid', 'get').mockReturnValue(false)
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  changeEdition({ appStoreLinkId: 1 })
  await mountDialogs()
  checkForForceUpdate({
    ...config,
    app_version: { ...config.app_version, ios_version: '99', ios_force_update: 'Y' },
  })
  await expect.element(dialog).toBeVisible()
  expect(notNow.elements()).toHaveLength(0)
})
