import type { Locator } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { button } from './steps'
import { accept, arrive, complete, popup, setOut, shortTrip, startWork } from './taxiSteps'
import { offlineButton } from './workSteps'

// Otherwise screens open without an animation.
journey.override('isDrawn', true)

/** Milliseconds after a press in which the next screen is on its way. */
const HALFWAY = 100

/** How many pixels the screen around this element still is away from its place. */
const wayOf = (part: Locator) =>
  part.evaluate(element => {
    let way = 0
    for (let layer: Element | null = element; layer; layer = layer.parentElement)
      way += new DOMMatrix(getComputedStyle(layer).transform).e
    return Math.round(way)
  })

journey(
  'a home that is just opening as a request rings is whole once that is answered',
  async ({ page, desk }) => {
    await installClock(page)
    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await accept(page)
    await arrive(page)
    await setOut(page)
    await complete(page)
    await button(page, 'RATE RIDER').click({ trial: true })
    // Far enough ahead for a slow machine.
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 10_000)
    await button(page, 'RATE RIDER').click()
    await expect(offlineButton(page)).toBeAttached()
    await page.clock.runFor(HALFWAY)
    expect(await wayOf(offlineButton(page))).toBeGreaterThan(0)
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()

    await page.clock.resume()
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(popup(page)).toBeHidden()
    await expect.poll(() => wayOf(offlineButton(page))).toBe(0)
  },
)
