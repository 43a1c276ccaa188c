/*
 * These journeys follow the notices in the page's own region and those that the phone shows while
 * another application covers the page. For the latter they grant the permission, reach the service
 * worker and send it pushes, while the desk reaches the page over its link. `untilShown` waits on
 * running counts, kept apart for page and worker, that grow over a whole journey. `shownOnPhone`
 * gives only what stands there now, so a notice that was replaced or withdrawn is in the count but
 * no longer in that list. `countShown` therefore has to come before the first notice.
 */
import type { Page } from 'playwright'
import { SERVICE } from '../backend/core/services'
import * as food from './foodSteps'
import { expect, journey } from './journey'
import { countShown, reachWorker, shownOnPhone, untilShown } from './phoneNotices'
import { parcel } from './services'
import { cover, fallAsleep, takeSleepingBrowser } from './sleepingBrowser'
import { button, expectTold, notice, pressNotice } from './steps'
import { shortTrip, startWork } from './taxiSteps'
import { changeTimers } from './timers'
import { offlineButton, retryWhenCutOff } from './workSteps'

takeSleepingBrowser()

const notices = (page: Page) => page.getByRole('region', { name: 'Notifications' })

/** So far ahead, the phone does not remind the driver of a booking by itself. */
const laterOn = { minutes: '90' }

journey(
  'each notice names the order that it is about, and a tap opens that order',
  async ({ phone, page, desk }) => {
    // A notice on the screen goes after ten seconds, and a busy machine may not look in time.
    await phone.addInitScript(changeTimers, { waits: [10_000], times: 100 })
    await food.startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await food.order(desk, { way: 'in his own list' })
    await expect(notice(page, /#5002 Multiple order/)).toBeAttached()
    // Order 5002 goes further than 5001, so that both have notices at once and only the number
    // tells them apart.
    await desk.do('food-vendor', { order: '5002', vendor: 'accepts' })
    await desk.do('food-vendor', { order: '5002' })
    await desk.do('food-vendor', { order: '5001', vendor: 'accepts' })
    await expect(notice(page, /#5001 Order has been started/)).toBeAttached()
    // The notice that 5002 is ready must have taken the place of this one, while that of 5001
    // stays.
    await expect(notice(page, /#5002 Order has been started/)).not.toBeAttached()

    await pressNotice(page, /#5002 The order is ready/)
    await expect(page.getByRole('heading', { name: 'Order #5002' })).toBeVisible()
    await expect(notice(page, /#5002 Multiple order/)).not.toBeAttached()
    await desk.do('cancel', { trip: '5001' })
    await expect(notices(page)).toContainText('#5001 The order is cancelled by customer')
    // The pattern wants `Order` right after the number, so it finds the notice of the start but
    // not `#5001 The order is cancelled`.
    await expect(notice(page, /#5001 Order/)).not.toBeAttached()
  },
)

journey('a phone that wakes tells the driver which jobs he was given', async ({ page, desk }) => {
  await desk.do('driver', { services: `${SERVICE.parcel},${SERVICE.food}` })
  await retryWhenCutOff(page)
  await startWork(page, desk)
  await food.order(desk, { way: 'in his own list' })
  await expect(food.row(page, 5001)).toBeVisible()
  const wake = await fallAsleep(page)
  // Without `parcels` this gives two jobs, hence 5002 and 5003 below.
  await desk.do('parcel-assign')
  await desk.do('food-vendor')
  await desk.do('cut')
  // The phone wakes only after the desk has seen its link go, which the empty topics show.
  await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
  await wake()
  await expectTold(page, /#5001 The order is ready/, /#5002 New Parcel/, /#5003 New Parcel/)
})

journey('a tap on a notice opens its list above the running job', async ({ page, desk }) => {
  await parcel.startWork(page, desk)
  await parcel.request(desk)
  await parcel.accept(page)
  await desk.do('parcel-assign', laterOn)
  await pressNotice(page, /#5003 New Parcel/)
  await expect(button(page, '#5003')).toBeVisible()
  await expect(offlineButton(page)).toBeVisible()
  // The list is one step of history above the job, so going back must close the list and leave the
  // job as it was.
  await page.goBack()
  await expect(parcel.shows.accepted(page)).toBeVisible()

  // At the rider's first line the phone looks up his name, which may come too late for the notice.
  const isNamed = page.waitForResponse(/auth\/user\/(?!1\b)/)
  await desk.do('chat', { trip: '5003', text: 'Hello' })
  await isNamed
  await desk.do('chat', { trip: '5003', text: 'Ring twice' })
  await expect(notice(page, /^(Rosa|Sam|Tara) \w+ Ring twice/)).toBeAttached()
})

// `reachWorker` in the journeys below needs a service worker in the phone's browser.
journey.override('serviceWorkers', 'allow')

journey(
  'behind another application a booking has one notice, whether the link or a push tells of it, until the driver begins it',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    const { worker, push } = await reachWorker(page, phone, address)
    await countShown(page)
    await desk.do('request', { ...shortTrip, scheduled: 'Y', ...laterOn })
    await button(page, 'ACCEPT').click()
    await expect(button(page, '#5001')).toBeVisible()

    const comeBack = await cover(page)
    await desk.do('remind', { seconds: '300' })
    await untilShown(page, 1)
    await push({ id: '9', data: { type: 'Sreminder', tripId: '5001', message: 'Your trip is due' } })
    await untilShown(worker, 1)
    // Page and worker have each shown a notice of trip 5001 by now, yet only one stands, with the
    // text of the later.
    expect(await shownOnPhone(page)).toEqual([['Sample Driver', 'Your trip is due']])
    // Nobody answers this request within its three seconds. Its notice adds to the page's count
    // and must then go by itself, without taking that of the booking along.
    await desk.do('request', { ...shortTrip, seconds: '3' })
    await untilShown(page, 2)
    await expect.poll(async () => (await desk.driver('ready')).trips.at(-1)).toMatch(/refused|missed/)
    await expect.poll(() => shownOnPhone(page)).toEqual([['Sample Driver', 'Your trip is due']])

    await comeBack()
    await button(page, 'OKAY').click()
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await expect.poll(() => shownOnPhone(page)).toEqual([])

    const comeBackToTrip = await cover(page)
    await push({ id: '10', data: { type: 'destination_change', message: 'Harbour Stadium' } })
    await untilShown(worker, 2)
    expect(await shownOnPhone(page)).toEqual([['Sample Driver', 'Harbour Stadium']])
    await comeBackToTrip()
    // Coming back is enough to clear this notice; no button is pressed.
    await expect.poll(() => shownOnPhone(page)).toEqual([])
  },
)

journey(
  'behind another application the notice of a ride that the driver was given stays and leads to the ride, also if no message came',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    const { tap } = await reachWorker(page, phone, address)
    await countShown(page)
    const comeBack = await cover(page)
    await desk.do('request', { ...shortTrip, accepted: 'Y' })
    await untilShown(page, 1)
    // Attached is all that can be asked for while another application covers the page.
    await expect(button(page, 'OKAY')).toBeAttached()
    expect(await shownOnPhone(page)).toEqual([['Sample Driver', 'New Trip Request']])
    await comeBack()
    await button(page, 'OKAY').click()
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await expect.poll(() => shownOnPhone(page)).toEqual([])
    await desk.do('cancel', { trip: '5001' })
    await expect(offlineButton(page)).toBeVisible()

    const comeBackToRide = await cover(page)
    // No message tells of this ride, and the cut makes the page connect anew, so it has to find
    // the ride by itself.
    await desk.do('request', { ...shortTrip, accepted: 'Y', told: 'N' })
    await desk.do('cut')
    await expect(button(page, 'ARRIVED')).toBeAttached()
    // The second one told him of the cancellation.
    await untilShown(page, 3)
    // If the ride's record takes long, the notice does not wait for its number.
    const title = expect.stringMatching(/^(#5002|Sample Driver)$/)
    // Contained rather than equal, since the notice of the cancellation may still stand beside it.
    expect(await shownOnPhone(page)).toContainEqual([title, 'New Trip Request'])
    await tap()
    await comeBackToRide()
    await expect(button(page, 'ARRIVED')).toBeVisible()
  },
)

journey(
  'of the jobs that he has lost, the phone names the latest five, whoever has told him',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await parcel.startWork(page, desk)
    const { worker, push } = await reachWorker(page, phone, address)
    await countShown(page)
    await cover(page)
    await push({ id: '1', data: { type: 'broadcast', message: 'New trips' } })
    await untilShown(worker, 1)
    // The broadcast was the worker's first notice, so 11, at index 0, waits for a count of 2, and
    // 15 for a count of 6.
    for (const [before, id] of [11, 12, 13, 14, 15].entries()) {
      // The inner `data` is JSON as text, not an object.
      const data = { type: 'driver_change', message: `Lost ${id}`, data: `{"parcel_id":${id}}` }
      await push({ id: String(id), data })
      await untilShown(worker, before + 2)
    }
    await desk.do('parcel-assign', { parcels: '1', ...laterOn })
    await untilShown(page, 1)
    await desk.do('cancel')
    await untilShown(page, 2)
    // The worker has told of five losses and the page of a sixth, so the oldest, `Lost 11`, has to
    // go. The broadcast is no loss and does not count towards the five. The texts are sorted
    // because their order on the phone does not matter here.
    await expect
      .poll(async () => (await shownOnPhone(page))?.map(([, text]) => text).sort())
      .toEqual(['Lost 12', 'Lost 13', 'Lost 14', 'Lost 15', 'New trips', expect.stringMatching('cancelled')])
  },
)
