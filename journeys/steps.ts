import type { Page } from 'playwright'
import type { DriverRow } from '../backend/desk/driverRows'
import { expect } from './journey'
import type { Notes } from './toldTexts'

export const IPHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.4 Mobile/15E148 Safari/604.1'

/** Has the application take the phone for an iPhone. Call this before the page is opened. */
export const useIPhone = (page: Page): Promise<unknown> =>
  page.addInitScript(userAgent => {
    Object.defineProperty(navigator, 'userAgent', { value: userAgent })
  }, IPHONE)

export const locationNotice = (page: Page) =>
  page.getByRole('alertdialog', { name: 'Allow Background Location' })

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

export const signInButton = (page: Page) => button(page, 'SIGN IN')

/** The short message at the foot of the screen. A touch takes it away. */
export const toast = (page: Page) => page.getByRole('alert')

/** Touches the toast away, if there is one. It may go by itself meanwhile. */
export const dismissToast = (page: Page) =>
  toast(page).evaluateAll(shown => shown.map(each => (each as HTMLElement).click()))

/**
 * Waits until the page has told the driver all this in toasts and notices, and touches the toast away. How long they show
 * does not matter. What the page has told him before that no longer counts.
 */
export async function expectTold(page: Page, ...texts: (string | RegExp)[]): Promise<void> {
  let told: string[] = []
  async function listen(): Promise<string[]> {
    // The page may just be loading anew.
    told = await page.evaluate(() => (window as unknown as Notes).told).catch(() => [])
    return told
  }
  const wanted = texts.map(text => (typeof text === 'string' ? text : expect.stringMatching(text)))
  await expect.poll(listen, 'what the driver was told').toEqual(expect.arrayContaining(wanted))
  await page.evaluate(count => void (window as unknown as Notes).told.splice(0, count), told.length)
  await dismissToast(page)
}

/** A notice of the page. It folds away by itself after a few seconds. */
export const notice = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, includeHidden: true })

export const pressNotice = (page: Page, name: string | RegExp) => notice(page, name).dispatchEvent('click')

/** The home of a driver who is offline. */
export const home = (page: Page) =>
  page.getByRole('heading', { name: /^(Main)?Home$/ }).or(button(page, 'GO ONLINE'))

/** Opens the application for the first time. Not on an iPhone, it has something to say about the position. */
export async function openFirstTime(page: Page): Promise<void> {
  await page.goto('/')
  const isIPhone = await page.evaluate(() => navigator.userAgent.includes('iPhone'))
  if (!isIPhone) await locationNotice(page).getByRole('button', { name: 'OKAY' }).click()
  // A company with several languages asks for one first, with English marked.
  const english = page.getByRole('radio', { name: 'English', checked: true })
  await signInButton(page).or(english).waitFor()
  if (await english.isVisible()) await button(page, 'DONE').click()
  await signInButton(page).waitFor()
}

/** Enters the number from the landing screen, up to the question for the password or a code. */
export async function enterNumber(page: Page, { phone_number }: DriverRow): Promise<void> {
  await signInButton(page).click()
  await page.getByLabel('Mobile Number').fill(phone_number)
  await button(page, 'CONTINUE').click()
}

/**
 * Types into a field and presses Enter, since the buttons take no second press for a while. A spinner takes all keys
 * until it has closed.
 */
export async function enter(page: Page, label: string, text: string): Promise<void> {
  await expect(page.getByRole('dialog')).toBeHidden()
  const field = page.getByLabel(label, { exact: true })
  await field.fill(text)
  await field.press('Enter')
}

export const enterPassword = (page: Page, password: string) => enter(page, 'Password', password)

export const enterCode = (page: Page, code: string) =>
  enter(page, 'Enter the 4-digit code sent to you at', code)

export async function choosePassword(page: Page, password: string): Promise<void> {
  await page.getByLabel('New password').fill(password)
  await enter(page, 'Confirm password', password)
}

/** Opens the application for the first time and signs the driver in, up to his home. */
export async function signIn(page: Page, driver: DriverRow): Promise<void> {
  await openFirstTime(page)
  await enterNumber(page, driver)
  await enterPassword(page, driver.password)
  await expect(home(page)).toBeVisible()
}

/** Closes the dialog with this text by its OKAY. */
export const acknowledge = (page: Page, text: string) =>
  page.getByRole('dialog').filter({ hasText: text }).getByRole('button', { name: 'OKAY' }).click()

/** Leaves the application for another page of the same server, so that its storage can still be reached. */
export const closeApplication = (page: Page) => page.goto('/desk/drivers')
