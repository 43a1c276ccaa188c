import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { button, signIn } from './steps'
import {
  accept,
  arrive,
  complete,
  driveTo,
  expectTrips,
  popup,
  setOut,
  shortTrip,
  startWork,
} from './taxiSteps'
import { goOffline, offlineButton } from './workSteps'

/** Has the browser refuse all storage, as if the driver had forbidden it to keep the data of sites. */
async function blockSiteData(page: Page): Promise<void> {
  function refuseLocks(): void {
    const refuse = async () => {
      throw new DOMException('The request was denied.', 'SecurityError')
    }
    Object.assign(navigator.locks, { request: refuse, query: refuse })
  }
  await page.addInitScript(refuseLocks)
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError')
    }
    for (const name of ['localStorage', 'sessionStorage', 'indexedDB'])
      Object.defineProperty(window, name, { get: refuse, configurable: true })
  })
  await page.route(/databaseWorker/, async route => {
    const response = await route.fetch()
    await route.fulfill({ response, body: `(${refuseLocks})();${await response.text()}` })
  })
}

const removeDatabase = (page: Page) =>
  page.addInitScript(() => Object.defineProperty(window, 'indexedDB', { value: undefined }))

async function takeAllRoom(page: Page, origin: string): Promise<void> {
  await page.addInitScript(() => {
    for (let text = 'x'.repeat(2 ** 23); text; text = text.slice(0, text.length / 2)) {
      try {
        localStorage.setItem(`full ${text.length}`, text)
      } catch {
        // There is no room for so much. The next text is half as long.
      }
    }
  })
  const browser = await page.context().newCDPSession(page)
  await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
}

for (const [state, prepare] of [
  ['the browser may keep no data', blockSiteData],
  ['the browser has no database', removeDatabase],
  ['the phone has no room', takeAllRoom],
] as const)
  journey(`where ${state}, the driver is told so, and works`, async ({ page, desk, address }) => {
    await prepare(page, new URL(address).origin)
    let told = 0
    await page.addLocatorHandler(
      page.getByRole('alertdialog', { name: 'Your phone keeps nothing' }),
      alert => {
        told++
        // Another alert may lie above this one. An event without a pointer would count as the click of the finger that has
        // just met this alert in place of the other one, and be ignored.
        return alert.getByRole('button').evaluate((button: HTMLElement) => button.click())
      },
    )
    await startWork(page, desk, signIn)
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    await accept(page)
    await arrive(page)
    await setOut(page)
    await driveTo(desk, 'Central Station', 'Dove Street')
    await complete(page)
    await button(page, 'RATE RIDER').click()
    await expect(offlineButton(page)).toBeVisible()
    await expectTrips(desk, 'completed')
    expect(told).toBe(1)

    await goOffline(page)
    const hours = async () => Object.values((await desk.driver('ready')).hours)
    await expect.poll(hours).toEqual([expect.any(Number)])
  })
