import type { Page } from 'playwright'
import { expect } from './journey'
import { button } from './steps'

export const onlineButton = (page: Page) => button(page, 'GO ONLINE')

/** On the online home. */
export const offlineButton = (page: Page) => button(page, 'Offline')

export async function goOnline(page: Page): Promise<void> {
  await onlineButton(page).click()
  await expect(offlineButton(page)).toBeVisible()
}

export async function goOffline(page: Page): Promise<void> {
  await offlineButton(page).click()
  await button(page, 'YES').click()
  await expect(onlineButton(page)).toBeVisible()
}
