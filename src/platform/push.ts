import { RunSettings } from '#/base/BuildSettings'
import { pushService } from './pushService'

export type PushMessage = { id?: string; data?: Record<string, string>; title?: string; body?: string }

/** The service worker that shows notifications opens the page with the tapped one under this name in its address. */
const PARAMETER = 'notification'
const LONGEST_ANSWER = 2000

/** The fields of a message's data that the application reads. Others may hold anything. */
const DATA_FIELDS = ['type', 'data', 'title', 'message', 'text', 'send_time', 'tripId']

const isPlain = (field: unknown) => field == null || typeof field !== 'object'

const hasPlainFields = (record: unknown, names: string[]): record is Record<string, unknown> =>
  !isPlain(record) && names.every(name => isPlain(Object(record)[name]))

/** Checked by hand, because this file is part of the first screen's script. What does not fit is logged. */
function isMessage(value: unknown): value is PushMessage {
  if (value == null) return false
  const fits = hasPlainFields(value, ['id', 'title', 'body']) && hasPlainFields(value.data ?? {}, DATA_FIELDS)
  if (!fits) console.warn('A push message that does not fit was dropped')
  return fits
}

function takeFromAddress(): unknown {
  const address = new URL(location.href)
  const text = address.searchParams.get(PARAMETER)
  if (text === null) return null
  // A reload is no second tap.
  address.searchParams.delete(PARAMETER)
  history.replaceState(history.state, '', address)
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** Taken before the back button adds an entry to the history, which would keep the address as it was. */
const opening = takeFromAddress()

/** At a desk there is no phone to tap on. */
async function takeFromDesk(): Promise<unknown> {
  if (!RunSettings.TAPPED_NOTIFICATION_URL) return null
  const signal = AbortSignal.timeout(LONGEST_ANSWER)
  return (await fetch(RunSettings.TAPPED_NOTIFICATION_URL, { signal })).json()
}

/** The notification whose tap opened the application, or nothing. Always settles. */
export async function getInitialNotification(): Promise<PushMessage | null> {
  try {
    const message = opening ?? (await takeFromDesk())
    return isMessage(message) ? message : null
  } catch {
    return null
  }
}

/** The address of this device at the push service. Stays pending while nobody answers. */
export const getToken = (): Promise<string> =>
  new Promise(resolve => pushService.listen(({ token }) => token && resolve(token)))

/** Calls back whenever the device gets another address. */
export function onTokenRefresh(listener: (token: string) => void): void {
  let known: string | undefined
  pushService.listen(({ token }) => {
    if (!token) return
    if (known && token !== known) listener(token)
    known = token
  })
}

/** Calls back for each message as it arrives. */
export function onMessage(listener: (message: PushMessage) => void): void {
  pushService.listen(({ message }) => {
    if (isMessage(message)) listener(message)
  })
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
