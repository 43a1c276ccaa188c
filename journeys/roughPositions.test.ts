/*
 * Gives the phone a position that is too rough and checks what the driver can still do. The desk
 * sets the accuracy, and the installed clock skips the time of the search, after which the
 * application stops waiting for a better position. Each journey installs the clock before the
 * application opens, so that its timers run on it.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { openSignedIn } from './signedIn'
import { button, closeApplication } from './steps'
import { accept, arrive, popup, shortTrip, startWork } from './taxiSteps'
import { goOnline, offlineButton, onlineButton } from './workSteps'

/** Seconds for which the phone searches for a better position. */
const SEARCH = 30

const wayToPrecise = (page: Page) => page.getByRole('dialog', { name: 'Location Permission' })

journey(
  'a driver who has allowed only his approximate position reads how to change that, and then goes online',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    await desk.do('positioning', { accuracy: '2000' })
    await openSignedIn(page, await desk.driver('ready'))
    await onlineButton(page).click()
    await expect(page.getByRole('dialog', { name: 'Loading' })).toBeVisible()
    await clock.pass(SEARCH)
    await expect(wayToPrecise(page)).toContainText('"Permissions", "Location" and "Precise"')
    await button(page, 'OKAY').click()
    await expect(wayToPrecise(page)).toBeHidden()
    // Now the phone gets a precise position, as if the driver had followed the advice, and going
    // online succeeds.
    await desk.do('positioning', { accuracy: '5' })
    await goOnline(page)
  },
)

journey(
  'a driver who is online already stays so, and reads it at his home, but not over a request or a job',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    await startWork(page, desk)
    await closeApplication(page)
    // Starting work took place with a good position. Without this step the reopened application
    // could still find a trace of it in the storage.
    await page.evaluate(() => localStorage.removeItem('last-precise-position'))
    await desk.do('positioning', { accuracy: '2000' })
    await page.goto('/')
    await expect(offlineButton(page)).toBeVisible()
    await clock.pass(SEARCH)
    await expect(wayToPrecise(page)).toBeVisible()
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    // The request takes the place of the advice, which must not come back once the job is
    // accepted.
    await expect(wayToPrecise(page)).toBeHidden()
    await accept(page)
    await expect(wayToPrecise(page)).toBeHidden()
  },
)

journey('a driver can press ARRIVED where the rider waits under a roof', async ({ page, desk }) => {
  const clock = await installClock(page)
  await startWork(page, desk)
  await desk.do('positioning', { accuracy: '800' })
  await desk.do('request', shortTrip)
  await accept(page)
  // The button is locked as long as the search lasts. When its 30 seconds are over, the rough
  // position is accepted and the driver can arrive.
  await expect(button(page, 'ARRIVED')).toBeDisabled()
  await clock.pass(SEARCH)
  await arrive(page)
})
