import type { Locator, Page } from 'playwright'
import { drag, type Point, readButton } from './finger'
import { type Desk, expect } from './journey'
import type { Clock } from './phoneClock'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { goOnline } from './workSteps'

/** Waits until the broker passes on to the driver what is for him. */
export const untilLinked = (desk: Desk) =>
  expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')

/** Puts the driver online, where requests reach him. */
export async function startWork(page: Page, desk: Desk, open = openSignedIn): Promise<void> {
  await open(page, await desk.driver('ready'))
  await goOnline(page)
  await untilLinked(desk)
}

/** Kilometres an hour. The phone takes more than 144 for an error, and a busy machine times the positions badly. */
const QUICK = '100'

/** A trip of some four hundred metres from where the car stands, with time to answer on a busy machine. */
export const shortTrip = { pickup: 'Town Hall', dropoff: 'Central Station', seconds: '300' }

/**
 * The price of the start, half a kilometre and a few minutes. Without the road it would be 3.50, and about 5 if the
 * road were charged twice.
 */
export const FULL_FARE = /CollectUSD (3\.[89]|4\.[0-8])\d/

/**
 * Has a request offered to the driver, who lets his minute to answer it pass. By the platform's own clock there is then
 * enough time left for the phone to refuse it.
 */
export async function missRequest(
  clock: Clock,
  request: (fields: Record<string, string>) => Promise<unknown>,
  shown: Locator,
): Promise<void> {
  await request({ ...shortTrip, seconds: '60' })
  await expect(shown).toBeVisible()
  await clock.pass(60)
}

export const popup = (page: Page) => page.getByRole('heading', { name: 'New Trip Request' })

/** All trips of the driver with what became of them, the oldest first. */
const tripsOf = async (desk: Desk) => (await desk.driver('ready')).trips

export const expectTrips = (desk: Desk, ...trips: (string | RegExp)[]) =>
  expect.poll(() => tripsOf(desk)).toEqual(trips.map(trip => expect.stringMatching(trip)))

export async function accept(page: Page): Promise<void> {
  await button(page, 'ACCEPT').click()
  await expect(button(page, 'ARRIVED')).toBeVisible()
}

/** Unfolds the part of the panel that the driver rarely needs. */
export const unfold = (page: Page) => page.getByRole('button', { expanded: false }).first().click()

export const fold = (page: Page) => page.getByRole('button', { expanded: true }).click()

export async function arrive(page: Page): Promise<void> {
  await button(page, 'ARRIVED').click()
  await expect(button(page, 'PICK UP')).toBeVisible()
}

/** Waits until a counter shows at least so many seconds. A look may miss any single second. */
export async function waitUntilCounted(counter: Locator, seconds: number): Promise<void> {
  await expect.poll(() => countedBy(counter)).toBeGreaterThanOrEqual(seconds)
}

export async function countedBy(counter: Locator): Promise<number> {
  const [minutes = 0, seconds = 0] = (await counter.innerText()).split(':').map(Number)
  return minutes * 60 + seconds
}

export async function setOut(page: Page): Promise<void> {
  await button(page, 'PICK UP').click()
  await expect(button(page, 'COMPLETE')).toBeVisible()
}

/** Waits until the phone has told the server that it is at this address. */
const untilThere = (desk: Desk, address: string) =>
  expect.poll(async () => (await desk.driver('ready')).place?.address).toMatch(address)

/** Drives to a place, which takes some fifteen seconds between those of the short trip. */
export async function driveTo(desk: Desk, place: string, address: string): Promise<void> {
  await desk.do('drive', { to: place, speed: QUICK })
  await untilThere(desk, address)
}

/** Puts the car at a place at once, for journeys in which the road does not matter. */
export async function jumpTo(desk: Desk, place: string, address: string): Promise<void> {
  await desk.do('jump', { to: place })
  await untilThere(desk, address)
}

export async function addToll(page: Page, amount: string): Promise<void> {
  await button(page, '+ Tolls').click()
  await button(page, 'Add Toll').click()
  await page.getByRole('textbox', { name: 'Add Toll' }).fill(amount)
  await button(page, 'Add').click()
  await button(page, 'OKAY').click()
}

export async function askToEnd(page: Page): Promise<void> {
  await button(page, 'COMPLETE').click()
  await button(page, 'Yes').click()
}

export async function complete(page: Page): Promise<void> {
  await askToEnd(page)
  await expect(button(page, 'RATE RIDER')).toBeVisible()
}

/** Where a thumb may rest on the map of a job while another finger presses. */
export const THUMB = { x: 200, y: 300 }

/** How far from the screen's edge the middle of the arrow lies. */
const ARROW = 65

/** Swipes a swipe button, in the direction in which the page is read. Other fingers may rest on the screen. */
export async function swipe(page: Page, name: string | RegExp, ...resting: Point[]): Promise<void> {
  const rail = page.getByRole('button', { name, disabled: false })
  await readButton(rail)
  const { x, y, width, height } = (await rail.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  const isRightToLeft = (await page.locator('html').getAttribute('dir')) === 'rtl'
  const [from, to] = isRightToLeft ? [width - ARROW, 10] : [ARROW, width - 10]
  const middle = y + height / 2
  const way: [Point, Point] = [
    { x: x + from, y: middle },
    { x: x + to, y: middle },
  ]
  await drag(page, ...resting.map((finger): [Point, Point] => [finger, finger]), way)
}
