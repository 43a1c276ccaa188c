/*
 * Checks that a running trip follows what others decide about it: a new destination, another
 * vehicle type, more luggage, another driver or a cancellation. The desk plays the rider and the
 * administrator, and the page must show the result and charge by it. Several journeys keep push
 * messages or the link away, so that the phone has to learn of the change in another way. For
 * that, the push route has to be in place before work starts, since it takes hold only of sockets
 * opened later.
 */
import type { Page } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { rental } from './rentalSteps'
import { button, expectTold } from './steps'
import {
  accept,
  arrive,
  complete,
  expectTrips,
  fold,
  popup,
  setOut,
  shortTrip,
  startWork,
  unfold,
} from './taxiSteps'
import { comeBack, offlineButton, retryWhenCutOff } from './workSteps'

/** When the phone finds out what no message has told it. */
const occasions = {
  'some seconds have passed': async () => {},
  'he has come back to the application': comeBack,
  'the link is back': (_page: Page, desk: Desk) => desk.do('cut'),
}

/**
 * Keeps all push messages from the phone. If the driver has refused them, the phone is not even known to the push
 * service.
 */
const holdPushesBack = (page: Page, areRefused: boolean) =>
  page.routeWebSocket(/\/push/, phone => {
    // Without a connection to the server the page's socket still opens, but nothing comes through
    // it.
    if (areRefused) return
    // Once this handler is set, text from the server no longer passes by itself. What has a
    // message field is dropped, and the rest, such as answers to the phone's own registration, is
    // sent on. The phone's texts to the server still pass.
    phone.connectToServer().onMessage(text => {
      if (!JSON.parse(String(text)).message) phone.send(text)
    })
  })

/** Checks texts in the part of the trip's panel that is folded away. */
async function expectInTrip(page: Page, ...texts: (string | RegExp)[]): Promise<void> {
  // The panel is folded again afterwards, so that the next step finds it as it was.
  await unfold(page)
  for (const text of texts) await expect(page.getByText(text, { exact: true }).first()).toBeVisible()
  await fold(page)
}

journey('the rider changes his destination, and pays what the meter says', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', { ...shortTrip, price: 'meter', payment: 'card' })
  await accept(page)
  await arrive(page)
  await setOut(page)
  await desk.do('destination', { to: 'Island Museum' })
  await expectTold(page, 'Destination is changed by passenger!')
  await expect(page.getByText(/^Island Museum/).first()).toBeVisible()

  await button(page, 'SOS').click()
  // Ada, the driver, has no emergency contacts, so the message names none.
  await expectTold(page, 'Your alarm has been sent.')
  const calls = async () => (await desk.log()).map(({ title }) => title)
  // The address is sent after the alarm.
  await expect.poll(calls).toContainEqual(expect.stringMatching('SOS of Ada at .* Grand Street'))

  // The driver has to type what the meter says, so this goes through the dialogs itself instead of
  // calling complete.
  await button(page, 'COMPLETE').click()
  await page.getByRole('textbox', { name: 'Add Meter Fare' }).fill('12.50')
  await button(page, 'Add').click()
  await button(page, 'OKAY').click()
  // The label and the amount are separate elements, and their texts are joined without a space.
  await expect(page.getByRole('list', { name: 'Fare' })).toContainText('Credited AmountUSD 12.50')
})

journey('the company gives trips to a driver, and takes them from him', async ({ page, desk }) => {
  await startWork(page, desk)
  // A trip that is given as accepted brings no request to answer. The driver only confirms it and
  // is on his way.
  await desk.do('request', { ...shortTrip, accepted: 'Y' })
  await button(page, 'OKAY').click()
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await desk.do('cancel', { by: 'an administrator, who sends another driver' })
  await expectTold(page, /Admin has changed the driver for your trip\.$/)
  await expect(offlineButton(page)).toBeVisible()

  await desk.do('request', { ...shortTrip, fromQueue: 'Y' })
  await expect(popup(page)).toBeVisible()
  await desk.do('cancel', { by: 'an administrator' })
  await expectTold(page, /Admin has cancelled the trip\.$/)
  await expect(offlineButton(page)).toBeVisible()
  await expectTrips(desk, 'cancelled by an administrator')
})

// Runs once for each occasion, with its name in place of %s.
journey.for(Object.entries(occasions))(
  'without a push message the phone shows what the rider has changed once %s, and the end charges that',
  async ([name, occasion], { page, desk }) => {
    // Only the run that merely waits has the pushes refused. In the other two the phone is
    // registered, but its messages are held back.
    await holdPushesBack(page, name === 'some seconds have passed')
    await retryWhenCutOff(page)
    await desk.do('configure', { tm_019: 'Y' })
    await startWork(page, desk)
    await desk.do('request', { ...shortTrip, price: 'fixed price', luggage: '2' })
    await accept(page)
    await arrive(page)

    // This button stands for a change that waits for the rider's answer. It shows after a proposal
    // and goes once the phone knows the answer, so its absence after an occasion proves that the
    // news has arrived.
    const withdraw = button(page, 'CANCEL REQUEST')
    await button(page, 'Select Vehicle Type').click()
    await page.getByRole('radio', { name: 'Comfort (USD 9.00)' }).click()
    await button(page, 'SUBMIT').click()
    await expect(withdraw).toBeVisible()
    await desk.do('agree')
    await occasion(page, desk)
    await expect(withdraw).toBeHidden()
    await expectInTrip(page, 'Comfort', 'USD 9.00')

    await button(page, 'Select Luggage').click()
    await button(page, '+').click()
    await button(page, 'CONTINUE').click()
    await expect(withdraw).toBeVisible()
    await desk.do('agree')
    await occasion(page, desk)
    await expect(withdraw).toBeHidden()
    // One more piece of luggage raises the 9.00 agreed for Comfort to 9.50.
    await expectInTrip(page, 'USD 9.50')

    await setOut(page)
    const trip = await desk.do('destination', { to: 'Island Museum' })
    await occasion(page, desk)
    await expect(page.getByText(/^Island Museum/).first()).toBeVisible()
    // The new price depends on the road, so it is taken from the desk's reply and not written down
    // here. An amount of 21.5 becomes 'USD 21.50', as the page writes it.
    const price = `USD ${Number(Object(trip).est_trip_amount).toFixed(2)}`
    await expectInTrip(page, price)
    await complete(page)
    await expect(page.getByRole('list', { name: 'Fare' })).toContainText(`Collect${price}`)
  },
)

journey("the driver hears of a rider's refusal that came without a link", async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await arrive(page)
  await button(page, 'Select Luggage').click()
  await button(page, '+').click()
  await button(page, 'CONTINUE').click()
  await expect(button(page, 'CANCEL REQUEST')).toBeVisible()
  await desk.do('cut', { seconds: '600' })
  // With no topics left the phone is really cut off. If the rider refused sooner, the message
  // could still reach him over the old link.
  await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
  await desk.do('agree', { agree: 'N' })
  // Without seconds this brings the link back, and the phone then has to learn of the refusal.
  await desk.do('cut')
  await expect(button(page, 'CANCEL REQUEST')).toBeHidden()
  await setOut(page)
})

journey(
  'without a push message a rental shows the agreed price, and its end charges that',
  async ({ page, desk }) => {
    await holdPushesBack(page, true)
    await desk.do('configure', { tm_019: 'Y' })
    await rental.startWork(page, desk)
    // Without a destination only the vehicle type decides the price.
    await desk.do('rental-request', { ...shortTrip, open: 'Y' })
    await accept(page)
    await arrive(page)
    await button(page, 'Select Vehicle Type').click()
    await page.getByRole('radio', { name: 'Comfort (USD 30.00)' }).click()
    await button(page, 'SUBMIT').click()
    await expect(button(page, 'CANCEL REQUEST')).toBeVisible()
    // No occasion helps here: the phone has to find the agreed price by itself while its page
    // stays open.
    await desk.do('rental-agree')
    await expect(button(page, 'CANCEL REQUEST')).toBeHidden()
    await expectInTrip(page, 'Comfort', 'USD 30.00')
    await setOut(page)
    await complete(page)
    await expect(rental.shows.fare(page)).toHaveText('USD 30.00')
  },
)
