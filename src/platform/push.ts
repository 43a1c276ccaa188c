import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { isMessage, type PushMessage, takeInbox, takeTapped } from './pushMessage'
import { pushSocket } from './pushSocket'
import { onReturn } from './sleep'
import { webPush } from './webPush'
import { HAS_MAIL, type OldMail } from './workerWords'

export type { PushMessage }

const LONGEST_ANSWER = 2000

const pushService: typeof pushSocket = RunSettings.PUSH_PUBLIC_KEY ? webPush : pushSocket

/** The notification that was "tapped" on the desk page of the local back end, where there is no phone to tap on. */
async function takeFromDesk(): Promise<unknown> {
  if (!RunSettings.TAPPED_NOTIFICATION_URL) return null
  const signal = AbortSignal.timeout(LONGEST_ANSWER)
  return (await fetch(RunSettings.TAPPED_NOTIFICATION_URL, { signal })).json()
}

/**
 * The notification that the driver tapped to open the application, or `null`. Never rejects, and never waits for long.
 */
export async function getInitialNotification(): Promise<PushMessage | null> {
  try {
    const message = (await takeTapped().catch(() => undefined)) ?? (await takeFromDesk())
    return isMessage(message) ? message : null
  } catch {
    return null
  }
}

/** The address of this phone at the push service. Stays pending until the service answers. */
export const getToken = (): Promise<string> =>
  new Promise(resolve => pushService.listen(({ token }) => token && resolve(token)))

/** Whether the driver allows notifications. He can forbid them at any time; the phone keeps its address even then. */
export const isPushAllowed = (): boolean => pushService.isAllowed()

/** Call this when the driver has just allowed notifications. */
export const notePushAllowed = (): void => pushService.noteAllowed()

/** Calls back when the phone gets another address. */
export function onTokenRefresh(listener: (token: string) => void): void {
  let known: string | undefined
  pushService.listen(({ token }) => {
    if (!token) return
    if (known && token !== known) listener(token)
    known = token
  })
}

/**
 * Checks for messages that the service worker has stored: when the worker says that there are some, when the driver comes
 * back to the page, because a frozen one may not have heard the worker, and when the returned function is called. Only
 * the working page checks.
 */
function whenMailComes(look: () => Promise<void>): () => void {
  const lookIfWorking = () => isSidelined() || look().catch(error => console.log('Push', error))
  const hear = ({ data }: MessageEvent) => (data === HAS_MAIL || data?.hasMail) && lookIfWorking()
  navigator.serviceWorker?.addEventListener('message', hear)
  onReturn(lookIfWorking)
  return lookIfWorking
}

/**
 * Calls back for each message as it arrives, and for those that the service worker received while the application was
 * closed.
 */
export function onMessage(listener: (message: PushMessage) => void): void {
  const hear = (message: unknown) => {
    if (isMessage(message)) listener(message)
  }
  pushService.listen(({ message }) => hear(message))
  const fetchMail = whenMailComes(() => takeInbox(hear))
  fetchMail()
}

/** Unregisters this phone: nothing more is sent to it. */
export const giveUpToken = (): void => pushService.leave()

/** From now on this phone also gets the messages that are sent to all subscribers of the topic. */
export const subscribeToTopic = (topic: string): void => pushService.subscribe(topic)

const tapListeners = new Set<(message: PushMessage) => void>()

function hearTap(tapped: unknown): void {
  if (isMessage(tapped)) for (const listener of tapListeners) listener(tapped)
}

// A tap before anybody listens is left where it is: `getInitialNotification` takes it.
whenMailComes(async () => hearTap(tapListeners.size > 0 ? await takeTapped() : undefined))

// The worker of an earlier build does not store the tapped notification but sends it along with the message.
navigator.serviceWorker?.addEventListener('message', ({ data }: MessageEvent<OldMail | null>) => {
  if (!data?.hasMail) hearTap(data?.notification)
})

/** Calls back for each notification that the driver taps while the application is open, in the background too. */
export function onNotificationOpenedApp(listener: (message: PushMessage) => void): () => void {
  tapListeners.add(listener)
  return () => {
    tapListeners.delete(listener)
  }
}
