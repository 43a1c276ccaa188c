import { chromium, type Page } from 'playwright'
import { testChromium } from '../scripts/chromium.mjs'
import { openFromMenu } from './accountSteps'
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button, openFirstTime, useIPhone } from './steps'
import { comeBack, goOnline } from './workSteps'

// Most phones refuse a script for good that has failed to load once. The newest Chromium does so only without this.
const FORGETFUL = 'ModuleMapDoNotCacheFailedFetch'

// biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
journey.override('browser', { scope: 'worker' }, async ({}, { onCleanup }) => {
  const args = [...testChromium.args, `--disable-features=${FORGETFUL}`]
  const browser = await chromium.launch({ ...testChromium, args })
  onCleanup(() => browser.close())
  return browser
})

/** Tells whether the page that shows now still does. */
async function markPage(page: Page): Promise<() => Promise<boolean>> {
  await page.evaluate(() => Object.assign(window, { isMarked: true }))
  return () => page.evaluate(() => 'isMarked' in window).catch(() => true)
}

/** Does something after which the page has to load itself anew. */
async function untilReloaded(page: Page, act: () => Promise<unknown>): Promise<void> {
  const isSame = await markPage(page)
  await act()
  await expect.poll(isSame).toBe(false)
}

/** Has the network lose the scripts with this name, and the question whether the server can be reached. */
async function loseScript(page: Page, name: string): Promise<() => Promise<void>> {
  const lost = new RegExp(`/${name}-|:\\d+/$`)
  await page.route(lost, route => route.abort())
  return () => page.unroute(lost)
}

journey('what a newcomer has typed is there after such a reload', async ({ page }) => {
  await openFirstTime(page)
  await button(page, 'REGISTER').click()
  const name = page.getByRole('textbox', { name: 'First name' })
  await name.fill('Jo')
  const find = await loseScript(page, 'SelectCountry')
  const country = page.getByRole('button', { name: /^Select Country/ })
  await country.click()
  await expect(name).toBeHidden()
  await untilReloaded(page, find)
  await expect(name).toHaveValue('Jo')
  await country.click()
  await expect(page.getByText('Albania')).toBeVisible()
})

journey(
  'a screen whose script failed once opens again after a reload, but that waits until he has typed no more',
  async ({ page, desk }) => {
    await openSignedIn(page, await desk.driver('ready'))
    const isSame = await markPage(page)
    const failures = await page.evaluateHandle(() => {
      const failed = { times: 0 }
      addEventListener('vite:preloadError', () => failed.times++)
      return failed
    })
    const times = () => failures.evaluate(failed => failed.times)
    const find = await loseScript(page, 'EarningsMain')
    // The open menu loads its screens ahead.
    await openFromMenu(page, 'Settings', 'Change Password')
    const password = page.getByLabel('Old Password')
    await password.fill('secret')
    await expect.poll(times).toBeGreaterThan(0)

    const isAsked = page.waitForRequest(request => request.method() === 'HEAD')
    await find()
    await isAsked
    const before = await times()
    await expect.poll(times).toBeGreaterThan(before + 2)
    expect(await isSame()).toBe(true)

    await password.fill('')
    await expect.poll(isSame).toBe(false)
    await openFromMenu(page, 'Earnings')
    await expect(page.getByRole('heading', { name: 'Earnings' })).toBeVisible()
  },
)

journey(
  'a driver who allows his position only in the settings of his iPhone can go online',
  async ({ page, desk }) => {
    await useIPhone(page)
    // An iPhone keeps a refusal for as long as the page lives, whatever the settings say by then.
    await page.addInitScript(() => {
      if (localStorage.getItem('settings') === 'allowed') return
      const refuse: Geolocation['getCurrentPosition'] = (_done, fail) =>
        setTimeout(() => fail?.({ code: 1, PERMISSION_DENIED: 1 } as GeolocationPositionError))
      Geolocation.prototype.getCurrentPosition = refuse
    })
    await openSignedIn(page, await desk.driver('ready'))
    await page
      .getByRole('alertdialog', { name: 'Location Permission' })
      .getByRole('button', { name: /settings/i })
      .click()
    await expect(page.getByRole('alertdialog')).toContainText('Location Services')
    await untilReloaded(page, async () => {
      await page.evaluate(() => localStorage.setItem('settings', 'allowed'))
      await comeBack(page)
    })
    await goOnline(page)
  },
)
