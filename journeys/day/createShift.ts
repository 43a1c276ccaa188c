import type { Locator } from 'playwright'
import { openFromMenu, rowOf } from '../accountSteps'
import { expect, PATIENCE } from '../journey'
import { loseNextReply } from '../lostReply'
import { button, enterNumber, enterPassword, signIn, signInButton } from '../steps'
import { goOffline, goOnline, offlineButton, onlineButton } from '../workSteps'
import type { Customers } from './createCustomers'
import { LINKLESS, type Phone, type Stage } from './createPhone'
import { pressIfThere, titles } from './createView'
import { expectHonestNotices, notices } from './notices'
import type { Kind } from './plan'

/** Whether the driver is signed in and online, for which services, and what bars him from more work. */
export function createShift({ page, desk, self, tell }: Stage, phone: Phone, { entries }: Customers) {
  /** The only service for which the driver is online; nothing while he is online for all. */
  let onlyService: Kind | undefined
  /** He may finish what he has in hand, and no more. */
  let isBarred = false
  /** He has left the area, and that has not barred him yet. */
  let isOutside = false

  async function goOnlineForAll(): Promise<void> {
    // The first service is chosen already. All are if nothing but the driver's session has ended.
    for (const name of Object.values(titles).slice(1)) {
      const service = page.getByRole('checkbox', { name })
      if (!(await service.isChecked())) await service.click()
      await expect(service).toBeChecked()
    }
    await goOnline(page)
    onlyService = undefined
  }

  /** A break. The reply to the hours that the phone reports may be lost. */
  async function rest(isReplyLost: boolean): Promise<void> {
    if (isReplyLost) await loseNextReply(page, /update_hours/)
    await goOffline(page)
    await goOnlineForAll()
  }

  /** The phone hears of it once its link is back. */
  async function bar(reason: Record<string, string>): Promise<void> {
    isBarred = true
    await desk.do('driver', { driver: String(self.id), ...reason })
    await desk.do('cut')
  }

  /** Without work in hand a barred driver is offline, until he has paid or is back in the area. */
  async function settle(): Promise<void> {
    await expect.poll(() => rowOf(page, self)).toMatchObject({ online: [], topics: '' })
    const issue = page.getByRole('button', { name: 'There are some issue' })
    await expect(issue).toBeVisible()
    await desk.do('driver', { driver: String(self.id), debts: 'N', plan: 'runs', region: 'inside' })
    isBarred = false
    tell('he may work again')
    // The home looks again as the driver comes back to it.
    await openFromMenu(page, 'Wallet')
    await button(page, 'Back').click()
    await expect(issue).toBeHidden()
    await expect(page.getByRole('checkbox', { name: 'E-Hailing' })).toBeChecked()
    await goOnlineForAll()
  }

  /** Closes whatever lies over the home. */
  async function closeUntil(home: Locator): Promise<void> {
    const ways = ['NO', 'No', 'Back', 'Close'].map(name => button(page, name))
    await expect
      .poll(
        async () => {
          for (const way of ways) await pressIfThere(way)
          const isCovered = await Promise.all(ways.map(way => way.isVisible()))
          return !isCovered.includes(true) && (await home.isVisible())
        },
        // A driver who has left the area is taken offline only after two minutes.
        { timeout: 2 * PATIENCE },
      )
      .toBe(true)
  }

  return {
    goOnlineForAll,
    rest,
    bar,

    async start(): Promise<void> {
      await signIn(page, self)
      await goOnlineForAll()
    },

    /** After a job that has put the driver online for its own service alone. */
    async serveAll(): Promise<void> {
      if (onlyService) await rest(false)
    },

    /**
     * The driver signs in on a phone on which nobody is signed in. Work in hand puts him online for its own service.
     */
    async signInAgain(workInHand?: Kind): Promise<void> {
      // Whoever had the phone before has left no notice on it.
      await expect(notices(page)).not.toBeAttached()
      await enterNumber(page, self)
      await enterPassword(page, self.password)
      if (workInHand) onlyService = workInHand
    },

    async signOut(): Promise<void> {
      for (const name of ['Menu', 'Logout', 'Yes']) await button(page, name).click()
      await expect(signInButton(page)).toBeVisible()
    },

    async leaveArea(): Promise<void> {
      // Any other reason bars the driver at once, so he need not wait until the area bars him, too.
      isOutside = !isBarred
      await bar({ region: 'outside' })
    },

    /** After a job: the driver is home again, and a barred one settles what bars him. */
    async comeHome(): Promise<void> {
      // Neither limit nor plan counts for food orders.
      const isOnline = !isBarred || onlyService === 'food'
      if (isOutside) {
        // The area bars the driver only after two minutes. Meanwhile he loses his network, as in a garage.
        isOutside = false
        await closeUntil(offlineButton(page))
        const leave = await phone.loseNetworkFor(LINKLESS)
        await leave()
      }
      await closeUntil(isOnline ? offlineButton(page) : onlineButton(page))
      await expectHonestNotices(page, entries)
      if (!isBarred) return
      if (isOnline) await goOffline(page)
      await settle()
    },
  }
}

export type Shift = ReturnType<typeof createShift>
