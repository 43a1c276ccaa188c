import type { Page, Route } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { installClock } from './phoneClock'
import { button } from './steps'
import { expectTrips, shortTrip, startWork } from './taxiSteps'
import { offlineButton, TAKEN } from './workSteps'

const CALLS = /\/api\/v3/

/** Seconds for which a reminder waits for an answer. */
const MINUTE = 60

/** How the driver of each service gets a booking, how he is reminded of it, and what he presses then. */
const bookings = {
  taxi: {
    async book(page: Page, desk: Desk) {
      await desk.do('request', { ...shortTrip, scheduled: 'Y', minutes: '150' })
      await button(page, 'ACCEPT').click()
      await expect(page.getByRole('button', { name: /^#5001/ })).toBeVisible()
    },
    reminder: 'remind',
    yes: 'OKAY',
  },
  parcel: {
    book: (_page: Page, desk: Desk) => desk.do('parcel-assign', { parcels: '1' }),
    reminder: 'parcel-remind',
    yes: 'START',
  },
}

/**
 * Leaves all calls of the phone without an answer. The function that this gives ends that, and the calls until then are
 * lost.
 */
async function muteServer(page: Page): Promise<() => Promise<void>> {
  const held: Route[] = []
  let isMute = true
  // The route stays in place. If it were removed, the browser would send the held calls after all.
  await page.route(CALLS, route => (isMute ? void held.push(route) : route.fallback()))
  return async () => {
    isMute = false
    // The calls of a page that was left cannot be aborted any more.
    await Promise.all(held.map(route => route.abort().catch(() => {})))
  }
}

/** Collects what the phone tells the server about reminders. */
function listen(page: Page): string[] {
  const answers: string[] = []
  page.on('request', request => {
    const [, answer] = /schedule_(accept|cancel)/.exec(request.url()) ?? []
    if (answer) answers.push(answer)
  })
  return answers
}

for (const [service, { book, reminder, yes }] of Object.entries(bookings)) {
  journey(
    `${service}: the driver keeps a booking that he confirms in a dead spot, in a new page too, until the server has heard him`,
    async ({ page, desk }) => {
      const answers = listen(page)
      const clock = await installClock(page)
      await startWork(page, desk)
      await book(page, desk)
      const endSilence = await muteServer(page)
      await desk.do(reminder, { trip: '5001', seconds: String(MINUTE) })
      await button(page, yes).click()
      await expect(page.getByText('Pick up', { exact: true })).toBeVisible()
      await clock.pass(MINUTE, CALLS)
      await page.reload()
      await expect(page.getByText('Pick up', { exact: true })).toBeVisible()
      const isHeard = page.waitForResponse(/schedule_accept/)
      await endSilence()
      await isHeard
      await expect(button(page, 'ARRIVED')).toBeVisible()
      await expectTrips(desk, TAKEN)
      expect(answers).not.toContain('cancel')
    },
  )
}

journey('a booking whose reminder is ignored in a dead spot is given back', async ({ page, desk }) => {
  const clock = await installClock(page)
  await startWork(page, desk)
  await bookings.parcel.book(page, desk)
  const endSilence = await muteServer(page)
  await desk.do('parcel-remind', { trip: '5001', seconds: String(MINUTE) })
  await expect(button(page, 'START')).toBeVisible()
  await clock.pass(MINUTE, CALLS)
  await expect(button(page, 'START')).toBeHidden()
  await endSilence()
  await expectTrips(desk, 'refused')
  await expect(offlineButton(page)).toBeVisible()
})
