/*
 * Plays a courier's work with food orders from offer to rating, on the phone's page and at the
 * desk. The desk sends orders, moves the courier and acts for vendor and customer; the page is
 * then expected to show the matching screen, often again after a reload. Orders are numbered from
 * 5001 in the order in which they are sent, so the tests can name them, and expectTrips lists how
 * they stand in that same order.
 */
import * as food from './foodSteps'
import { expect, journey } from './journey'
import { delayNextCall, loseReply } from './lostReply'
import { parcel } from './services'
import { button, expectTold, notice } from './steps'
import { driveTo, expectTrips } from './taxiSteps'
import { changeTimers } from './timers'
import { offlineButton, TAKEN } from './workSteps'

journey('a courier gets and delivers an order although nobody works the desk', async ({ page, desk }) => {
  // With the autopilot on, the test asks nothing more of the desk until the end: the order, its
  // readiness and the courier's way come by themselves.
  await desk.do('autopilot', { on: 'Y' })
  await food.startWork(page, desk)
  await food.accept(page)
  await food.arrive(page)
  await food.takeItems(page)
  await food.openDelivery(page)
  await button(page, 'COLLECT CASH').click()
  await button(page, 'COMPLETE ORDER').click()
  await button(page, 'RATE').click()
  await expect(offlineButton(page)).toBeVisible()
  expect(await food.orderAtDesk(desk)).toMatchObject({ stage: 'completed' })
})

journey(
  'a cash order with a tip survives a reload at each stage, and one paid online follows',
  async ({ page, desk }) => {
    await food.startWork(page, desk)
    await food.order(desk, { tip: '2', notes: 'Ring twice', noContact: 'Y' })
    await food.accept(page)
    await page.reload()
    await food.arrive(page)
    await expect(page.getByText('Ring twice')).toBeVisible()
    await expect(page.getByRole('listitem')).toHaveText(['2xLentil stew', '1xLemonade'])
    // The items cannot be confirmed until the vendor has them ready, which food-vendor reports
    // further down.
    await expect(button(page, 'PROCEED TO CONFIRM')).toBeDisabled()

    // The order gets ready while none of its screens is open.
    await page.reload()
    await button(page, 'Back').click()
    await expect(food.row(page)).toBeVisible()
    await desk.do('food-vendor')
    await food.openFromList(page)
    await food.pickupCard(page).click()
    await food.takeItems(page)

    await page.reload()
    await food.openDelivery(page)
    await expect(page.getByText('You have received a USD 2.00 Cash tip for this order.')).toBeVisible()
    await expect(food.foodService.shows.fare(page)).toHaveText(food.foodService.fullFare)
    await expect(page.getByText('No Contact Delivery')).toBeVisible()
    // Cash can be collected only at the customer's. The jump to the drop-off enables the button.
    await expect(button(page, 'COLLECT CASH')).toBeDisabled()
    await desk.do('jump', { to: 'Central Station' })
    await button(page, 'COLLECT CASH').click()
    await expect(page.getByText("Don't forget to collect your USD 2.00 cash tip!")).toBeVisible()
    await button(page, 'OKAY').click()
    await button(page, 'COMPLETE ORDER').click()
    await page.getByRole('radio', { name: '4' }).click()
    await button(page, 'RATE').click()
    await expect(offlineButton(page)).toBeVisible()
    expect(await food.orderAtDesk(desk)).toMatchObject({ stage: 'completed', stars: 4 })

    await desk.do('jump', { to: 'Corner Bakery' })
    // Pickup and drop-off are the place where the courier now stands, so no drive is needed and
    // payment alone holds the order up.
    await food.order(desk, {
      pickup: 'Corner Bakery',
      dropoff: 'Corner Bakery',
      payment: 'card',
      unpaid: 'Y',
    })
    await food.accept(page)
    await food.pickUp(page, desk)
    await food.openDelivery(page)
    // Without an answer from the server first, the disabled button could be just the state before
    // the job is known.
    await page.waitForResponse(food.foodService.paths.job)
    await expect(button(page, 'COMPLETE ORDER')).toBeDisabled()
    await desk.do('food-pay')
    await button(page, 'COMPLETE ORDER').click()
    await expect(button(page, 'RATE')).toBeVisible()
    // The order is completed but not rated, and the reload must lead back to the rating.
    await page.reload()
    await button(page, 'RATE').click()
    await button(page, 'Orders').click()
    await expect(page.getByText('No Current Orders')).toBeVisible()
    await expectTrips(desk, 'completed', 'completed')
  },
)

journey(
  'several orders are offered at once, also after a reload, and each is answered by itself',
  async ({ page, desk }) => {
    await food.startWork(page, desk)
    for (const number of [5001, 5002, 5003]) {
      await food.order(desk)
      await expect(page.getByText(`#${number}`)).toBeVisible()
    }
    const subscriptions = async () =>
      (await desk.log()).filter(({ title }) => /listens to users/.test(title)).length
    // Counted before the reload. More than before + 1 asks for two new subscriptions: with 2 in
    // the log, the wait ends at 4.
    const before = await subscriptions()
    await page.reload()
    // With the answer to its second subscription, the phone knows that no message waits for it any more.
    await expect.poll(subscriptions).toBeGreaterThan(before + 1)

    // The one in the middle goes first, then 5003 is refused, which leaves 5001 to be accepted. An
    // answer that hit the wrong order would show in the list at the end.
    await desk.do('cancel', { trip: '5002' })
    await expectTold(page, /User has cancelled the order\.$/)
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(page.getByText('#5003')).toBeHidden()
    await food.accept(page)
    await expect(page.getByRole('heading', { name: 'Order #5001' })).toBeVisible()
    await expectTrips(desk, TAKEN, 'cancelled by the rider', 'refused')
  },
)

journey('two orders are carried at once, each with its own distances', async ({ page, desk }) => {
  await food.startWork(page, desk)
  await food.order(desk)
  await food.accept(page)
  await desk.do('food-vendor')
  await food.arrive(page)
  // The server hears that the courier has taken the items. The phone learns that only at the customer's.
  const { job } = food.foodService.paths
  // Set up before the press, since waitForRequest sees no request that was sent earlier.
  const isHeard = page.waitForRequest(request => request.method() === 'PUT' && job.test(request.url()))
  await page.route(job, loseReply)
  // Left unawaited: with the reply lost, the step is finished only after the button is pressed
  // once more below.
  const isTaken = food.takeItems(page)
  await isHeard
  // This road is driven while the server counts the items as taken and the phone does not, so it
  // belongs to the way to the customer.
  await driveTo(desk, 'Central Station', 'Dove Street')
  await page.unrouteAll()
  await button(page, 'COMPLETE PICKUP').click()
  await isTaken

  // The order in hand keeps the screen, and the new one waits in the list.
  await food.order(desk, { pickup: 'Corner Bakery', dropoff: 'Corner Bakery' })
  await button(page, 'ACCEPT').click()
  await expect(food.underWay(page)).toContainText('#5001')
  await button(page, 'Back').click()
  await food.openFromList(page, 5002)
  await expect(food.pickupCard(page)).toContainText('Corner Bakery')
  await desk.do('drive', { to: 'Corner Bakery', speed: '60' })
  await food.pickUp(page, desk)
  await food.collectAndComplete(page)
  await button(page, 'RATE').click()

  // The first order is the only one that he has aboard now, so it opens by itself.
  await desk.do('jump', { to: 'Central Station' })
  await food.collectAndComplete(page)
  await expectTrips(desk, 'completed', 'completed')
  const [first, second] = [await food.orderAtDesk(desk, 5001), await food.orderAtDesk(desk, 5002)]
  // The first order was accepted at its vendor and then driven by way of Dove Street; the second
  // needed a drive to the vendor but was delivered where it was picked up. Mixed-up distances
  // would break these limits.
  expect(first.toVendor).toBe(0)
  expect(first.toCustomer).toBeGreaterThan(0.3)
  expect(second.toVendor).toBeGreaterThan(0)
  expect(second.toCustomer).toBeLessThan(0.3)
})

journey(
  'the list of open orders follows the service area, and the courier can filter his own orders by vendor',
  async ({ page, desk }) => {
    await desk.do('configure', { dm_008: 'Y', dmc_008_001: 'Y', dm_010: 'Y' })
    await desk.do('service-area', { areas: 'both' })
    await food.startWork(page, desk)
    await expect(page.getByText('Total Orders')).toBeVisible()
    // The two lookaheads accept the areas in either order. The topics are polled, since the phone
    // may subscribe some time after work has started.
    const expectBothAreas = () =>
      expect
        .poll(async () => (await desk.driver('ready')).topics)
        .toMatch(/(?=.*servicearea\/900\/1)(?=.*servicearea\/900\/2)/)
    await expectBothAreas()
    await desk.do('cut')
    await expectBothAreas()
    // These become 5001 and 5002. They go to the list of open orders, so his own list stays empty.
    for (const pickup of ['Noodle Garden', 'Corner Bakery'])
      await food.order(desk, { pickup, way: 'in the list of open orders' })

    await button(page, 'Orders').click()
    await expect(page.getByText('No Current Orders')).toBeVisible()
    await food.order(desk, { way: 'in his own list' })
    await expect(food.row(page, 5003)).toContainText('The Copper Pot')
    // One order means one vendor, and there is nothing to choose. The button comes once 5001 from
    // Noodle Garden has joined 5003 from The Copper Pot.
    await expect(button(page, 'Select Vendor')).toBeHidden()

    // Of the courier's two areas the list shows the last one, which has only one of the vendors.
    await page.getByRole('tab', { name: 'New Order' }).click()
    await expect(page.getByText('Noodle Garden')).toBeVisible()
    await expect(page.getByText('#5002')).toBeHidden()
    await food.accept(page)
    await expect(food.pickupCard(page)).toContainText('Noodle Garden')
    await button(page, 'Back').click()
    await expect(page.getByText('No New Orders')).toBeVisible()
    await expect(button(page, 'Select Vendor')).toBeHidden()

    await page.getByRole('tab', { name: 'My Order' }).click()
    await expect(food.row(page)).toHaveCount(2)
    await button(page, 'Select Vendor').click()
    await page.getByRole('radio', { name: 'The Copper Pot' }).click()
    await button(page, 'APPLY').click()
    // A list of one pattern also demands exactly one row, so 5001 must be filtered out.
    await expect(food.row(page)).toHaveText([/#5003/])
  },
)

journey(
  'a tap on a notice shows the new order although "Orders" is open already',
  async ({ phone, page, desk }) => {
    // A notice on the screen goes after ten seconds, and a busy machine may not look in time.
    await phone.addInitScript(changeTimers, { waits: [10_000], times: 100 })
    await desk.do('configure', { dm_008: 'Y', dmc_008_001: 'Y', dm_010: 'Y' })
    await food.startWork(page, desk)
    // The order below goes out to the service area, and a phone that does not listen there yet
    // could miss it.
    await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('servicearea/')
    await button(page, 'Orders').click()
    await page.getByRole('tab', { name: 'New Order' }).click()
    await expect(page.getByText('No New Orders')).toBeVisible()
    await food.order(desk, { way: 'in the list of open orders' })
    await notice(page, 'New Broadcast Request').click()
    await expect(page.getByText('#5001')).toBeVisible()

    await food.order(desk, { way: 'in his own list' })
    await notice(page, /^#5002 Multiple order/).click()
    await expect(food.row(page, 5002)).toBeVisible()
    // One step back leads home, so the taps have not laid a second "Orders" over the first.
    await button(page, 'Back').click()
    await expect(offlineButton(page)).toBeVisible()
  },
)

journey(
  'a parcel comes before an order that is still at the vendor, and the order is back when the parcel is cancelled',
  async ({ page, desk }) => {
    await food.startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await parcel.request(desk)
    await expect(parcel.shows.popup(page)).toBeVisible()
    await button(page, 'ACCEPT').click()
    await expect(parcel.shows.accepted(page)).toBeVisible()
    // The reload makes the phone choose afresh between two jobs under way, and the parcel must win
    // again.
    await page.reload()
    await expect(parcel.shows.accepted(page)).toBeVisible()
    await desk.do('cancel')
    await food.openFromList(page, 5001)
    await expect(food.pickupCard(page)).toBeVisible()
  },
)

journey('an order is cancelled by each party, at each stage', async ({ page, desk }) => {
  // The parameter hides the imported notice in here. Waiting for the home screen also makes sure
  // that the cancelled order is gone before the next is sent.
  const expectHomeWith = async (notice: RegExp) => {
    await expectTold(page, notice)
    await expect(offlineButton(page)).toBeVisible()
  }
  await food.startWork(page, desk)
  await food.order(desk)
  await expect(food.popup(page)).toBeVisible()
  // The order is not accepted yet, so the notice is worded differently from the one that follows
  // an acceptance.
  await desk.do('food-vendor', { vendor: 'rejects' })
  await expectHomeWith(/Vendor has cancelled the order\.$/)

  await food.order(desk)
  await food.accept(page)
  await desk.do('food-vendor', { vendor: 'cancels' })
  await expectHomeWith(/Order cancelled by Vendor/)

  await food.order(desk)
  await food.accept(page)
  await food.arrive(page)
  await desk.do('cancel', { by: 'the rider' })
  await expectHomeWith(/Order cancelled by user/)

  await food.order(desk)
  await food.accept(page)
  await food.pickUp(page, desk)
  await food.openDelivery(page)
  await desk.do('cancel', { by: 'an administrator' })
  await expectHomeWith(/Order cancelled by Admin/)

  await food.order(desk)
  await food.accept(page)
  await food.pickupCard(page).click()
  await button(page, 'More').click()
  await page.getByRole('menuitem', { name: 'CANCEL' }).click()
  await button(page, 'YES, CANCEL').click()
  await page.getByRole('radio', { name: 'I cannot reach the pickup' }).click()
  // Must be in place before CANCEL is pressed. It holds the reply back, so the busy button can be
  // seen between sent and answer; otherwise that state could pass too fast to catch.
  const { sent, answer } = delayNextCall(page, food.foodService.paths.job)
  await button(page, 'CANCEL').click()
  await sent
  await expect(button(page, 'REACHED PICKUP LOCATION')).toHaveAttribute('aria-busy', 'true')
  await answer()
  await expect(offlineButton(page)).toBeVisible()
  // One entry for each of the five orders, in the order sent, naming who ended it.
  await expectTrips(desk, 'vendor', 'vendor', 'rider', 'administrator', 'by the driver')
})
