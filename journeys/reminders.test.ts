import type { Page, Route } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { button } from './steps'
import { expectTrips, shortTrip, startWork } from './taxiSteps'
import { offlineButton, TAKEN } from './workSteps'

const CALLS = /\/api\/v3/

/** By service: how the driver gets a booking, how he is reminded of it, and what he presses then. */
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

/** Nothing that the phone asks gets an answer. What it gives back ends that, and what has waited is lost. */
async function muteServer(page: Page): Promise<() => Promise<void>> {
  const held: Route[] = []
  let isMute = true
  // It stays in place: without it the browser sends what it has held.
  await page.route(CALLS, route => (isMute ? void held.push(route) : route.fallback()))
  return async () => {
    isMute = false
    // Those of a page that is gone are gone, too.
    await Promise.all(held.map(route => route.abort().catch(() => {})))
  }
}

/** What the phone has answered to reminders, in order. */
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
    `${service}: a booking that is confirmed in a dead spot stays his, in a new page too, until the server has heard`,
    async ({ page, desk }) => {
      const answers = listen(page)
      await startWork(page, desk)
      await book(page, desk)
      const endSilence = await muteServer(page)
      await desk.do(reminder, { trip: '5001', seconds: '10' })
      await button(page, yes).click()
      await expect(page.getByText('Pick up', { exact: true })).toBeVisible()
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

journey('a reminder that is ignored in a dead spot gives the booking back', async ({ page, desk }) => {
  await startWork(page, desk)
  await bookings.parcel.book(page, desk)
  const endSilence = await muteServer(page)
  await desk.do('parcel-remind', { trip: '5001', seconds: '5' })
  await expect(button(page, 'START')).toBeVisible()
  await expect(button(page, 'START')).toBeHidden()
  await endSilence()
  await expectTrips(desk, 'refused')
  await expect(offlineButton(page)).toBeVisible()
})
