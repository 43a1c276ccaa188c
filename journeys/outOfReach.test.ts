import type { BrowserContext, Page } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { popup, shortTrip, startWork } from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'
import { goOnline, offlineButton } from './workSteps'

takeWholeBrowser()
journey.override('isUnaware', true)

/** How the driver has answered the browser's question for notifications. With "prompt" he has still to be asked. */
type Answer = 'granted' | 'denied' | 'prompt'

async function answerOnce(phone: BrowserContext, page: Page, setting: Answer): Promise<void> {
  const session = await phone.newCDPSession(page)
  const { targetInfo } = await session.send('Target.getTargetInfo')
  const { browserContextId } = targetInfo
  await session.send('Browser.setPermission', {
    permission: { name: 'notifications' },
    setting,
    browserContextId,
  })
}

const hint = (page: Page) => page.getByRole('dialog', { name: 'Notifications are off' })

journey(
  'a driver whose phone shows him no notifications reads so once, and never on top of a request',
  async ({ page, phone, desk }) => {
    await answerOnce(phone, page, 'denied')
    await startWork(page, desk)
    await expect(hint(page)).toContainText('Touch the sign before the address')
    await desk.do('request', shortTrip)
    await expect(popup(page)).toBeVisible()
    await expect(hint(page)).toBeHidden()
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(hint(page)).toBeVisible()
    // He has not confirmed it yet.
    await page.reload()
    await button(page, 'OKAY').click()
    await expect(hint(page)).toBeHidden()

    const clock = await installClock(page)
    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    await clock.pass(60)
    await expect(hint(page)).toBeHidden()
  },
)

journey.for([
  ['leaves the question open', 'prompt', true],
  ['has allowed them', 'granted', false],
] as const)(
  'a driver who %s is not told before he has seen the question for notifications',
  async ([, answer, isTold], { page, phone, desk }) => {
    await answerOnce(phone, page, answer)
    await page.addInitScript(() => {
      if (Notification.permission === 'default') Notification.requestPermission = () => new Promise(() => {})
      // For the browser, each look of the journey at the page is a touch. Only the driver's own taps may count.
      Object.defineProperty(navigator.userActivation, 'isActive', { value: false })
    })
    const clock = await installClock(page)
    await openSignedIn(page, await desk.driver('ready'))
    await goOnline(page)
    // The browser puts the question only when he touches the page, so after a reload he has not seen it yet.
    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    await clock.pass(60)
    await expect(hint(page)).toBeHidden()
    await page.getByText('Total Trips').click()
    await clock.pass(10)
    await expect(hint(page)).toBeVisible({ visible: isTold })
  },
)
