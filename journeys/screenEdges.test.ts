/*
 * Walks through a taxi job and measures at several steps whether the main button keeps clear of
 * the parts of the screen that the phone itself uses. At each step the phone is held upright and
 * then sideways.
 */
import { expect, journey } from './journey'
import { button } from './steps'
import { accept, arrive, setOut, shortTrip, startWork } from './taxiSteps'

/** How an iPhone is held, and how far its home bar and its camera reach into the page. */
const HOLDS = [
  { width: 390, height: 844, bottom: 34, left: 0, right: 0 },
  { width: 844, height: 390, bottom: 21, left: 59, right: 59 },
]

journey("no button lies under the phone's home bar or its camera", async ({ page, desk }) => {
  const screen = await page.context().newCDPSession(page)
  async function expectClear(name: string): Promise<void> {
    for (const { width, height, ...insets } of HOLDS) {
      await page.setViewportSize({ width, height })
      await screen.send('Emulation.setSafeAreaInsetsOverride', { insets })
      await expect
        .poll(async () => {
          // Held upright, the button has to end at 844 - 34 = 810 or higher. Held sideways, it has
          // to start at 59 or further right and end at 369 or higher. A button without a box gives
          // null, and the poll tries again.
          const box = await button(page, name).boundingBox()
          return box && box.x >= insets.left && box.y + box.height <= height - insets.bottom
        }, name)
        .toBe(true)
    }
  }
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await expectClear('ACCEPT')
  await accept(page)
  await expectClear('ARRIVED')
  await arrive(page)
  await setOut(page)
  await button(page, 'COMPLETE').click()
  // Dialogs lie over all screens.
  await expectClear('Yes')
})
