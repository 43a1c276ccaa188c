/*
 * Plays three rental journeys in which the desk acts as the rider and the page as the driver. The
 * first follows one job from a change of car to its receipt, and carries the fare read on the end
 * screen through to the past job. The second ends requests in three ways and checks what the phone
 * reports for them. The third takes jobs from the list instead of the popup, where the numbers and
 * the states of the trips tell the two jobs apart.
 */
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { amountsIn, expectRoadPicture, openPastJob } from './recordSteps'
import { rental } from './rentalSteps'
import { button, expectTold } from './steps'
import {
  accept,
  arrive,
  complete,
  expectTrips,
  fold,
  missRequest,
  setOut,
  shortTrip,
  unfold,
} from './taxiSteps'
import { offlineButton, TAKEN } from './workSteps'

journey(
  'a rider hires a better car for two hours without a destination, and the receipt says so',
  async ({ page, desk }) => {
    await desk.do('configure', { tm_019: 'Y' })
    await rental.startWork(page, desk)
    await desk.do('rental-request', {
      ...shortTrip,
      rider: 'Rosa',
      payment: 'cash and wallet',
      units: '2',
      open: 'Y',
      notes: 'Two boxes',
    })
    await accept(page)
    await arrive(page)

    await button(page, 'Select Vehicle Type').click()
    await expect(page.getByRole('radio', { name: 'Standard (USD 40.00)' })).toBeChecked()
    await page.getByRole('radio', { name: 'Comfort (USD 60.00)' }).click()
    await button(page, 'SUBMIT').click()
    // While the rider has not answered, the driver can withdraw the change. Waiting for this
    // button makes sure that the request is out before the desk agrees to it.
    await expect(button(page, 'CANCEL REQUEST')).toBeVisible()
    await desk.do('rental-agree')
    await expectTold(page, 'Vehicle Type Changed')
    await unfold(page)
    for (const text of ['Comfort', 'USD 60.00', 'By the hour, distance extra', 'Notes : Two boxes'])
      await expect(page.getByText(text, { exact: true }).first()).toBeVisible()
    await fold(page)

    await setOut(page)
    // The distance starts at zero when the driver sets out, so the way to the rider is not
    // charged.
    await expect(page.getByText('0.00 km')).toBeVisible()
    await rental.drive(desk)
    // Accepts 0.30 to 0.59 km, since the measured way varies a little from run to run.
    await expect(page.getByText(/^0\.[3-5]\d km$/)).toBeVisible()
    await complete(page)
    // The price of two hours, and of 0.4 kilometres at 3.00 each.
    await expect(rental.shows.fare(page)).toHaveText(/^USD 6[01]\.\d\d$/)
    const total = await rental.shows.fare(page).textContent()
    // The wallet pays 2.00 and the rest is cash. With a fare of "USD 61.20", slice(4) leaves
    // "61.20", and the cash is "USD 59.20". The fare is read from the screen because its cents
    // depend on the measured distance.
    const cash = `USD ${(Number(total?.slice(4)) - 2).toFixed(2)}`
    await button(page, `Cash (${cash})`).click()
    await expect(page.getByText(`(${cash}) Collect Cash From Customer`)).toBeVisible()
    await button(page, 'OKAY').click()
    await page.getByRole('radio', { name: '4' }).click()
    await button(page, 'RATE RIDER').click()

    await expect(offlineButton(page)).toBeVisible()
    // The end screen shows the same amount, and stays in the page while it slides away.
    await expect(page.getByLabel('Fare', { exact: true })).toHaveCount(0)
    await expect(page.getByText(`${total}`)).toBeVisible()
    await openPastJob(page, 'rental')
    await expectRoadPicture(page)
    // Polls, because the amounts of the past job may appear after its page. The fare and the cash
    // have to be the very texts seen at the end of the trip.
    await expect
      .poll(() => amountsIn(page))
      .toMatchObject({
        'Package Fare': 'USD 60.00',
        'Your payment': total,
        'Credited to wallet': 'USD 2.00',
        'Cash Amount': cash,
      })
  },
)

journey('rentals are refused, missed and cancelled', async ({ page, desk }) => {
  const clock = await installClock(page)
  await rental.startWork(page, desk)
  const marks: unknown[] = []
  // Collects the auto_reject mark of each refusal the phone sends. The method is compared first,
  // so the bodies of other calls are not parsed.
  page.on('request', request => {
    if (request.method() === 'PUT' && request.postDataJSON().trip_status === 11)
      marks.push(request.postDataJSON().auto_reject)
  })

  await rental.request(desk)
  await button(page, 'Reject').click()
  await button(page, 'YES').click()
  await expectTrips(desk, 'refused')
  await expect(offlineButton(page)).toBeVisible()

  await missRequest(clock, fields => desk.do('rental-request', fields), rental.shows.popup(page))
  await expectTrips(desk, 'refused', 'refused')
  await expect(offlineButton(page)).toBeVisible()
  // The order matters: "N" belongs to the request that the driver rejected by hand, "Y" to the one
  // that he let pass.
  expect(marks).toEqual(['N', 'Y'])

  await rental.request(desk)
  await accept(page)
  await unfold(page)
  // The chat is open when the rider cancels. The message has to appear over it without closing it,
  // and the driver gets back to the start screen once he leaves the chat.
  await button(page, 'CHAT').click()
  await desk.do('cancel')
  await expectTold(page, /Rider has cancelled the trip\.$/)
  await expect(page.getByLabel('Type Here')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(offlineButton(page)).toBeVisible()
})

journey('rentals are taken from the list, scheduled and immediate', async ({ page, desk }) => {
  // The request is made before the driver starts work, so he finds it waiting in the list.
  await desk.do('rental-request', {
    ...shortTrip,
    broadcast: 'Y',
    scheduled: 'Y',
    minutes: '20',
    package: 'daily',
  })
  await rental.startWork(page, desk)
  await button(page, 'ACCEPT REQUEST').click()
  // The accepted job has left the list of open requests, and is found under "My Jobs" from now on.
  await expect(page.getByText('No Upcoming Trips')).toBeVisible()
  await page.getByRole('tab', { name: 'My Jobs' }).click()
  await expect(button(page, '#5001')).toContainText(/Accepted.*USD 150\.00.*Daily/)
  await button(page, '#5001').click()
  await button(page, 'LETS PICK UP').click()
  await expect(button(page, 'ARRIVED')).toBeEnabled()
  await expectTrips(desk, 'arriving')

  await desk.do('rental-request', { ...shortTrip, broadcast: 'Y' })
  // Two trips exist by now, so the cancellation names the one it means. With the first job gone,
  // the driver can take the second request, which came in while he was busy.
  await desk.do('cancel', { trip: '5001' })
  await button(page, 'ACCEPT REQUEST').click()
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await expectTrips(desk, 'cancelled by the rider', TAKEN)
})
