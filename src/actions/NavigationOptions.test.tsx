import { View } from 'react-native'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NavigationOptions } from '#/actions/NavigationOptions'
import { openGoogleMap, openWaze } from '#/actions/navigationApps'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'

vi.mock('#/actions/navigationApps', { spy: true })

afterEach(() => vi.restoreAllMocks())

test.each([
  ['Google Maps', 0, [4, 5, false, [{ latitude: 6, longitude: 7 }]]],
  ['Waze Maps', 1, [4, 5, [{ latitude: 6, longitude: 7 }]]],
])('%s closes the choice, then leads to the place', async (name, index, place) => {
  const steps: unknown[] = []
  vi.mocked(openGoogleMap).mockImplementation(async (...target) => void steps.push(target))
  vi.mocked(openWaze).mockImplementation(async (...target) => steps.push(target) > 0)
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

test.each([
  ['ios', 1],
  ['android', 0],
] as const)('if Waze does not open, the choice comes back on %s: %i times', async (system, times) => {
  phoneSwitches.system = system
  onTestFinished(() => {
    phoneSwitches.system = undefined
  })
  vi.mocked(openWaze).mockResolvedValue(false)
  const show = vi.spyOn(BottomAlertDialog, 'show')
  await render(
    <View>
      <NavigationOptions lat={4} lng={5} />
    </View>,
  )
  await page.getByRole('button', { name: 'Waze Maps' }).click()
  // All that follows the answer at once comes before the next timer.
  await new Promise(resolve => setTimeout(resolve))
  expect(show).toHaveBeenCalledTimes(times)
})
