/*
 * Covers the ways a request can go: refused, missed, replaced, lost to another driver, cancelled,
 * or accepted while another trip runs. The desk sends requests and cancellations, and the page
 * must end either free, with its offline button, or on the right trip. The desk's list of trips
 * then confirms it, in the order of the requests. Two journeys hold back or reorder replies to
 * show which of two accepted riders comes first.
 */
import type { Page } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { installClock } from './phoneClock'
import { button, expectTold, pressNotice } from './steps'
import {
  accept,
  arrive,
  expectTrips,
  jumpTo,
  missRequest,
  popup,
  setOut,
  shortTrip,
  startWork,
  unfold,
} from './taxiSteps'
import { changeTimers } from './timers'
import { offlineButton, TAKEN } from './workSteps'

const number = (page: Page) => page.getByText(/^#\d+$/)

journey('a request that is refused, missed or replaced leaves the driver free', async ({ page, desk }) => {
  // The clock has to be in place before the page is opened, so it comes before startWork.
  const clock = await installClock(page)
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await button(page, 'Reject').click()
  await button(page, 'YES').click()
  await expect(offlineButton(page)).toBeVisible()
  await expectTrips(desk, 'refused')

  // Letting a request run out counts as a refusal, just like pressing Reject.
  await missRequest(clock, fields => desk.do('request', fields), popup(page))
  await expectTrips(desk, 'refused', 'refused')
  await expect(offlineButton(page)).toBeVisible()

  await desk.do('request', shortTrip)
  await expect(number(page)).toHaveText('#5003')
  await desk.do('request', shortTrip)
  await expect(number(page)).toHaveText('#5004')
  // Nobody answered 5003. It became refused when 5004 took its place, and 5004 alone is still
  // open.
  await expectTrips(desk, 'refused', 'refused', 'refused', 'offered')
  await accept(page)
  await expectTrips(desk, 'refused', 'refused', 'refused', TAKEN)
})

journey('a tap that began before the request came does not answer it', async ({ page, desk }) => {
  // A click presses and lifts in one go. This session to the browser sends the two halves of a
  // touch apart, so that a request can arrive between them.
  const finger = await page.context().newCDPSession(page)
  const move = (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[] = []) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  const refuse = async () => {
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(offlineButton(page)).toBeVisible()
  }
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  // The first request is there to find out where ACCEPT will appear. It is refused again, so that
  // the finger can go down on that spot while no request shows.
  const { x, y } = (await button(page, 'ACCEPT').boundingBox()) ?? { x: 0, y: 0 }
  await refuse()

  await move('touchStart', [{ x: x + 40, y: y + 20 }])
  await desk.do('request', shortTrip)
  await expect(popup(page)).toBeVisible()
  // If lifting the finger counted as a press, the trip would be accepted and refuse would find no
  // Reject button.
  await move('touchEnd')
  await refuse()
  await expectTrips(desk, 'refused', 'refused')

  // A press that begins after the request has come must still accept it.
  await desk.do('request', shortTrip)
  await button(page, 'ACCEPT').click()
  await expectTrips(desk, 'refused', 'refused', TAKEN)
})

journey('the driver is free again if another driver takes the rider', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  // The path names trip 5001, the first of this journey. The refusal has to be set up before
  // ACCEPT is pressed, and its message is what the driver is told.
  await desk.do('disturb', { answer: 'refusal', code: '2004', message: 'Taken', path: 'v3.2/trip/5001' })
  await button(page, 'ACCEPT').click()
  await expectTold(page, 'Taken')
  await expect(offlineButton(page)).toBeVisible()
})

/** How far the driver has come when his rider cancels. */
const stages: [stage: string, road: (page: Page, desk: Desk) => Promise<void>][] = [
  ['before he answers', async () => {}],
  ['on the way to the rider', accept],
  ['at the pickup', async page => accept(page).then(() => arrive(page))],
  [
    'on the way to the destination',
    async page => {
      await accept(page)
      await arrive(page)
      await setOut(page)
    },
  ],
]

journey('whenever the rider cancels, the driver hears of it and is free', async ({ page, desk }) => {
  await startWork(page, desk)
  // The rounds share one page, so a round that left something behind would spoil the next.
  for (const [, road] of stages) {
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    await road(page, desk)
    await desk.do('cancel')
    await expectTold(page, /Rider has cancelled the trip\.$/)
    await expect(offlineButton(page)).toBeVisible()
  }
  await expectTrips(desk, ...stages.map(() => 'cancelled by the rider'))
})

journey('a driver cancels and says why', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await accept(page)
  await unfold(page)
  await button(page, 'CANCEL TRIP').click()
  await button(page, 'YES, CANCEL').click()
  await page.getByRole('radio', { name: 'The rider did not come' }).click()
  // The name is matched exactly, so neither CANCEL TRIP nor YES, CANCEL is meant here.
  await button(page, 'CANCEL').click()
  await expect(offlineButton(page)).toBeVisible()
  await expectTrips(desk, 'cancelled by the driver')
})

journey('a driver takes a second rider while he drives the first', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', { ...shortTrip, rider: 'Rosa' })
  await accept(page)
  await arrive(page)
  await setOut(page)
  await jumpTo(desk, 'Central Station', 'Dove Street')
  await desk.do('request', { ...shortTrip, rider: 'Tara', pickup: 'Central Station', dropoff: 'Town Hall' })
  await button(page, 'ACCEPT').click()
  await expect(button(page, 'COMPLETE')).toBeVisible()
  await expect(page.getByText('Rosa Delgado')).toBeVisible()
  await expectTrips(desk, 'in progress', 'accepted')
  // The phone keeps one next trip. A third rider would replace the second one.
  await desk.do('request', { rider: 'Sam' })
  // The driver has pressed nothing for the third rider. The refusal comes by itself.
  await expectTrips(desk, 'in progress', 'accepted', 'refused')

  await button(page, 'COMPLETE').click()
  await button(page, 'Yes').click()
  await button(page, 'RATE RIDER').click()
  await expect(page.getByText('Tara Iyer')).toBeVisible()
  await arrive(page)
  await expectTrips(desk, 'completed', 'arrived', 'refused')
})

/** Accepts a first rider, and then a second one before the reply to the first accept has come. */
async function acceptBoth(page: Page, desk: Desk): Promise<void> {
  await startWork(page, desk)
  await desk.do('request', { ...shortTrip, rider: 'Rosa' })
  await button(page, 'ACCEPT').click()
  await desk.do('request', { ...shortTrip, rider: 'Tara' })
  // The first request has an ACCEPT button, too. Waiting for the number makes sure that the second
  // press is for the second rider.
  await expect(page.getByText('#5002')).toBeVisible()
  await button(page, 'ACCEPT').click()
}

journey('the rider who was accepted first comes first', async ({ page, desk }) => {
  // The phone waits only five seconds for the first answer, and a busy machine may need longer.
  await page.addInitScript(changeTimers, { waits: [5000], times: 1000 })
  // Does nothing until the reply for 5001 is in hand.
  let answerFirst = async () => {}
  await page.route(/trip\/500[12]/, async route => {
    // Without these reads the phone has just the replies to its accepts to go by.
    if (route.request().method() === 'GET') return route.abort()
    // Both accepts reach the back end without delay, and only the replies are held. The one for
    // 5002 goes out first and the one for 5001 a second later, so the phone gets them in the wrong
    // order and must still put Rosa first.
    const response = await route.fetch()
    const answer = () => route.fulfill({ response })
    if (route.request().url().includes('5001')) answerFirst = answer
    else {
      await answer()
      await page.waitForTimeout(1000)
      await answerFirst()
    }
  })
  await acceptBoth(page, desk)
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await expect(page.getByText('Rosa Delgado')).toBeVisible()
  await expectTrips(desk, TAKEN, 'accepted')
})

journey(
  'a rider whose accept takes long comes after the next one, and the driver is told when it has gone through',
  async ({ page, desk }) => {
    // The hold must be in place before the first accept. It lasts until release is called, so the
    // phone stops waiting for 5001 and goes on with Tara.
    const release = await holdCalls(page, '5001')
    await acceptBoth(page, desk)
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await expect(page.getByText('Tara Iyer')).toBeVisible()
    release()
    await pressNotice(page, /#5001.*New Trip Request/)
    await expect(page.getByText('Rosa Delgado')).toBeVisible()
    await button(page, 'Back').click()
    await expect(page.getByText('Tara Iyer')).toBeVisible()
    // The states are the reverse of the journey before: 5001 now waits as the next trip, and 5002
    // is the one under way.
    await expectTrips(desk, 'accepted', TAKEN)
  },
)
