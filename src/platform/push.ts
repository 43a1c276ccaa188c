import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { isMessage, type PushMessage, takeInbox, takeTapped } from './pushMessage'
import { pushSocket } from './pushSocket'
import { webPush } from './webPush'
import { TAPPED_PARAMETER } from './workerWords'

export type { PushMessage }

const LONGEST_ANSWER = 2000

const pushService: typeof pushSocket = RunSettings.PUSH_PUBLIC_KEY ? webPush : pushSocket

/** Whether a tap on a notification has opened this page. */
function isOpenedByTap(): boolean {
  const address = new URL(location.href)
  if (!address.searchParams.has(TAPPED_PARAMETER)) return false
  // Else a reload would count as a second tap.
  address.searchParams.delete(TAPPED_PARAMETER)
  history.replaceState(history.state, '', address)
  return true
}

/** Asked before the back button adds an entry to the history, which would keep the address as it was. */
const isTapped = isOpenedByTap()

/** At a desk there is no phone to tap on. */
async function takeFromDesk(): Promise<unknown> {
  if (!RunSettings.TAPPED_NOTIFICATION_URL) return null
  const signal = AbortSignal.timeout(LONGEST_ANSWER)
  return (await fetch(RunSettings.TAPPED_NOTIFICATION_URL, { signal })).json()
}

/** The notification whose tap opened the application, or nothing. Always settles. */
export async function getInitialNotification(): Promise<PushMessage | null> {
  try {
    const message = (isTapped && (await takeTapped())) || (await takeFromDesk())
    return isMessage(message) ? message : null
  } catch {
    return null
  }
}

/** The address of this device at the push service. Stays pending while nobody answers. */
export const getToken = (): Promise<string> =>
  new Promise(resolve => pushService.listen(({ token }) => token && resolve(token)))

/** Whether messages may come: the driver can forbid them at any time, and the device keeps its address all the same. */
export const isPushAllowed = (): boolean => pushService.isAllowed()

/** Calls back whenever the device gets another address. */
export function onTokenRefresh(listener: (token: string) => void): void {
  let known: string | undefined
  pushService.listen(({ token }) => {
    if (!token) return
    if (known && token !== known) listener(token)
    known = token
  })
}

/** Calls back for each message as it arrives, and for those that the service worker took while no page ran. */
export function onMessage(listener: (message: PushMessage) => void): void {
  const hear = (message: unknown) => {
    if (isMessage(message)) listener(message)
  }
  pushService.listen(({ message }) => hear(message))

  if (!navigator.serviceWorker) return
  const fetchMail = () => isSidelined() || takeInbox(hear).catch(error => console.log('Push inbox', error))
  navigator.serviceWorker.addEventListener('message', ({ data }) => data?.hasMail && fetchMail())
  document.addEventListener('resume', fetchMail)
  fetchMail()
}

/** Ends the device's registration: nothing is sent to it any more. */
export const giveUpToken = (): void => pushService.leave()

/** From now on this device also gets what is sent to all who follow the topic. */
export const subscribeToTopic = (topic: string): void => pushService.subscribe(topic)

/**
 * Calls back for a notification tapped while the application ran in the background: the service worker then sends
 * the page {notification}.
 */
export function onNotificationOpenedApp(listener: (message: PushMessage) => void): () => void {
  const worker: ServiceWorkerContainer | undefined = navigator.serviceWorker
  const hear = ({ data }: MessageEvent<{ notification?: unknown } | null>) => {
    if (isMessage(data?.notification)) listener(data.notification)
  }
  worker?.addEventListener('message', hear)
  return () => worker?.removeEventListener('message', hear)
}
