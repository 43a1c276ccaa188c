// Takes push messages and taps on notifications, also while the application is closed.
import { readJson } from '#/base/readJson'
import { noticeIdOf } from '#/platform/matters'
import { isMessage, noticeOf, type PushMessage, putInInbox, putTapped } from '#/platform/pushMessage'
import { randomId } from '#/platform/randomId'
import { askServerTime } from '#/platform/serverClock'
import {
  HAS_MAIL,
  NOTIFICATION_LOOK,
  type OldMail,
  TAPPED_PARAMETER,
  WHO_WORKS,
} from '#/platform/workerWords'

declare const self: ServiceWorkerGlobalScope

/** Milliseconds that a page has to say whether it is the application. One that is frozen or only starting cannot. */
const PATIENCE = 500

const isOfApplication = ({ url }: Client) =>
  ['', 'index.html'].some(name => url.replace(/[?#].*/, '') === self.registration.scope + name)

/** Settles with the page if it is the application. Rejects with the page if it is not, and empty if it says nothing. */
const ifWorking = (page: WindowClient) =>
  new Promise<WindowClient>((resolve, reject) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data: isWorking }) => (isWorking ? resolve(page) : reject(page))
    page.postMessage(WHO_WORKS, [port2])
    setTimeout(reject, PATIENCE)
  })

/** Of all open pages, the one that is the application: it says so, or cannot say anything. */
async function findWorkingPage(): Promise<WindowClient | undefined> {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const asked = pages.filter(isOfApplication)
  return Promise.any(asked.map(ifWorking)).catch(({ errors }: AggregateError) =>
    // The browser names the one first that the driver has used last.
    asked.find(page => !errors.includes(page)),
  )
}

async function readApplicationName(): Promise<string> {
  const manifest = await caches.match('manifest.webmanifest', { ignoreSearch: true, ignoreVary: true })
  return (await manifest?.json())?.name ?? ''
}

async function show(message: PushMessage): Promise<void> {
  const { data } = message
  if (!data) return
  const name = await readApplicationName()
  // By the clock of a phone that is ahead, news looks stale: the server's decides before the driver misses it.
  const notice = noticeOf(data, name) ?? noticeOf(data, name, await askServerTime().catch(() => undefined))
  if (!notice) return
  // What takes the place of an earlier one is news as well.
  const options = {
    ...NOTIFICATION_LOOK,
    tag: noticeIdOf(message),
    renotify: true,
    body: notice.message,
    data,
  }
  await self.registration.showNotification(notice.title, options)
}

/** The page may be of an earlier build, which hears only what that build's worker said. */
function tellOfMail(page: WindowClient | undefined, notification?: PushMessage): void {
  page?.postMessage(HAS_MAIL)
  page?.postMessage({ hasMail: true, notification } satisfies OldMail)
}

/** A page that shows treats the message as any other. Else it is shown here, and acts when a page next runs. */
async function receive(content: unknown): Promise<void> {
  if (!isMessage(content)) return
  const page = await findWorkingPage()
  const wasShown = page?.visibilityState !== 'visible'
  // One that takes an earlier one's place needs a name, or the browser shows nothing.
  const message = { id: String(content.id || randomId()), data: content.data, wasShown }
  await Promise.allSettled([putInInbox(message), wasShown && show(message)])
  tellOfMail(page)
}

/** The notification waits for whatever page comes to the front or opens, so that not even one that is starting misses it. */
async function open(notification: PushMessage): Promise<unknown> {
  const [page] = await Promise.all([findWorkingPage(), putTapped(notification)])
  tellOfMail(page, notification)
  return page ? page.focus() : self.clients.openWindow(`${self.registration.scope}?${TAPPED_PARAMETER}`)
}

self.addEventListener('push', event => event.waitUntil(receive(event.data && readJson(event.data.text()))))

self.addEventListener('notificationclick', event => {
  const { tag, data } = event.notification
  event.notification.close()
  event.waitUntil(open({ id: tag, data }))
})
