import type { BrowserContext, Page } from 'playwright'
import { expect } from './journey'

/**
 * Has a page or a worker count the notifications that it shows. They stay until somebody removes them, as on a phone: this
 * browser would take them away after 25 seconds.
 */
const COUNT = `{
  const { prototype } = ServiceWorkerRegistration
  const show = prototype.showNotification
  globalThis.countOfShown = 0
  prototype.showNotification = async function (title, options) {
    await show.call(this, title, { ...options, requireInteraction: true })
    countOfShown++
  }
}`

type Shower = { evaluate(script: string): Promise<unknown> }

export const countShown = (shower: Shower) => shower.evaluate(COUNT)

/**
 * Waits until the page or the worker has shown so many notifications. Chromium loses a notification for good if
 * somebody asks for the list while that one is just coming up, so call this before you look.
 */
export const untilShown = (shower: Shower, count = 1) =>
  expect.poll(() => shower.evaluate('countOfShown')).toBe(count)

export const shownOnPhone = (page: Page) =>
  page.evaluate(async () => {
    const worker = await navigator.serviceWorker.getRegistration()
    return (await worker?.getNotifications())?.map(({ title, body }) => [title, body])
  })

type Tap = { opens?: string; focuses?: string }

/** Gives functions that send push messages to the phone, tap its notifications, and freeze the page. */
export async function reachWorker(page: Page, phone: BrowserContext, address: string) {
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  const browser = await phone.newCDPSession(page)
  const registered = new Promise<string>(resolve =>
    browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
      if (first) resolve(first.registrationId)
    }),
  )
  await browser.send('ServiceWorker.enable')
  const registrationId = await registered
  const [worker] = phone.serviceWorkers()
  if (!worker) throw new Error('The application has no worker')
  await countShown(worker)
  return {
    worker,
    freeze: () => browser.send('Page.setWebLifecycleState', { state: 'frozen' }),
    thaw: () => browser.send('Page.setWebLifecycleState', { state: 'active' }),
    /** Sends a text as it is, and anything else as JSON. */
    push: (message: unknown) =>
      browser.send('ServiceWorker.deliverPushMessage', {
        origin: new URL(address).origin,
        registrationId,
        data: typeof message === 'string' ? message : JSON.stringify(message),
      }),
    /**
     * Taps a notification, and tells which window would open or come to the front. The browser allows that only to a
     * real finger, so it does not happen here.
     */
    tap: () =>
      worker.evaluate<Tap>(`new Promise(async resolve => {
        clients.openWindow = opens => resolve({ opens })
        WindowClient.prototype.focus = async function () { resolve({ focuses: this.url }) }
        const [notification] = await registration.getNotifications()
        const tap = new NotificationEvent('notificationclick', { notification })
        dispatchEvent(Object.assign(tap, { waitUntil() {} }))
      })`),
  }
}
