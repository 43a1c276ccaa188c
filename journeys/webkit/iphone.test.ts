import type { Page } from 'playwright'
import { handOver, takePhoto } from '../deliverySteps'
import { expect, journey } from '../journey'
import { parcel } from '../services'
import { button, signIn } from '../steps'
import {
  accept,
  arrive,
  complete,
  driveTo,
  expectTrips,
  FULL_FARE,
  setOut,
  shortTrip,
  untilLinked,
} from '../taxiSteps'
import { comeBack, goOnline, offlineButton, TAKEN } from '../workSteps'
import { lose } from './frontSteps'
import type { Notes } from './iphone'
import { takeWebKit } from './takeWebKit'
import type { WebKitPage } from './WebKitPage'

takeWebKit()

const read = (page: Page, notes: 'asked' | 'heard') =>
  page.evaluate(name => (window as unknown as Notes)[name], notes)

/** Goes back by a swipe from the edge, and waits until the application has heard of it. */
const swipeBack = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>(done => {
        addEventListener('popstate', () => setTimeout(done), { once: true })
        history.back()
      }),
  )

journey(
  'a new driver is asked for what he must allow, hears a request, and drives it',
  async ({ page, desk }) => {
    await signIn(page, await desk.driver('ready'))
    await expect.poll(() => read(page, 'asked')).toEqual(['notifications', 'position'])
    await goOnline(page)

    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    await button(page, 'Menu').click()
    await untilLinked(desk)
    // Soon after a touch any page may ring.
    await expect.poll(() => page.evaluate(() => navigator.userActivation.isActive)).toBe(false)
    await desk.do('request', shortTrip)
    await expect.poll(() => read(page, 'heard')).toEqual(['/sounds/new_request_sound.mp3'])
    await accept(page)
    await arrive(page)
    await setOut(page)
    await driveTo(desk, 'Central Station', 'Dove Street')
    await complete(page)
    await expect(page.getByText(FULL_FARE)).toBeVisible()
    await swipeBack(page)
    await button(page, 'RATE RIDER').click()
    await expectTrips(desk, 'completed')
  },
)

journey('a courier proves his parcel by photos, and a swipe back costs him none', async ({ page, desk }) => {
  await parcel.startWork(page, desk)
  await parcel.request(desk)
  await parcel.accept(page)
  await button(page, 'ARRIVED').click()
  await button(page, 'PARCEL RECEIVED').click()
  await takePhoto(page)
  await swipeBack(page)
  await handOver(page)
  await parcel.drive(desk)
  await parcel.end(page, desk)
  await swipeBack(page)
  await parcel.shows.doneButton(page).click()
  await expect(offlineButton(page)).toBeVisible()
})

/** Tells whether the page is still the same. */
async function markPage(page: Page): Promise<() => Promise<boolean>> {
  await page.evaluate(() => void Object.assign(window, { isMarked: true }))
  return () => page.evaluate(() => 'isMarked' in window)
}

journey('a screen whose script was lost opens in the same page', async ({ page, desk }) => {
  await signIn(page, await desk.driver('ready'))
  const isSame = await markPage(page)
  await lose(page, 'EarningsMain')
  // The open menu loads its screens ahead.
  await button(page, 'Menu').click()
  await expect.poll(() => lose(page, 'EarningsMain')).toBeGreaterThan(0)
  await lose(page, '')
  await button(page, 'Earnings').click()
  await expect(page.getByRole('tab', { name: 'WEEKLY' })).toBeVisible()
  expect(await isSame()).toBe(true)
})

/** Presses a button by script, because after the loss there is no finger any more. */
const pressByScript = (page: Page, name: string) =>
  button(page, name).evaluate(shown => (shown as HTMLElement).click())

journey('an iPhone that loses its databases, even twice, keeps the next request', async ({ page, desk }) => {
  await signIn(page, await desk.driver('ready'))
  await goOnline(page)
  await untilLinked(desk)
  const isSame = await markPage(page)
  for (const isLast of [false, true]) {
    await (page as unknown as WebKitPage).loseStorage()
    await comeBack(page)
    await untilLinked(desk)
    await desk.do('request', shortTrip)
    await expect(button(page, 'ACCEPT')).toBeVisible()
    expect(await isSame()).toBe(true)
    if (isLast) break
    await pressByScript(page, 'Reject')
    await pressByScript(page, 'YES')
    await expect(offlineButton(page)).toBeVisible()
  }
  await page.evaluate(() => void setTimeout(() => location.reload()))
  await expect.poll(isSame).toBe(false)
  await pressByScript(page, 'ACCEPT')
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await expectTrips(desk, 'refused', TAKEN)
})
