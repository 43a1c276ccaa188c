/*
 * Follows trips beyond a single ride: scheduled ones that wait in lists, changes that the driver
 * proposes to his rider, and the receipt of a trip that is over. The desk sends the requests and
 * answers for the rider, and the page is then checked against the desk's trips and log. Trips are
 * numbered from 5001 in the order of their requests, and the journeys find them in the lists by
 * these numbers. The receipt is compared with amounts read from the end screen, so most of them
 * need not be known beforehand.
 */
import type { Page } from 'playwright'
import { openFromMenu } from './accountSteps'
import { jobRows } from './earningsSteps'
import { type Desk, expect, journey } from './journey'
import { amountsIn, expectRoadPicture, openPastJob } from './recordSteps'
import { button, expectTold, pressNotice } from './steps'
import {
  accept,
  addToll,
  arrive,
  complete,
  driveTo,
  expectTrips,
  fold,
  setOut,
  shortTrip,
  startWork,
  unfold,
} from './taxiSteps'
import { offlineButton } from './workSteps'

/**
 * Such a trip is accepted from the list of new jobs and started from the driver's own jobs.
 */
const later = { ...shortTrip, scheduled: 'Y', broadcast: 'Y' }

const tab = (page: Page, name: string) => page.getByRole('tab', { name })

journey(
  'a scheduled trip is accepted, reminded of and started, also while another runs',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await button(page, 'Upcoming Trips').click()
    await expect(page.getByText('No Upcoming Trips')).toBeVisible()
    await desk.do('request', { ...later, minutes: '150' })
    await button(page, 'ACCEPT REQUEST').click()
    await expect(tab(page, 'My Jobs')).toHaveAttribute('aria-selected', 'true')
    await button(page, '#5001').click()
    // The count does not run to the pickup itself. A trip 150 minutes ahead has 2:30 hours to go,
    // but the button shows between 01:50:00 and 01:59:59, so picking up opens 30 to 40 minutes
    // earlier. Until then the button is disabled.
    await expect(page.getByRole('button', { name: /^LET'S PICK UP IN 01:5\d:\d\d HRS$/ })).toBeDisabled()
    await button(page, 'Back').click()
    await button(page, 'Yes').click()

    // The list still gets new trips after another screen has covered it.
    await tab(page, 'New Jobs').click()
    await desk.do('request', { ...later, minutes: '10' })
    await button(page, 'ACCEPT REQUEST').click()
    await expect(button(page, '#5002')).toBeVisible()

    await desk.do('remind', { trip: '5001', seconds: '300' })
    await expect(page.getByRole('heading', { name: 'Schedule Reminder' })).toBeVisible()
    await button(page, 'OKAY').click()
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await page.reload()
    await arrive(page)
    await setOut(page)

    // While a trip runs, the notice of a new trip leads to the lists.
    await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
    // After the reload the driver has to be subscribed again, hence the wait above. A request sent
    // sooner could pass without a notice.
    await desk.do('request', later)
    await pressNotice(page, /Newly scheduled trip/)
    await tab(page, 'My Jobs').click()
    await button(page, '#5002').click()
    await button(page, "LET'S PICK UP").click()
    // This ends 5001, although 5002 was started last. The running trip keeps the screen, and 5002
    // follows after the rating.
    await complete(page)
    await expect(page.getByRole('heading', { name: 'Trip #5001' })).toBeVisible()
    await button(page, 'RATE RIDER').click()
    await expect(button(page, 'ARRIVED')).toBeEnabled()
    await expectTrips(desk, '5001 completed', '5002 arriving', '5003 offered')
  },
)

journey('the rider accepts and refuses changes, and the driver withdraws them', async ({ page, desk }) => {
  await desk.do('configure', { tm_019: 'Y' })
  await startWork(page, desk)
  // Locators look the page up anew at each use, so these can be made before there is a trip and
  // serve for all three riders.
  const [vehicle, luggage] = [button(page, 'Select Vehicle Type'), button(page, 'Select Luggage')]
  const withdraw = button(page, 'CANCEL REQUEST')

  async function proposeComfort() {
    await vehicle.click()
    await page.getByRole('radio', { name: /^Comfort \(USD 9\.00\)/ }).click()
    await button(page, 'SUBMIT').click()
    await expect(withdraw).toBeVisible()
  }
  async function proposeLuggage() {
    await luggage.click()
    await button(page, '+').click()
    await button(page, 'CONTINUE').click()
    await expect(withdraw).toBeVisible()
  }
  async function arriveAtRider() {
    await desk.do('request', { ...shortTrip, luggage: '2' })
    await accept(page)
    await arrive(page)
  }
  // An answered proposal takes its button away for the rest of the trip, so the next case needs a
  // fresh trip. The old one is cancelled first to free the driver.
  async function nextRider() {
    await desk.do('cancel')
    await expect(offlineButton(page)).toBeVisible()
    await arriveAtRider()
  }

  await arriveAtRider()
  await proposeComfort()
  await withdraw.click()
  await expectSentToRider(desk, 'CancelVehicleTypeChange')
  // A withdrawn vehicle type can be proposed again on the same trip. Withdrawn luggage cannot, as
  // the end of this journey shows.
  await proposeComfort()
  await desk.do('agree')
  await expectTold(page, 'Vehicle Type Changed')
  await unfold(page)
  await expect(page.getByText('Comfort', { exact: true })).toBeVisible()
  await fold(page)
  await proposeLuggage()
  await desk.do('agree')
  await expectTold(page, 'Luggage Size Changed')
  await expect(vehicle.or(luggage)).toHaveCount(0)
  await unfold(page)
  await expect(page.getByText('USD 9.50', { exact: true })).toBeVisible()

  await nextRider()
  await proposeComfort()
  await desk.do('agree', { agree: 'N' })
  await expectTold(page, 'Rider has cancelled vehicle type change request!!')
  await proposeLuggage()
  await desk.do('agree', { agree: 'N' })
  await expectTold(page, 'Rider has cancelled luggage change request!!')
  await expect(vehicle.or(luggage).or(withdraw)).toHaveCount(0)

  await nextRider()
  await proposeLuggage()
  await withdraw.click()
  await expectSentToRider(desk, 'CancelLuggageChange')
  await expect(luggage).toBeHidden()
  await expect(vehicle).toBeVisible()
})

/**
 * The log keeps its entries, so an event counts even if it was sent long before. Each event is
 * therefore awaited once in a journey. A second wait for the same one would pass at once.
 */
const expectSentToRider = (desk: Desk, event: string) =>
  expect.poll(async () => JSON.stringify(await desk.log())).toContain(event)

journey(
  "a past trip's receipt has the same amounts as its end screen, and shows the rider's rating",
  async ({ page, desk }) => {
    await desk.do('configure', { taxes: 'Y' })
    await startWork(page, desk)
    await desk.do('request', {
      ...shortTrip,
      rider: 'Rosa',
      payment: 'cash and wallet',
      promo: '1',
      tip: '2',
    })
    await accept(page)
    await arrive(page)
    await setOut(page)
    await addToll(page, '1.50')
    await expectTold(page, 'Tolls added sucessfully')
    await driveTo(desk, 'Central Station', 'Dove Street')
    await complete(page)
    await button(page, 'Fare breakdown').click()
    const breakdown = page.getByRole('list', { name: 'Fare breakdown' })
    await expect(breakdown).toContainText('Credited to wallet')
    // The receipt calls the total 'Your payment', so it is taken out here and put back under that
    // name below. The other amounts must keep their labels.
    const { 'Total Fare': total, ...parts } = await amountsIn(breakdown)
    // Only the toll and the discount are known beforehand, from the 1.50 added on the way and the
    // promo of 1.
    expect(parts).toMatchObject({ '+ Tolls': 'USD 1.50', '- Promotional Discount': 'USD 1.00' })
    await button(page, 'DONE').click()
    await button(page, 'RATE RIDER').click()

    await expect(offlineButton(page)).toBeVisible()
    await openPastJob(page, 'taxi')
    await expectRoadPicture(page)
    await expect(page.getByText('You got a tip for this trip')).toBeVisible()
    // The amounts may still be loading, so they are read again until they agree. One too many
    // fails as well as one missing.
    await expect.poll(() => amountsIn(page)).toEqual({ ...parts, 'Your payment': total })

    await button(page, 'Back').click()
    // Waiting for the list makes sure that the second Back leaves the list and not the receipt.
    await expect(jobRows(page)).toBeVisible()
    await button(page, 'Back').click()
    await openFromMenu(page, 'Ratings')
    await expect(page.getByText(/^Review : /).first()).toHaveText('Review : Friendly, and right on time.')
  },
)
