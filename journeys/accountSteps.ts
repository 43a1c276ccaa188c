import type { Page } from 'playwright'
import type { DriverRow } from '../backend/desk/driverRows'
import { type Desk, expect } from './journey'
import { openSignedIn } from './signedIn'
import { button, signInButton } from './steps'
import { goOnline } from './workSteps'

/** From a home, presses an entry of the side menu and then one on each screen that follows. */
export async function openFromMenu(page: Page, ...entries: string[]): Promise<void> {
  for (const entry of ['Menu', ...entries]) await button(page, entry).first().click()
}

/** Opens the form for a new phone number, from that of the profile, over which a hint opens by itself. */
export async function openNumberForm(page: Page): Promise<void> {
  await page
    .getByRole('dialog', { name: /selfie/ })
    .getByRole('button')
    .click()
  await button(page, 'Update Phone Number').click()
}

/** The driver as the desk sees him now. */
export async function rowOf(page: Page, { id }: DriverRow): Promise<DriverRow | undefined> {
  const rows: DriverRow[] = await (await page.request.get('/desk/drivers')).json()
  return rows.find(row => row.id === id)
}

/** Puts the driver online until there are hours to report, which are counted in whole seconds. */
export async function workASecond(page: Page, desk: Desk): Promise<DriverRow> {
  const driver = await desk.driver('ready')
  await openSignedIn(page, driver)
  await goOnline(page)
  await expect.poll(async () => (await rowOf(page, driver))?.topics).not.toBe('')
  await page.waitForFunction(since => Date.now() - since > 2000, Date.now())
  return driver
}

/** Checks that the driver is offline, his link is closed and his hours are reported, and goes on to the sign-in. */
export async function expectSignedOut(page: Page, driver: DriverRow, notice: string): Promise<void> {
  const dialog = page.getByRole('dialog', { name: notice })
  await expect(dialog).toBeVisible()
  await expect.poll(() => rowOf(page, driver)).toMatchObject({ online: [], topics: '' })
  expect(Object.keys((await rowOf(page, driver))?.hours ?? {})).not.toEqual([])
  await dialog.getByRole('button', { name: 'Logout' }).click()
  await expect(signInButton(page)).toBeVisible()
}
