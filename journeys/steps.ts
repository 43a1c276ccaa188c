import type { Page } from 'playwright'

export const locationNotice = (page: Page) =>
  page.getByRole('alertdialog', { name: 'Allow Background Location' })

export const signInButton = (page: Page) => page.getByRole('button', { name: 'SIGN IN' })

/** Opens the application for the first time and acknowledges what it has to say about the position. */
export async function openFirstTime(page: Page): Promise<void> {
  await page.goto('/')
  await locationNotice(page).getByRole('button', { name: 'OKAY' }).click()
  await signInButton(page).waitFor()
}
