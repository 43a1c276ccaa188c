/*
 * A single journey on a drawn screen takes a driver from sign-in to the rating, with the desk's
 * autopilot switched on beforehand.
 */
import { expect, journey } from './journey'
import { button, signIn } from './steps'
import { offlineButton, onlineButton } from './workSteps'

journey.override('isDrawn', true)

journey(
  'a newcomer gets a request, and his car drives by itself, although nobody works the desk',
  async ({ page, desk }) => {
    await desk.do('autopilot', { on: 'Y' })
    await signIn(page, await desk.driver('ready'))
    await onlineButton(page).click()
    for (const step of ['ACCEPT', 'ARRIVED', 'PICK UP']) await button(page, step).click()
    const isThere = async () => {
      const { place } = await desk.driver('ready')
      // Only the part before the first comma is looked for. While there is no place, `nowhere`
      // lets the poll go on instead of failing.
      const address = place?.address.split(',')[0] ?? 'nowhere'
      return page.getByText(address).first().isVisible()
    }
    await expect.poll(isThere).toBe(true)
    for (const step of ['COMPLETE', 'Yes', 'RATE RIDER']) await button(page, step).click()
    await expect(offlineButton(page)).toBeVisible()
  },
)
