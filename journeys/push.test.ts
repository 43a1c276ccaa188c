import type { Page, Worker } from 'playwright'
import { expect, journey } from './journey'
import { closeApplication, openFirstTime, pressNotice } from './steps'
import { startWork } from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'
import { onlineButton } from './workSteps'

takeWholeBrowser()
journey.override('serviceWorkers', 'allow')

/**
 * Chromium forgets a notification for good if it is asked what shows while this one is coming up. Call this first, and
 * await `untilShown` before looking.
 */
const followShowing = (shower: Pick<Worker, 'evaluate'>) =>
  shower.evaluate(() => {
    const { prototype } = ServiceWorkerRegistration
    const show = prototype.showNotification
    const isShown = new Promise<void>(resolve => {
      prototype.showNotification = async function (...notification) {
        await show.apply(this, notification)
        resolve()
      }
    })
    Object.assign(globalThis, { isShown })
  })

const untilShown = (shower: Pick<Worker, 'evaluate'>) =>
  shower.evaluate(() => Reflect.get(globalThis, 'isShown'))

const shownOnPhone = (page: Page) =>
  page.evaluate(async () => {
    const worker = await navigator.serviceWorker.getRegistration()
    return (await worker?.getNotifications())?.map(({ title, body }) => [title, body])
  })

journey(
  'a push message shows on the page, and on the phone once notifications are allowed',
  async ({ page, phone, desk }) => {
    await openFirstTime(page)
    const tray = page.getByRole('region', { name: 'Notifications' })
    await desk.do('message', { title: 'Prices', message: 'They went up' })
    await pressNotice(page, 'Prices They went up')
    await expect(tray).toBeHidden()

    await phone.grantPermissions(['notifications'])
    await followShowing(page)
    await desk.do('message', { title: 'Roads', message: 'The bridge is closed' })
    await untilShown(page)
    expect(await shownOnPhone(page)).toEqual([['Roads', 'The bridge is closed']])
    await expect(tray).toBeHidden()
  },
)

journey(
  'a closed application shows a push message, a tap leads to its screen, and a stale one only acts',
  async ({ page, phone, desk, address }) => {
    await phone.grantPermissions(['notifications'])
    await startWork(page, desk)
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    await closeApplication(page)

    const browser = await phone.newCDPSession(page)
    const registered = new Promise<string>(resolve =>
      browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
        if (first) resolve(first.registrationId)
      }),
    )
    await browser.send('ServiceWorker.enable')
    const registrationId = await registered
    const push = (message: unknown) =>
      browser.send('ServiceWorker.deliverPushMessage', {
        origin: new URL(address).origin,
        registrationId,
        data: JSON.stringify(message),
      })

    const [worker] = phone.serviceWorkers()
    if (!worker) throw new Error('The application has no worker')
    await followShowing(worker)
    const send_time = String(Math.round(Date.now() / 1000))
    // The phone's clock is an hour ahead.
    await worker.evaluate('{ const { now } = Date; Date.now = () => now() + 3_600_000 }')
    await push({ id: '1', data: { type: 'admin', message: 'New prices', send_time } })
    await untilShown(worker)
    expect(await shownOnPhone(page)).toEqual([['Sample Driver', 'New prices']])

    // Only a finger may open a window, so the worker is asked which one it would open.
    const opening = await worker.evaluate<string>(`new Promise(async resolve => {
      clients.openWindow = resolve
      const [notification] = await registration.getNotifications()
      const tap = new NotificationEvent('notificationclick', { notification })
      dispatchEvent(Object.assign(tap, { waitUntil() {} }))
    })`)
    await page.goto(opening)
    await expect(page.getByRole('heading', { name: 'Notifications' })).toBeVisible()
    await expect.poll(() => shownOnPhone(page)).toEqual([])

    await closeApplication(page)
    await push({ id: '2', data: { type: 'account_blocked', message: 'Blocked', send_time: '1' } })
    await expect.poll(() => page.evaluate(async () => !!(await caches.match('/push-inbox?id=2')))).toBe(true)
    await page.goto('/')
    await expect(onlineButton(page)).toBeVisible()
    expect((await desk.driver('ready')).online).toEqual([])
    expect(await shownOnPhone(page)).toEqual([])
  },
)
