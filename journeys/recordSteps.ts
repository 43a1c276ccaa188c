import type { Locator, Page } from 'playwright'
import type { ServiceName } from '../backend/core/services'
import { jobRows, openSummary } from './earningsSteps'
import { expect } from './journey'

/** Opens the latest job of a service, from the home through today's summary. */
export async function openPastJob(page: Page, service: ServiceName): Promise<void> {
  await openSummary(page, service)
  await jobRows(page).first().click()
  await expect(page.getByRole('heading', { name: 'RECEIPT' })).toBeVisible()
}

/** The amounts that are listed in this part of the screen, by their labels. */
export async function amountsIn(place: Page | Locator): Promise<Record<string, string>> {
  const rows = await place.getByRole('listitem').filter({ hasText: 'USD' }).allTextContents()
  return Object.fromEntries(rows.map(row => row.split(/(?=USD)/)))
}

/** Waits until the picture of the road has come from the server. */
export const expectRoadPicture = (page: Page) =>
  expect(page.locator('img[src*="/pictures/paths/"]')).toHaveJSProperty('naturalWidth', 640)
