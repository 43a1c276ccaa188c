import type { Page } from 'playwright'
import { expect } from './journey'
import { button } from './steps'

export const onlineButton = (page: Page) => button(page, 'GO ONLINE')

/** On the online home. */
export const offlineButton = (page: Page) => button(page, 'Offline')

/** The states of a job that the driver has just accepted. If he is at the pickup already, he is arriving at once. */
export const TAKEN = /accepted|arriving/

export async function goOnline(page: Page): Promise<void> {
  await onlineButton(page).click()
  await expect(offlineButton(page)).toBeVisible()
}

export async function goOffline(page: Page): Promise<void> {
  await offlineButton(page).click()
  await button(page, 'YES').click()
  await expect(onlineButton(page)).toBeVisible()
}

/**
 * Presses RETRY whenever the driver is told that his live link is lost. The link may also come back by itself. The
 * function that this gives ends it.
 */
export async function retryWhenCutOff(page: Page): Promise<() => Promise<void>> {
  const retry = page.getByRole('alert').getByRole('button', { name: 'RETRY' })
  const press = () => retry.click({ timeout: 1000 }).catch(() => {})
  await page.addLocatorHandler(retry, press, { noWaitAfter: true })
  return () => page.removeLocatorHandler(retry)
}

/** Tells the page that the driver has come back to it. It then asks at once for what it lacks. */
export const comeBack = (page: Page) =>
  page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
