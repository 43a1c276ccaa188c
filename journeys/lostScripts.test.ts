import { chromium, type Page } from 'playwright'
import { testChromium } from '../scripts/chromium.mjs'
import { openFromMenu } from './accountSteps'
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button, openFirstTime } from './steps'

// Most phones refuse a script for good that has failed to load once. The newest Chromium does so only without this.
const FORGETFUL = 'ModuleMapDoNotCacheFailedFetch'

// biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
journey.override('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
  const args = [...testChromium.args, `--disable-features=${FORGETFUL}`]
  const browser = await chromium.launch({ ...testChromium, args })
  onCleanup(() => browser.close())
  return browser
})

/** Has the network lose the scripts with this name. The function that this gives waits until one was lost, and ends it. */
async function loseScript(page: Page, name: string): Promise<() => Promise<void>> {
  const lost = new RegExp(`/${name}-`)
  const loss = page.waitForRequest(lost)
  await page.route(lost, route => route.abort())
  return async () => {
    await loss
    await page.unroute(lost)
  }
}

journey('a list whose script was lost opens above what the newcomer has typed', async ({ page }) => {
  await openFirstTime(page)
  await button(page, 'REGISTER').click()
  const name = page.getByRole('textbox', { name: 'First name' })
  await name.fill('Jo')
  const find = await loseScript(page, 'SelectCountry')
  await page.getByRole('button', { name: /^Select Country/ }).click()
  await find()
  await expect(page.getByText('Albania')).toBeVisible()
  await button(page, 'Back').click()
  await expect(name).toHaveValue('Jo')
})

journey('a screen opens though its script was lost, and the page does not reload', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  let starts = 0
  page.on('domcontentloaded', () => starts++)
  const find = await loseScript(page, 'EarningsMain')
  await openFromMenu(page, 'Earnings')
  await find()
  await expect(page.getByRole('tab', { name: 'WEEKLY' })).toBeVisible()
  expect(starts).toBe(0)
})
