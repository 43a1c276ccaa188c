/*
 * Plays a driver who is kept offline, and what lets him through. In the first three journeys the
 * desk finds a driver by his state, the page shows the obstacle, the desk moves the driver or
 * gives him a vehicle, and `goOnline` proves that the way is free. The table at the end holds
 * obstacles that stay: there the home has to name them, offer a way out and keep the online button
 * disabled.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { installClock } from './phoneClock'
import { button, expectTold, signIn } from './steps'
import { goOnline, onlineButton } from './workSteps'

const outside = (page: Page) => page.getByRole('dialog', { name: 'Out of Service Area' })

journey('outside the region a driver stays offline until he is back', async ({ page, desk }) => {
  // If the phone knew its position so early, the driver would be stopped at the choice of his service.
  await desk.do('disturb', { answer: 'HTTP 503', path: 'simulated_position' })
  await signIn(page, await desk.driver('outside the region'))
  await onlineButton(page).click()
  await expect(outside(page)).toContainText('please make sure you are within service area')
  await button(page, 'Dismiss').click()
  await desk.do('jump', { to: 'Town Hall' })
  await goOnline(page)
})

journey(
  'a driver can go online once he has driven back into the region, with the application open all the time',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    // As long as the phone does not know its position, the driver counts as inside.
    const check = await holdCalls(page, 'check_eligibility')
    // The wait starts before the sign-in, because an answer that came during it would otherwise be
    // missed.
    const isLocated = page.waitForResponse(/simulated_position/)
    await signIn(page, await desk.driver('outside the region'))
    await isLocated
    check()
    await page.getByRole('button', { name: 'There are some issue' }).click()
    await expect(page.getByText('Out of Service Area', { exact: true })).toBeVisible()
    await expect(onlineButton(page)).toBeDisabled()
    await desk.do('jump', { to: 'Town Hall' })
    // Nothing is pressed or reloaded here, so the application has to notice the new place by
    // itself as time passes.
    await clock.pass(30)
    await goOnline(page)
  },
)

journey('without a vehicle a driver stays offline until he is given one', async ({ page, desk }) => {
  const driver = await desk.driver('no vehicle')
  await signIn(page, driver)
  await onlineButton(page).click()
  await expectTold(page, 'Vehicle type not assigned! Please contact administrator')
  await desk.do('driver', { driver: String(driver.id), vehicle: 'Y' })
  await goOnline(page)
})

const obstacles = [
  ['no plan', 'No Subscription Assigned', 'Subscribe Now'],
  ['credit limit crossed', 'Credit Limit Crossed', 'RECHARGE NOW'],
] as const

// `for` hands over each row whole, ahead of the fixtures, and `%s` takes its first item, as in "no
// plan: the home says so".
journey.for(obstacles)(
  '%s: the home says so, and what the driver can do about it',
  async ([state, text, way], { page, desk }) => {
    await signIn(page, await desk.driver(state))
    await page.getByRole('button', { name: 'There are some issue' }).click()
    await expect(page.getByText(text)).toBeVisible()
    await expect(button(page, way)).toBeVisible()
    await expect(onlineButton(page)).toBeDisabled()
  },
)
