import type { Locator, Page } from 'playwright'
import type { DriverRow } from '../../backend/desk/driverRows'
import { rowOf } from '../accountSteps'
import { type Desk, expect } from '../journey'
import { loseNetwork } from '../lostReply'
import { setClock } from '../phoneSteps'
import { endBrowser } from '../photoSteps'
import { endSession } from '../signedIn'
import { fallAsleep } from '../sleepingBrowser'
import { closeApplication } from '../steps'
import { followLink } from './followLink'

/** The driver, the page on his phone and the outside world. `tell` writes down what happens. */
export type Stage = { page: Page; desk: Desk; self: DriverRow; tell(text: string): void }

/** Milliseconds without a network after which both the phone and the broker have given up the live link. */
export const LINKLESS = 65_000

/** What can happen to the driver's phone: it sleeps, loses its network, or loses its page. */
export function createPhone({ page, desk, self, tell }: Stage) {
  const link = followLink(page, String(self.id))
  const isLinked = async () => !!(await rowOf(page, self))?.topics.includes('users/')

  return {
    bodyAbout: link.bodyAbout,
    secondsOnline: link.seconds,

    /**
     * Waits for the live link, without which no request reaches the driver. The screen that shows this sign must stay
     * open meanwhile, because it is what tells the driver of a lost link.
     */
    async expectLink(sign: Locator): Promise<void> {
      await expect
        .poll(async () => {
          await expect(sign).toBeVisible()
          return isLinked()
        })
        .toBe(true)
    },

    /** The phone lies in the driver's pocket, and nothing reaches it. The function that this gives wakes it. */
    async sleep(): Promise<() => Promise<void>> {
      tell('he sleeps')
      // With a wrong clock the phone would wake up to a dialog that asks the driver to set it.
      await setClock(page, 0)
      const wake = await fallAsleep(page)
      await desk.do('cut')
      await expect.poll(isLinked).toBe(false)
      return wake
    },

    /**
     * Takes the network away. The function that this gives waits until so many milliseconds are over, and then until
     * the live link is back by itself.
     */
    async loseNetworkFor(time: number): Promise<() => Promise<void>> {
      tell(`no network for ${time / 1000} s`)
      const entered = Date.now()
      const leave = await loseNetwork(page)
      return async () => {
        await page.waitForTimeout(Math.max(0, entered + time - Date.now()))
        await leave()
        tell('the network is back')
        link.noteGap((Date.now() - entered) / 1000)
        await expect.poll(isLinked, 'the link is back by itself').toBe(true)
      }
    },

    async reload(): Promise<void> {
      link.leave()
      await page.reload()
    },

    async endBrowser(): Promise<void> {
      link.leave()
      await endBrowser(page)
    },

    async close(): Promise<void> {
      link.leave()
      await closeApplication(page)
    },

    /** The server ends the driver's session while the application is closed. */
    async loseSession(): Promise<void> {
      link.leave()
      await endSession(page, desk)
    },
  }
}

export type Phone = ReturnType<typeof createPhone>
