import type { Page } from 'playwright'
import { expect, journey } from '../journey'
import { doJob, parcel } from '../services'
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
    await expectTrips(desk, 'completed')
  },
)

journey('a courier proves his parcel by photos', async ({ page, desk }) => {
  await parcel.startWork(page, desk)
  await doJob(parcel, page, desk)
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
