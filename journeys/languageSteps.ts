import type { Page } from 'playwright'
import { expect } from './journey'
import { button } from './steps'

/**
 * For `changeTimers`: has a start wait for the words of the driver's language, however busy the machine is. Else it goes on
 * in English after three seconds.
 */
export const UNTIL_WORDS = { waits: [3000], times: 100 }

/** Chooses a language from the list. */
export async function choose(page: Page, language: string, done = 'DONE'): Promise<void> {
  await page.getByRole('radio', { name: language }).click()
  await button(page, done.trim()).click()
}

/** Agrees to the restart, and waits for the new page. */
export async function restart(page: Page, okay: string, direction: string): Promise<void> {
  await page.getByRole('dialog').getByRole('button', { name: okay }).click()
  await expect(page.locator('html')).toHaveAttribute('dir', direction)
}
