import type { Locator, Page } from 'playwright'
import type { Watched } from '../scripts/taps.mjs'
import { expect } from './journey'

export type Point = { x: number; y: number }

export async function middleOf(place: Locator): Promise<Point> {
  const { x, y, width, height } = (await place.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  return { x: x + width / 2, y: y + height / 2 }
}

/** Waits for a button, and then until the driver can have read it. Before that it takes no touch. */
export async function readButton(button: Locator): Promise<void> {
  await expect(button).toBeEnabled()
  await new Promise(done => setTimeout(done, 520))
}

/** Steps in which a finger is drawn. */
const STEPS = 8
/** Milliseconds for which the finger rests before it leaves. Else the list would roll on, farther on a busy machine. */
const REST = 100

/**
 * Draws several fingers at once, each from one place to another. Those that rest have the same place twice, and come
 * first.
 */
export async function drag(page: Page, ...ways: [from: Point, to: Point][]): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    screen.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map((point, id) => ({ ...point, id })),
    })
  const at = (step: number) =>
    ways.map(([from, to]) => ({
      x: from.x + ((to.x - from.x) * step) / STEPS,
      y: from.y + ((to.y - from.y) * step) / STEPS,
    }))
  for (const count of ways.keys()) await touch('touchStart', ...at(0).slice(0, count + 1))
  for (let step = 1; step <= STEPS; step++) await touch('touchMove', ...at(step))
  await new Promise(done => setTimeout(done, REST))
  await touch('touchEnd')
  await screen.detach()
}

/** Presses, and touches the same spot once more so many milliseconds later, whatever lies there by then. */
export async function pressTwice(page: Page, button: Locator, gap: number): Promise<void> {
  await button.click({ trial: true })
  const point = await middleOf(button)
  await button.click()
  const pressed = await page.evaluate(() => performance.timeOrigin + ((window as Watched).pressedAt ?? 0))
  const late = pressed + gap
  await new Promise(done => setTimeout(done, Math.max(late - Date.now(), 0)))
  const screen = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: Point[]) =>
    // The event carries the time of the touch, since a busy machine may send it later.
    screen.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: late / 1000 })
  await touch('touchStart', point)
  await touch('touchEnd')
  await screen.detach()
}
