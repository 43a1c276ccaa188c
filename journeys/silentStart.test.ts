/*
 * Checks on two kinds of phone that a driver who is online is asked to touch the screen after each
 * fresh start, and that the request goes away once he has. The page is read through a raw browser
 * session until the tap.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { useIPhone } from './steps'
import { goOnline } from './workSteps'

/** All that the page shows. Playwright's own ways to read a page count as a touch for the browser. */
async function readUntouched(page: Page): Promise<string> {
  const session = await page.context().newCDPSession(page)
  const { result } = await session.send('Runtime.evaluate', { expression: 'document.body.innerText' })
  await session.detach()
  return result.value
}

const HINT = 'Touch the screen to hear requests.'

const phones = [
  ['an iPhone', useIPhone],
  ['an Android phone', async () => {}],
] as const

for (const [phone, take] of phones)
  journey(
    `whoever is online on ${phone} reads after a start that it rings only once he has touched it`,
    async ({ page, desk }) => {
      await take(page)
      await openSignedIn(page, await desk.driver('ready'))
      await goOnline(page)
      // He has just touched the page in order to go online, so the hint has no reason to show.
      await expect(page.getByText(HINT)).toBeHidden()
      await page.goto('about:blank')
      await page.goto('/')
      // Up to the tap, only readUntouched may look at the page. An ordinary locator here could
      // count as the touch and take the hint away.
      await expect.poll(() => readUntouched(page)).toContain(HINT)
      await page.touchscreen.tap(195, 300)
      await expect(page.getByText(HINT)).toBeHidden()
    },
  )
