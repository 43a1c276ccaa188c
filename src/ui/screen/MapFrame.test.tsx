/*
 * Shows a notice in the page while a map screen is open and compares its place with the part above
 * the map, then closes the screen and checks that the notice moves up. Notices outlive a screen,
 * so they are cancelled after each test.
 */
import { View } from 'react-native'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { cancelAll, show } from '#/platform/localNotifications'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { mountAlone } from '#/testing/mount'
import { MapFrame } from './MapFrame'

afterEach(() => cancelAll())

test('a notice does not cover what is above the map, such as the address to which the driver is going', async () => {
  phoneSwitches.permissions['android.permission.POST_NOTIFICATIONS'] = 'denied'
  // Higher than wide, because the part above is marked for notices only in the upright layout.
  await page.viewport(360, 640)
  const { unmount } = await mountAlone(
    <MapFrame head={<View testID="head" style={{ height: 97 }} />} map={null}>
      {null}
    </MapFrame>,
  )
  await show({ id: '1', channelId: '102', title: '#5001', message: 'The order is ready' })
  const top = () => page.getByRole('button', { name: '#5001' }).element().getBoundingClientRect().top
  expect(top()).toBeGreaterThan(page.getByTestId('head').element().getBoundingClientRect().bottom)
  // When the screen has closed, notices move back to the top.
  await unmount()
  // Well within the 97 that the head took up.
  await expect.poll(top).toBeLessThan(20)
})
