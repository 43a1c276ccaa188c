import { View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NavigationOptions } from '#/actions/NavigationOptions'
import { openGoogleMap, openWaze } from '#/actions/navigationApps'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'

vi.mock('#/actions/navigationApps', { spy: true })

afterEach(() => vi.restoreAllMocks())

test.each([
  ['Google Maps', 0, [4, 5, false, [{ latitude: 6, longitude: 7 }]]],
  ['Waze Maps', 1, [4, 5, [{ latitude: 6, longitude: 7 }]]],
])('%s closes the choice, then leads to the place', async (name, index, place) => {
  const steps: unknown[] = []
  const open = async (...target: unknown[]) => void steps.push(target)
  vi.mocked(openGoogleMap).mockImplementation(open)
  vi.mocked(openWaze).mockImplementation(open)
  vi.spyOn(BottomAlertDialog, 'hide').mockImplementation(() => void steps.push('hidden'))
  await render(
    <View>
      <NavigationOptions
        lat={4}
        lng={5}
        wayPoints={[{ latitude: 6, longitude: 7 }]}
        onPressItem={pressed => steps.push(pressed)}
      />
    </View>,
  )
  await page.getByRole('button', { name }).click()
  expect(steps).toEqual(['hidden', index, place])
})
