/*
 * Checks which requests, reminders and jobs a driver finds when several of them meet, or when they
 * reach him late. Some journeys put the page to sleep without its link, change things at the desk
 * and wake it. Others send offers and reminders close together, or lose the reply to an
 * acceptance. The desk numbers trips upwards from 5001 in each journey, and expectTrips is given
 * their states in that order.
 */
import type { Page } from 'playwright'
import * as food from './foodSteps'
import { type Desk, expect, journey } from './journey'
import { enterDeadSpot } from './lostReply'
import { fallAsleep, takeSleepingBrowser } from './sleepingBrowser'
import { button } from './steps'
import { accept, expectTrips, popup, shortTrip, startWork } from './taxiSteps'
import { offlineButton, retryWhenCutOff, TAKEN } from './workSteps'

takeSleepingBrowser()

const refuse = async (page: Page) => {
  await button(page, 'Reject').click()
  await button(page, 'YES').click()
}

/**
 * The pattern takes only a text that is nothing but the number. The checks on it expect a single
 * match, so they would also fail if two popups showed their numbers at once.
 */
const number = (page: Page) => page.getByText(/^#\d+$/)

/** The desk's actions by which somebody asks for the driver, one for each service. */
const requests = ['request', 'rental-request', 'parcel-request', 'cargo-request', 'food-request']

/** Freezes the page and cuts its link, so that the broker keeps all messages until the page wakes. */
async function sleepWithoutLink(page: Page, desk: Desk): Promise<() => Promise<void>> {
  // The page is frozen before the link is cut, as a running page would connect again. The wait
  // after the cut makes sure that the broker has noticed, so that nothing sent later goes down the
  // old link.
  const wake = await fallAsleep(page)
  await desk.do('cut')
  await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
  return wake
}

journey(
  'a phone that wakes shows no request that has ended, but the reminder of a booking, and the job that the driver was given',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await desk.do('parcel-assign', { parcels: '1' })
    const wake = await sleepWithoutLink(page, desk)
    await desk.do('parcel-remind', { trip: '5001', seconds: '300' })
    for (const request of requests) {
      await desk.do(request, { seconds: '300' })
      await desk.do('cancel', { by: 'nobody, as no driver was found' })
    }
    // The assigned parcel is 5001, so the five requests are 5002 to 5006. The waits are set up
    // before the page wakes, as its first calls could otherwise be missed. All five answers must
    // be in before ACCEPT is looked for, or its absence would prove nothing.
    const areRead = [5002, 5003, 5004, 5005, 5006].map(id =>
      page.waitForResponse(answer => answer.url().includes(`/${id}`)),
    )
    await wake()
    await Promise.all(areRead)
    await expect(button(page, 'START')).toBeVisible()
    await expect(button(page, 'ACCEPT')).toBeHidden()
    await button(page, 'START').click()
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await desk.do('cancel', { trip: '5001' })
    await expect(offlineButton(page)).toBeVisible()

    const wakeAgain = await sleepWithoutLink(page, desk)
    await desk.do('parcel-request', shortTrip)
    await desk.do('offer-again', { accepted: 'Y', told: 'N' })
    await wakeAgain()
    // Either a notice or the job itself may be on the screen by now, and a tap on whichever is
    // there leads on.
    await button(page, 'OKAY').or(button(page, 'ARRIVED')).click()
    await button(page, 'PARCEL RECEIVED').or(button(page, 'ARRIVED')).waitFor()
    // Seven trips are expected: 5001 cancelled by the rider, 5002 to 5006 missed, and 5007, the
    // parcel offered during the second sleep.
    await expectTrips(desk, 'by the rider', ...requests.map(() => 'missed'), /accepted|arriving|arrived/)
  },
)

journey(
  'a request that the broker has kept waits until the driver has answered the one that rings',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await expect(number(page)).toHaveText('#5001')
    const wake = await sleepWithoutLink(page, desk)
    await desk.do('request', shortTrip)
    const isRead = page.waitForResponse(/trip\/5002/)
    await wake()
    // Only when the page has read trip 5002 does it mean anything that 5001 is still the one on
    // the screen.
    await isRead
    await expect(number(page)).toHaveText('#5001')
    await refuse(page)
    await expect(number(page)).toHaveText('#5002')
    await accept(page)
    await expectTrips(desk, 'refused', TAKEN)
  },
)

journey(
  'an order that is offered twice has one popup, which shows the newer offer',
  async ({ page, desk }) => {
    await food.startWork(page, desk)
    await food.order(desk)
    await expect(food.popup(page)).toBeVisible()
    await desk.do('offer-again', { payment: 'card' })
    await expect(page.getByText('Online Payment')).toBeVisible()
    await food.accept(page)
    // A second popup for the same order would still be here after the first was accepted.
    await expect(food.popup(page)).toBeHidden()
    await expectTrips(desk, TAKEN)
  },
)

journey(
  'a courier gets to the ride that he accepts in a dead spot, and keeps it though the server names no active trip',
  async ({ page, desk }) => {
    await retryWhenCutOff(page)
    await food.startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await desk.do('request', shortTrip)
    // The dead spot is set up before the tap, so that the acceptance already runs into it. The
    // desk must nevertheless count both jobs as taken.
    await enterDeadSpot(page, /\/trip\/5002/, 5000)
    await button(page, 'ACCEPT').click()
    await expectTrips(desk, TAKEN, TAKEN)
    await expect(button(page, 'ARRIVED')).toBeVisible()

    await desk.do('disturb', { answer: 'no data', path: 'active_trip' })
    // The reload drops what the page held in memory, and the server's answer about the active trip
    // has no data. The ride has to be found in some other way.
    await page.reload()
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await expectTrips(desk, TAKEN, TAKEN)
  },
)

journey('several reminders and a request at once cost the driver no booking', async ({ page, desk }) => {
  await startWork(page, desk)
  // Without a number of parcels, the desk assigns two bookings, 5001 and 5002. The request that
  // follows is therefore 5003, the one refused at the end.
  await desk.do('parcel-assign')
  for (const trip of ['5001', '5002']) {
    await desk.do('parcel-remind', { trip, seconds: '300' })
    await expect(button(page, 'START')).toBeVisible()
  }
  await desk.do('request', shortTrip)
  await expect(popup(page)).toBeVisible()
  await refuse(page)
  // The driver begins the first booking, and then is reminded of the other.
  await button(page, 'START').click()
  // A notice and his list show this number, too.
  const other = page.getByText('#5002', { exact: true }).and(page.locator(':not(bdi)')).last()
  // The START of the first booking could still be on the screen. Waiting for the number of the
  // other one keeps the next tap from landing on the wrong booking.
  await expect(other).toBeVisible()
  await button(page, 'START').click()
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await expectTrips(desk, TAKEN, TAKEN, 'refused')
})
