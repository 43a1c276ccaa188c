/*
 * Sends push messages to the application while it is open, hidden, frozen or closed, and checks
 * where they show, whether they sound and what they change. The first journey sends through the
 * desk; the others push straight to the service worker through `reachWorker`, which also gives the
 * means to tap a notice and to freeze the page. Results are read from three sides: the page, the
 * notices on the phone and the driver's state at the desk. Notices are counted as a running total,
 * so each wait must name the sum so far and not the number since the last step.
 */
import { expect, journey } from './journey'
import { countShown, reachWorker, shownOnPhone, untilShown } from './phoneNotices'
import { cover, takeSleepingBrowser } from './sleepingBrowser'
import { closeApplication, IPHONE, openFirstTime, pressNotice } from './steps'
import { startWork } from './taxiSteps'
import { goOnline, offlineButton, onlineButton } from './workSteps'

/** For each notification that shows, whether the phone has sounded. */
const SOUNDS = `registration.getNotifications().then(all =>
  Object.fromEntries(all.map(({ title, body, silent }) => [title + ': ' + body, !silent])))`

takeSleepingBrowser()
// Playwright can keep pages from registering service workers, and without one there would be
// nothing here to receive a push.
journey.override('serviceWorkers', 'allow')

journey(
  'a push message shows on the page, and on the phone once notifications are allowed',
  async ({ page, phone, desk }) => {
    await openFirstTime(page)
    const tray = page.getByRole('region', { name: 'Notifications' })
    await desk.do('message', { title: 'Prices', message: 'They went up' })
    await pressNotice(page, 'Prices They went up')
    await expect(tray).toBeHidden()

    await phone.grantPermissions(['notifications'])
    await countShown(page)
    await desk.do('message', { title: 'Roads', message: 'The bridge is closed' })
    await untilShown(page)
    expect(await shownOnPhone(page)).toEqual([['Roads', 'The bridge is closed']])
    // With permission given, the message goes to the phone alone and is not shown a second time on
    // the page.
    await expect(tray).toBeHidden()
  },
)

journey(
  'a push message acts in a hidden or frozen application, and a tap brings that to the front',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    const { worker, push, tap, freeze, thaw } = await reachWorker(page, phone, address)
    // The time is in seconds since 1970, as the next journey builds it, so '1' makes this message
    // very old. It must still take the driver offline, which is why he has to go online again
    // below.
    const blocked = { data: { type: 'account_blocked', send_time: '1' } }
    await push(blocked)
    await expect(onlineButton(page)).toBeVisible()
    await goOnline(page)

    // This is the only message that a page of an earlier build understands.
    const heard = page.evaluate(
      () =>
        new Promise(resolve =>
          navigator.serviceWorker.addEventListener(
            'message',
            ({ data }) => data.notification && resolve(data),
          ),
        ),
    )
    const news = { data: { type: 'admin', message: 'New prices' } }
    // `entries()` gives [0, false] and [1, true]: the first round only hides the page, the second
    // freezes it as well. The index is the number of notices shown before, so the rounds wait for
    // 1 and then 2.
    for (const [before, isFrozen] of [false, true].entries()) {
      const comeBack = await cover(page)
      // A list that is open already has to load anew.
      const isLoaded = page.waitForResponse(/alert\/notification/)
      if (isFrozen) await freeze()
      await push(news)
      await untilShown(worker, before + 1)
      // The tap focuses the page that exists instead of opening another. It comes before the thaw,
      // so in the second round this has to work while the page is still frozen.
      expect(await tap()).toEqual({ focuses: address })
      if (isFrozen) await thaw()
      await comeBack()
      await isLoaded
      await expect(page.getByRole('heading', { name: 'Notifications' })).toBeVisible()
    }
    // One step back is enough after two taps, so the second tap has not put another list on top of
    // the first.
    await page.goBack()
    await expect(offlineButton(page)).toBeVisible()
    expect(await heard).toMatchObject({ hasMail: true, notification: news })

    await cover(page)
    await push(blocked)
    // The page stays covered this time, so the result is read at the desk and not from a button.
    await expect.poll(async () => (await desk.driver('ready')).online).toEqual([])
  },
)

journey(
  'a push message shows while the application is closed, and a tap opens its screen; an old one acts without showing',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    const { worker, push, tap } = await reachWorker(page, phone, address)
    await closeApplication(page)
    const send_time = String(Math.round(Date.now() / 1000))
    // The phone's clock is an hour ahead.
    await worker.evaluate('{ const { now } = Date; Date.now = () => now() + 3_600_000 }')
    // By the worker's clock this message is already an hour old, yet it must show as a new one. It
    // has no title, so the notice bears the application's name.
    await push({ id: '', data: { type: 'broadcast', message: 'New trips', send_time } })
    await untilShown(worker)
    expect(await shownOnPhone(page)).toEqual([['Sample Driver', 'New trips']])

    // With the application closed there is no page to focus, so the tap gives an address to open.
    // The test then goes there itself, and the notice must vanish from the phone.
    const { opens = '' } = await tap()
    // A page of an earlier build learns of the tap only by this address.
    expect(opens).toBe(`${address}?notification`)
    await page.goto(opens)
    await expect(page.getByRole('heading', { name: 'Upcoming Trips' })).toBeVisible()
    await expect.poll(() => shownOnPhone(page)).toEqual([])

    await closeApplication(page)
    await push({ id: '2', data: { type: 'account_blocked', message: 'Blocked', send_time: '1' } })
    // The worker has to have put the message into the cache, under its id, before the application
    // starts. Without this wait the page could open too early and find nothing to act on.
    await expect.poll(() => page.evaluate(async () => !!(await caches.match('/push-inbox?id=2')))).toBe(true)
    await page.goto('/')
    await expect(onlineButton(page)).toBeVisible()
    expect((await desk.driver('ready')).online).toEqual([])
    expect(await shownOnPhone(page)).toEqual([])
  },
)

journey(
  'on an iPhone each push message shows, whatever the application does, but an old one makes no sound',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    const { worker, push } = await reachWorker(page, phone, address)
    // Only the worker is made to believe that it runs on an iPhone; the page keeps its own user
    // agent.
    await worker.evaluate(`Object.defineProperty(navigator, 'userAgent', { value: '${IPHONE}' })`)
    let count = 0
    async function send(message: unknown): Promise<void> {
      await push(message)
      // The total has to grow by one with every message, so a message that shows nothing makes the
      // wait fail.
      await untilShown(worker, ++count)
    }
    await send({ data: { type: 'admin', message: 'New prices' } })
    await send({ data: { type: 'account_blocked', message: 'Blocked', send_time: '1' } })
    await expect(onlineButton(page)).toBeVisible()
    // From now on neither the page nor the server answers the worker.
    await worker.evaluate('{ clients.matchAll = fetch = () => new Promise(() => {}) }')
    await send({ data: { type: 'admin', message: 'Newer prices' } })
    for (const nonsense of ['Your taxi is late', '', ['Your taxi is late']]) await send(nonsense)
    // Six notices were sent but four entries remain, because the three nonsense messages share the
    // key 'Sample Driver: '. That each of them showed is proved by the count in `send`, not here.
    expect(await worker.evaluate(SOUNDS)).toEqual({
      'Sample Driver: New prices': true,
      'Sample Driver: Blocked': false,
      'Sample Driver: Newer prices': true,
      'Sample Driver: ': true,
    })
    await expect(page.getByRole('region', { name: 'Notifications' })).toBeHidden()
  },
)
