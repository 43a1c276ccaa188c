/*
 * Touches the screen as a driver in a shaking car would: quick double presses, a slipping press
 * beside a resting thumb, a pinch, a scroll and swipes. The raw touches of drag wait for no
 * button, so the place has to be ready and measured beforehand. The outcome is read from the
 * screen that follows and, for the double presses, from the desk's list of trips too.
 */
import type { Page } from 'playwright'
import { openFromMenu } from './accountSteps'
import { drag, middleOf, type Point, pressTwice, readButton } from './finger'
import * as food from './foodSteps'
import { expect, journey } from './journey'
import { button, openFirstTime, signInButton } from './steps'
import { expectTrips, popup, shortTrip, startWork, THUMB } from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'
import { offlineButton, TAKEN } from './workSteps'

takeWholeBrowser()

/**
 * The buttons that a driver presses one after the other, to refuse a request and to do a job, and what each leads to.
 */
const presses = [
  ['Reject', 'YES'],
  ['YES', 'Offline'],
  ['ACCEPT', 'ARRIVED'],
  ['ARRIVED', 'PICK UP'],
  ['PICK UP', 'COMPLETE'],
  ['COMPLETE', 'Yes'],
  ['Yes', 'RATE RIDER'],
  ['RATE RIDER', 'Offline'],
] as const

journey('a quick second press does not touch what the first has opened', async ({ page, desk }) => {
  await startWork(page, desk)
  const ended: string[] = []
  // A whole round of refusing and completing is played for each gap, counted from the moment of
  // the first press, so 3 gaps times 8 presses make 24 double touches.
  for (const gap of [100, 250, 400]) {
    for (const [name, next] of presses) {
      if (name === 'Reject' || name === 'ACCEPT') await desk.do('request', shortTrip)
      await pressTwice(page, button(page, name), gap)
      await expect(button(page, next)).toBeVisible()
    }
    // The desk keeps the earlier trips, so the list grows by two in a round: after the second gap
    // it is refused, completed, refused, completed.
    ended.push('refused', 'completed')
    await expectTrips(desk, ...ended)
  }
})

journey('two quick presses answer only one of two orders on the screen', async ({ page, desk }) => {
  await food.startWork(page, desk)
  for (const number of [5001, 5002, 5003]) {
    await food.order(desk)
    await expect(page.getByText(`#${number}`)).toBeVisible()
  }
  await button(page, 'Reject').click()
  await pressTwice(page, button(page, 'YES'), 400)
  await expect(page.getByText('#5003')).toBeHidden()
  await pressTwice(page, button(page, 'ACCEPT'), 400)
  await expect(page.getByText('#5002').first()).toBeHidden()
  // By number: 5001 is still offered, 5002 taken and 5003 refused. Had a second press gone
  // through, 5001 or 5002 would have got an answer too early.
  await expectTrips(desk, 'offered', TAKEN, 'refused')
})

const zoomOf = (page: Page) => page.evaluate(() => window.visualViewport?.scale)

/** Draws two fingers apart. */
const pinch = (page: Page) =>
  drag(
    page,
    [
      { x: 160, y: 700 },
      { x: 30, y: 700 },
    ],
    [
      { x: 230, y: 700 },
      { x: 360, y: 700 },
    ],
  )

/** Presses while the car shakes: the finger moves, but does not leave the button. */
async function slip(page: Page, name: string, ...resting: Point[]): Promise<void> {
  await readButton(button(page, name))
  const { x, y } = await middleOf(button(page, name))
  // Equal start and end keep a resting finger in place through the steps of drag. It is put first,
  // so it is already down when the slipping one lands.
  const rests = resting.map((finger): [Point, Point] => [finger, finger])
  await drag(page, ...rests, [
    { x: x - 40, y },
    { x: x + 40, y: y + 10 },
  ])
}

journey(
  'two fingers do not zoom a request or a job, and a press counts though it slips or a thumb rests on the screen',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await openFromMenu(page, 'Notifications')
    // Zooming must work on this screen, or the scale of 1 further down would prove nothing. The
    // fingers go from 70 to 330 px apart.
    await pinch(page)
    await expect.poll(() => zoomOf(page)).toBeGreaterThan(1.5)
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    await expect.poll(() => zoomOf(page)).toBe(1)
    await slip(page, 'ACCEPT')
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await pinch(page)
    expect(await zoomOf(page)).toBe(1)

    await slip(page, 'ARRIVED', THUMB)
    await expect(button(page, 'PICK UP')).toBeVisible()
  },
)

journey('scrolling a list with a finger presses nothing in it', async ({ page }) => {
  await openFirstTime(page)
  await signInButton(page).click()
  await page.getByRole('button', { name: /^Select Country/ }).click()
  const country = page.getByText('Andorra')
  // The trial waits until the row stands still and can be touched, but does not press it. drag
  // would not wait.
  await country.click({ trial: true })
  const from = await middleOf(country)
  await drag(page, [from, { ...from, y: from.y - 300 }])
  await expect(page.getByText('Albania')).not.toBeInViewport()
  await expect(page.getByText('Australia')).toBeInViewport()
})

/** Draws a finger across the screen. */
const sweep = (page: Page, from: number, to: number) =>
  drag(page, [
    { x: from, y: 500 },
    { x: to, y: 520 },
  ])

journey('a swipe from the edge opens the menu, and one back closes it', async ({ page, desk }) => {
  await startWork(page, desk)
  const menu = page.getByRole('navigation')
  for (let time = 0; time < 3; time++) {
    await sweep(page, 10, 250)
    await expect(menu).toBeInViewport({ ratio: 0.9 })
    await sweep(page, 300, 60)
    await expect(menu).not.toBeInViewport()
  }
  // Starts 150 px from the left instead of at the edge, so the menu must stay shut.
  await sweep(page, 150, 380)
  // The button could not be pressed while the menu lay over it.
  await offlineButton(page).click({ trial: true })
  await expect(menu).not.toBeInViewport()
})
