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
import { goOnline, offlineButton } from '../workSteps'
import { LOSE } from './frontServer'
import type { Notes } from './iphone'
import { takeWebKit } from './takeWebKit'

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

/** Has the network lose the files whose address contains this. */
const lose = (page: Page, part: string) =>
  page.evaluate(([address, body]) => fetch(address, { method: 'POST', body }).then(() => {}), [
    LOSE,
    part,
  ] as const)

journey('a page that has lost a script loads itself anew', async ({ page, desk }) => {
  await signIn(page, await desk.driver('ready'))
  await page.evaluate(() => void Object.assign(window, { isMarked: true }))
  await lose(page, 'EarningsMain')
  // The open menu loads its screens ahead.
  await button(page, 'Menu').click()
  await expect.poll(() => page.evaluate(() => 'isMarked' in window)).toBe(false)
  await expect(button(page, 'GO ONLINE')).toBeVisible()
})
