import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { button, expectTold } from './steps'
import {
  accept,
  arrive,
  complete,
  countedBy,
  driveTo,
  expectTrips,
  FULL_FARE,
  setOut,
  shortTrip,
  startWork,
  waitUntilCounted,
} from './taxiSteps'
import { offlineButton, retryWhenCutOff } from './workSteps'

/** Seconds after which a phone without a link has asked how the trip stands. */
const POLL = 31

journey('without a link a trip goes on, and its cancellation is noticed', async ({ page, desk }) => {
  const clock = await installClock(page)
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await desk.do('hush', { answers: 'N' })
  await desk.do('cut')
  await button(page, 'RETRY').click()
  // The broker does not answer, so the driver is told of the lost link again and again.
  const stopRetrying = await retryWhenCutOff(page)
  await arrive(page)
  await setOut(page)
  await expectTrips(desk, 'in progress')
  await stopRetrying()
  // No message reaches the phone.
  await desk.do('cancel')
  await clock.pass(POLL)
  await expectTold(page, /Rider has cancelled the trip\.$/)
})

const restart = async (page: Page) => {
  await page.reload()
  await page.getByText('Loading....').waitFor({ state: 'hidden' })
}

journey('a restart at the pickup leads back there, and the wait goes on', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await restart(page)
  await arrive(page)
  const clock = page.getByRole('timer')
  await waitUntilCounted(clock, 3)
  const before = await countedBy(clock)
  await restart(page)
  // This looks only once, since a counter that had begun anew would reach the same time later.
  expect(await countedBy(clock)).toBeGreaterThanOrEqual(before)
})

journey('after a restart on the way the whole road is charged', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await arrive(page)
  await setOut(page)
  await driveTo(desk, 'Central Station', 'Dove Street')
  await restart(page)
  await complete(page)
  await expect(page.getByRole('list', { name: 'Fare' })).toContainText(FULL_FARE)
  await button(page, 'RATE RIDER').click()
  await expect(offlineButton(page)).toBeVisible()
  await restart(page)
  await expect(offlineButton(page)).toBeVisible()
  await expectTrips(desk, 'completed')
})
