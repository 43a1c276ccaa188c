import type { FrameLocator, Page } from 'playwright'
import { openFromMenu } from './accountSteps'
import { type Desk, expect } from './journey'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { changeTimers } from './timers'

export const CARD = { number: '4242424242424242', declined: '4000000000000002', cvv: '739', year: '2099' }

/** Shortens the pauses of payments and the buttons' guards to a hundredth. Time limits stay as they are. */
export const hurry = (page: Page) =>
  page.evaluate(changeTimers, { waits: [1000, 2000, 5000, 8000, 12_500], times: 1 / 100 })

export async function openWallet(page: Page): Promise<void> {
  await openFromMenu(page, 'Wallet')
  await expect(button(page, 'TOPUP')).toBeVisible()
}

export async function startAtWallet(page: Page, desk: Desk): Promise<void> {
  await openSignedIn(page, await desk.driver('ready'))
  await hurry(page)
  await openWallet(page)
}

export const expectBalance = (page: Page, amount: number, wallet = 'Cash Wallet') =>
  expect(page.getByRole('region', { name: wallet })).toContainText(`USD ${amount.toFixed(2)}`)

export const amountField = (page: Page) => page.getByRole('textbox', { name: /^Amount/ })

export async function openForm(page: Page, amount: string, operation = 'TOPUP'): Promise<void> {
  await button(page, operation).click()
  await amountField(page).fill(amount)
}

export const block = (page: Page, gateway: string) => page.getByRole('group', { name: gateway, exact: true })

export const choose = (page: Page, gateway: string) => block(page, gateway).getByRole('radio').first().click()

export const gatewayFrame = (page: Page) => page.frameLocator('iframe')

export const answer = (gateway: Page | FrameLocator, name: string) =>
  gateway.getByRole('button', { name, exact: true }).click()

export const resultSheet = (page: Page) => page.getByRole('dialog').filter({ hasText: 'Date :' })

/** Reads the result of a payment and closes it, which leads back to the wallet. */
export async function expectResult(page: Page, text: string): Promise<void> {
  await expect(resultSheet(page)).toContainText(text)
  await button(page, 'OKAY').click()
  await expect(amountField(page)).toBeHidden()
  await expect(resultSheet(page)).toBeHidden()
}

/** Fills the fields that the form has. */
export async function typeCard(page: Page, number = CARD.number): Promise<void> {
  const field = (name: string) => page.getByLabel(name, { exact: true })
  await page.getByLabel(/^card number$/i).fill(number)
  const values = {
    'Card Holder Name': 'Ada Marsh',
    Expiry: `12/${CARD.year}`,
    cvv: CARD.cvv,
    'Nick Name': 'Daily',
    'MM/YY': '12/99',
    CVC: CARD.cvv,
  }
  for (const [name, value] of Object.entries(values))
    if (await field(name).count()) await field(name).fill(value)
  await button(page, 'ADD CARD').click()
}

export const addCard = (page: Page, gateway: string) =>
  block(page, gateway).getByRole('button', { name: 'ADD CARD' }).click()

export async function deleteCard(page: Page, gateway: string): Promise<void> {
  await block(page, gateway).getByRole('button', { name: 'Delete Card' }).click()
  await button(page, 'Yes').click()
  await expect(block(page, gateway).getByRole('radio')).toBeHidden()
}

export const callsOf = async (desk: Desk, path: string) =>
  (await desk.log()).filter(({ kind, title }) => kind === 'request' && title.includes(path)).length
