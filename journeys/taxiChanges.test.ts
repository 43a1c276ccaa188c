import { expect, journey } from './journey'
import { button, toast } from './steps'
import { accept, arrive, expectTrips, popup, setOut, shortTrip, startWork } from './taxiSteps'
import { offlineButton } from './workSteps'

journey('on the way the rider thinks again, and the meter says what he pays', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', { ...shortTrip, price: 'meter', payment: 'card' })
  await accept(page)
  await arrive(page)
  await setOut(page)
  await desk.do('destination', { to: 'Island Museum' })
  await expect(toast(page)).toHaveText('Destination is changed by passenger!')
  await expect(page.getByText(/^Island Museum/).first()).toBeVisible()

  await button(page, 'SOS').click()
  await expect(toast(page)).toHaveText('Notification sent to Emergency contact.')
  const calls = async () => (await desk.log()).map(({ title }) => title)
  expect(await calls()).toContainEqual(expect.stringMatching('SOS of Ada at .* Grand Street'))

  await button(page, 'COMPLETE').click()
  await page.getByRole('textbox', { name: 'Add Meter Fare' }).fill('12.50')
  await button(page, 'Add').click()
  await button(page, 'OKAY').click()
  await expect(page.getByRole('list', { name: 'Fare' })).toContainText('Credited AmountUSD 12.50')
})

journey('the company gives trips to a driver, and takes them away', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', { ...shortTrip, accepted: 'Y' })
  await button(page, 'OKAY').click()
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await desk.do('cancel', { by: 'an administrator, who sends another driver' })
  await expect(page.getByText('Admin has changed the driver for your trip.')).toBeVisible()
  await expect(offlineButton(page)).toBeVisible()

  await desk.do('request', { ...shortTrip, fromQueue: 'Y' })
  await expect(popup(page)).toBeVisible()
  await desk.do('cancel', { by: 'an administrator' })
  await expect(page.getByText('Admin has cancelled the trip.').first()).toBeVisible()
  await expect(offlineButton(page)).toBeVisible()
  await expectTrips(desk, 'cancelled by an administrator', 'cancelled by an administrator')
})
