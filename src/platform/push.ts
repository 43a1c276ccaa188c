import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { isMessage, type PushMessage, takeInbox, takeTapped } from './pushMessage'
import { pushSocket } from './pushSocket'
import { webPush } from './webPush'
import { HAS_MAIL, type OldMail } from './workerWords'

export type { PushMessage }

const LONGEST_ANSWER = 2000

const pushService: typeof pushSocket = RunSettings.PUSH_PUBLIC_KEY ? webPush : pushSocket

/** At a desk there is no phone to tap on. */
async function takeFromDesk(): Promise<unknown> {
  if (!RunSettings.TAPPED_NOTIFICATION_URL) return null
  const signal = AbortSignal.timeout(LONGEST_ANSWER)
  return (await fetch(RunSettings.TAPPED_NOTIFICATION_URL, { signal })).json()
}

/** The notification whose tap opened the application, or nothing. Always settles. */
export async function getInitialNotification(): Promise<PushMessage | null> {
  try {
    const message = (await takeTapped().catch(() => undefined)) ?? (await takeFromDesk())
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

/**
 * Has the page that works look for what the service worker has left: at its word, as a frozen page thaws, and whenever the
 * function is called that this returns.
 */
function whenMailComes(look: () => Promise<void>): () => void {
  const lookIfWorking = () => isSidelined() || look().catch(error => console.log('Push', error))
  const hear = ({ data }: MessageEvent) => (data === HAS_MAIL || data?.hasMail) && lookIfWorking()
  navigator.serviceWorker?.addEventListener('message', hear)
  document.addEventListener('resume', lookIfWorking)
  return lookIfWorking
}

/** Calls back for each message as it arrives, and for those that the service worker took while no page ran. */
export function onMessage(listener: (message: PushMessage) => void): void {
  const hear = (message: unknown) => {
    if (isMessage(message)) listener(message)
  }
  pushService.listen(({ message }) => hear(message))
  const fetchMail = whenMailComes(() => takeInbox(hear))
  fetchMail()
}

/** Ends the device's registration: nothing is sent to it any more. */
export const giveUpToken = (): void => pushService.leave()

/** From now on this device also gets what is sent to all who follow the topic. */
export const subscribeToTopic = (topic: string): void => pushService.subscribe(topic)

const tapListeners = new Set<(message: PushMessage) => void>()

function hearTap(tapped: unknown): void {
  if (isMessage(tapped)) for (const listener of tapListeners) listener(tapped)
}

// Before anybody listens, it waits for `getInitialNotification`.
whenMailComes(async () => hearTap(tapListeners.size > 0 ? await takeTapped() : undefined))

// The worker of an earlier build leaves it nowhere.
navigator.serviceWorker?.addEventListener('message', ({ data }: MessageEvent<OldMail | null>) => {
  if (!data?.hasMail) hearTap(data?.notification)
})

/** Calls back for a notification tapped while the application runs, in the background or not. */
export function onNotificationOpenedApp(listener: (message: PushMessage) => void): () => void {
  tapListeners.add(listener)
  return () => {
    tapListeners.delete(listener)
  }
}
