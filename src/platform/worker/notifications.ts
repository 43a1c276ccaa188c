// Receives push messages and taps on notifications, also while the application is closed.
import { readJson } from '#/base/readJson'
import { noticeIdOf } from '#/platform/matters'
import { isIPhone } from '#/platform/phoneSystem'
import { isFresh, isMessage, type PushMessage, putInInbox, putTapped, wordsOf } from '#/platform/pushMessage'
import { randomId } from '#/platform/randomId'
import { askServerTime } from '#/platform/serverClock'
import { showNotification } from '#/platform/showNotification'
import {
  HAS_MAIL,
  NOTIFICATION_LOOK,
  type OldMail,
  TAPPED_PARAMETER,
  WHO_WORKS,
} from '#/platform/workerWords'

declare const self: ServiceWorkerGlobalScope

/**
 * Milliseconds that a page has to say whether it is the working one. A page that is frozen or still starting cannot
 * answer.
 */
const PATIENCE = 500

const isOfApplication = ({ url }: Client) =>
  ['', 'index.html'].some(name => url.replace(/[?#].*/, '') === self.registration.scope + name)

/**
 * Resolves with the page if it is the working one. Rejects with the page if it says that it is not, and with nothing if
 * it does not answer.
 */
const ifWorking = (page: WindowClient) =>
  new Promise<WindowClient>((resolve, reject) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data: isWorking }) => (isWorking ? resolve(page) : reject(page))
    page.postMessage(WHO_WORKS, [port2])
    setTimeout(reject, PATIENCE)
  })

/**
 * The open page that works. If no page says that it does, this is a page that has not answered, because it may be
 * frozen or still starting.
 */
async function findWorkingPage(): Promise<WindowClient | undefined> {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const asked = pages.filter(isOfApplication)
  return Promise.any(asked.map(ifWorking)).catch(({ errors }: AggregateError) =>
    // The browser lists the page first that the driver has used last.
    asked.find(page => !errors.includes(page)),
  )
}

async function readApplicationName(): Promise<string> {
  const manifest = await caches.match('manifest.webmanifest', { ignoreSearch: true, ignoreVary: true })
  return (await manifest?.json())?.name ?? ''
}

async function show(message: PushMessage, look?: { silent: boolean }): Promise<void> {
  const { data = {} } = message
  const { title, message: body } = wordsOf(data, await readApplicationName().catch(() => ''))
  await showNotification(self.registration, title, {
    ...NOTIFICATION_LOOK,
    tag: noticeIdOf(message),
    // Has the phone sound again even if the notification replaces an earlier one.
    renotify: true,
    body,
    data,
    ...look,
  })
}

/**
 * Shows a message that is not too old. If the phone's clock is ahead, a new message looks old. So the server's time is
 * asked before it is dropped.
 */
async function showIfFresh(message: PushMessage): Promise<void> {
  const { data } = message
  if (data && (isFresh(data) || isFresh(data, await askServerTime().catch(() => undefined))))
    await show(message)
}

/** Shows a message in any case, but an old one without a sound. Resolves with whether the driver could hear it. */
async function showAtOnce(message: PushMessage): Promise<boolean> {
  const silent = !isFresh(message.data ?? {})
  await show(message, { silent }).catch(error => console.warn('Not shown', error))
  return !silent
}

/** Tells the page twice, because it may be of an earlier build, which understands only the second message. */
function tellOfMail(page: WindowClient | undefined, notification?: PushMessage): void {
  page?.postMessage(HAS_MAIL)
  page?.postMessage({ hasMail: true, notification } satisfies OldMail)
}

/**
 * Stores the message for the application, which handles it as soon as it runs. If no page is visible, it is also shown as
 * a notification.
 *
 * After three messages that showed no notification, an iPhone gets no more for good. So there each one shows before
 * anything else is asked, with the application's name alone if it cannot be read.
 */
async function receive(content: unknown): Promise<void> {
  const readable = isMessage(content) ? content : undefined
  // Without an id the browser would not show the notification, because `renotify` needs a tag.
  const message = { id: String(readable?.id || randomId()), data: readable?.data }
  const wasHeard = isIPhone() && (await showAtOnce(message))
  if (!readable) return
  const page = await findWorkingPage()
  const wasShown = isIPhone() || page?.visibilityState !== 'visible'
  await Promise.allSettled([
    putInInbox({ ...message, wasShown }),
    wasShown && !wasHeard && showIfFresh(message),
  ])
  tellOfMail(page)
}

/**
 * Stores the tapped notification, and brings the application to the front or opens it. It is stored and not only sent, so
 * that a page that is just starting does not miss it.
 */
async function open(notification: PushMessage): Promise<unknown> {
  const [page] = await Promise.all([findWorkingPage(), putTapped(notification)])
  tellOfMail(page, notification)
  return page ? page.focus() : self.clients.openWindow(`${self.registration.scope}?${TAPPED_PARAMETER}`)
}

/** What a push message says. A text that is no JSON counts as a message without content. */
function contentOf({ data }: PushEvent): unknown {
  try {
    return data && readJson(data.text())
  } catch {
    console.warn('A push message that is no JSON cannot be read')
  }
}

self.addEventListener('push', event => event.waitUntil(receive(contentOf(event))))

self.addEventListener('notificationclick', event => {
  const { tag, data } = event.notification
  event.notification.close()
  event.waitUntil(open({ id: tag, data }))
})
