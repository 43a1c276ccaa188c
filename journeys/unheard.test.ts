import type { Page } from 'playwright'
import { SERVICE } from '../backend/core/services'
import { steps } from './day/jobSteps'
import { order, row } from './foodSteps'
import { type Desk, expect, journey } from './journey'
import { tapLink } from './overhear'
import { type Service, services } from './services'
import { cover, takeSleepingBrowser } from './sleepingBrowser'
import { button, notice, pressNotice } from './steps'
import { shortTrip, startWork, untilLinked } from './taxiSteps'
import { offlineButton, retryWhenCutOff } from './workSteps'

takeSleepingBrowser()

/** How a driver loses a job without a message about it. */
const losses = {
  'called off': (desk: Desk) => desk.do('cancel', { told: 'N' }),
  'given to another driver': (desk: Desk) => desk.do('give'),
}

/** When the driver learns of it all the same. */
const occasions = {
  'the link is back': (_page: Page, desk: Desk) => desk.do('cut'),
  async 'he comes back to the application'(page: Page) {
    const comeBack = await cover(page)
    await comeBack()
  },
  async 'he takes the next step'(page: Page, desk: Desk, { name }: Service) {
    // The phone may read the job at this very moment. Then the button goes before or during the press.
    const step = steps[name].accepted.take(page, desk, {} as never).catch(() => undefined)
    await Promise.race([step, offlineButton(page).waitFor()])
  },
}

const mishaps = [
  ['called off', 'the link is back'],
  ['given to another driver', 'he comes back to the application'],
  ['given to another driver', 'he takes the next step'],
] as const

for (const service of services)
  journey(
    `${service.name}: the driver is told of the loss of a job though no message about it has reached his phone`,
    async ({ page, desk }) => {
      await retryWhenCutOff(page)
      await service.startWork(page, desk)
      for (const [loss, occasion] of mishaps) {
        await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
        await service.request(desk)
        await service.accept(page)
        // At the pickup the phone tells the server so by itself. If that came after the loss, the refusal would give it
        // away.
        await expect.poll(async () => (await desk.driver('ready')).trips.at(-1)).toMatch('arriving')
        await losses[loss](desk)
        await occasions[occasion](page, desk, service)
        await expect(offlineButton(page), `${loss}, until ${occasion}`).toBeVisible()
        await pressNotice(page, /cancelled|changed the driver|called off/)
      }
    },
  )

journey(
  'when the link is back, the driver is told of an order that he was given and of a booking that was cancelled',
  async ({ page, desk }) => {
    const tap = await tapLink(page, 'DELonMultiAssign')
    tap.loses = true
    await desk.do('driver', { services: `${SERVICE.taxi},${SERVICE.food}` })
    await retryWhenCutOff(page)
    await startWork(page, desk)
    await desk.do('request', { ...shortTrip, scheduled: 'Y', minutes: '150' })
    await button(page, 'ACCEPT').click()
    await expect(page.getByRole('button', { name: /^#5001/ })).toBeVisible()
    await losses['called off'](desk)
    await order(desk, { way: 'in his own list' })
    await expect.poll(() => tap.bodies).toHaveLength(1)
    await desk.do('cut')
    const notices = page.getByRole('region', { name: 'Notifications' })
    await expect(notices).toContainText('#5001 Rider has cancelled the trip.')
    await expect(page.getByRole('button', { name: /^#5001/ })).toBeHidden()
    await pressNotice(page, /assigned by administrator/)
    await expect(row(page, 5002)).toBeVisible()
  },
)

journey(
  'the driver is told of a booking on the second page of his list, though that page fails at first',
  async ({ page, desk }) => {
    const book = () =>
      desk.do('request', { ...shortTrip, scheduled: 'Y', minutes: '300', accepted: 'Y', told: 'N' })
    for (let bookings = 0; bookings < 10; bookings++) await book()
    await retryWhenCutOff(page)
    await startWork(page, desk)
    await book()
    let failures = 0
    await page.route(/trip\/scheduled.*start=10/, route => (failures++ ? route.fallback() : route.abort()))
    await desk.do('cut')
    await expect.poll(() => failures).toBe(1)
    await untilLinked(desk)
    await desk.do('cut')
    await expect(notice(page, /#5011/)).toBeAttached()
  },
)
