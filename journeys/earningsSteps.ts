import type { Locator, Page } from 'playwright'
import type { ServiceName } from '../backend/core/services'
import { openFromMenu } from './accountSteps'
import { expect } from './journey'

export { openFromMenu }

/** What the menu in the header calls the services. */
const titles: Record<ServiceName, string | RegExp> = {
  taxi: 'E-Hailing',
  rental: /Rental/,
  parcel: /Parcel/,
  cargo: /Cargo/,
  food: /^Delivery$/,
}

const serviceMenu = (page: Page) => page.getByRole('button', { name: /^Service Type/ })

export async function chooseService(page: Page, service: ServiceName): Promise<void> {
  await serviceMenu(page).click()
  await page.getByRole('menuitem', { name: titles[service] }).click()
}

/** From the home to today's jobs of a service. A driver of a single service has no menu of services. */
export async function openSummary(page: Page, service: ServiceName): Promise<void> {
  await openFromMenu(page, 'Summary')
  await expect(page.getByRole('heading', { name: 'Summary', exact: true })).toBeVisible()
  if (await serviceMenu(page).isVisible()) await chooseService(page, service)
}

/** The jobs in the summary, the newest first. */
export const jobRows = (page: Page) => page.getByRole('button', { name: /^(Cash|Card|Wallet).*USD/ })

/** The number of jobs and the time online. */
export const figures = (page: Page) =>
  page.getByRole('listitem').filter({ hasText: /(Trips|Deliveries|Orders|Online hrs)$/ })

/** The last amount that a part of the screen names. */
export async function amountOf(part: Locator): Promise<string> {
  await expect(part).toContainText(/USD [1-9]/)
  return (await part.innerText()).match(/USD [\d,]+\.\d\d/g)?.at(-1) ?? 'no amount'
}
