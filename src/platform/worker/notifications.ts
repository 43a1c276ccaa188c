// Takes push messages and taps on notifications, also while the application is closed.
import { readJson } from '#/base/readJson'
import { isMessage, noticeOf, type PushMessage, putInInbox, putTapped } from '#/platform/pushMessage'
import { randomId } from '#/platform/randomId'
import { askServerTime } from '#/platform/serverClock'
import { APPLICATION_LOCK, NOTIFICATION_LOOK, TAPPED_PARAMETER } from '#/platform/workerWords'

declare const self: ServiceWorkerGlobalScope

/** Of all open pages, the one that is the application. */
async function findWorkingPage(): Promise<WindowClient | undefined> {
  const { held = [] } = await navigator.locks.query()
  const holder = held.find(({ name }) => name === APPLICATION_LOCK)
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return pages.find(({ id }) => id === holder?.clientId)
}

async function readApplicationName(): Promise<string> {
  const manifest = await caches.match('manifest.webmanifest', { ignoreSearch: true, ignoreVary: true })
  return (await manifest?.json())?.name ?? ''
}

async function show({ id, data }: PushMessage): Promise<void> {
  if (!data) return
  const name = await readApplicationName()
  // By the clock of a phone that is ahead, news looks stale: the server's decides before the driver misses it.
  const notice = noticeOf(data, name) ?? noticeOf(data, name, await askServerTime().catch(() => undefined))
  if (!notice) return
  const options = { ...NOTIFICATION_LOOK, tag: id, body: notice.message, data }
  await self.registration.showNotification(notice.title, options)
}

/** A page that shows treats the message as any other. Else it is shown here, and acts when a page next runs. */
async function receive(content: unknown): Promise<void> {
  if (!isMessage(content)) return
  const page = await findWorkingPage()
  const wasShown = page?.visibilityState !== 'visible'
  const message = { id: String(content.id ?? randomId()), data: content.data, wasShown }
  await Promise.allSettled([putInInbox(message), wasShown && show(message)])
  page?.postMessage({ hasMail: true })
}

async function open(notification: PushMessage): Promise<unknown> {
  const page = await findWorkingPage()
  page?.postMessage({ notification })
  if (page) return page.focus()
  // The browser's history keeps the address, and a notification may hold a rider's words.
  await putTapped(notification)
  return self.clients.openWindow(`${self.registration.scope}?${TAPPED_PARAMETER}`)
}

self.addEventListener('push', event => event.waitUntil(receive(event.data && readJson(event.data.text()))))

self.addEventListener('notificationclick', event => {
  const { tag, data } = event.notification
  event.notification.close()
  event.waitUntil(open({ id: tag, data }))
})
