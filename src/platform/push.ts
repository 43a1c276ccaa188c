import { RunSettings } from '#/config/BuildSettings'
import { onExit } from './application'

export type PushMessage = { id?: string; data?: Record<string, string>; title?: string; body?: string }

/** The service worker that shows notifications opens the page with the tapped one under this name in its address. */
const PARAMETER = 'notification'
const LONGEST_ANSWER = 2000

const isMessage = (value: unknown): value is PushMessage => typeof value === 'object' && value !== null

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

let stream: EventSource | undefined
let firstToken: Promise<string> | undefined

/** The road on which the platform's messages come. It opens again by itself when the network was away. */
function findStream(): EventSource {
  if (stream) return stream
  const opened = new EventSource(`${RunSettings.PUSH_URL}/stream`, { withCredentials: true })
  onExit(() => opened.close())
  firstToken = new Promise(resolve =>
    opened.addEventListener('token', ({ data }) => resolve(data), { once: true }),
  )
  stream = opened
  return opened
}

/** The push service's address of this device. */
export async function getToken(): Promise<string> {
  if (!RunSettings.PUSH_URL) throw new Error('The build has no push service')
  findStream()
  return firstToken ?? ''
}

/** Calls back whenever the device gets another address. */
export function onTokenRefresh(listener: (token: string) => void): void {
  if (!RunSettings.PUSH_URL) return
  let token: string | undefined
  findStream().addEventListener('token', ({ data }) => {
    if (token !== undefined && data !== token) listener(data)
    token = data
  })
}

/** Calls back for each message as it arrives. */
export function onMessage(listener: (message: PushMessage) => void): void {
  if (!RunSettings.PUSH_URL) return
  findStream().addEventListener('message', ({ data }) => listener(JSON.parse(data)))
}

/** From now on this device also gets what is sent to all who follow the topic. */
export async function subscribeToTopic(topic: string): Promise<void> {
  if (!RunSettings.PUSH_URL) return
  const headers = { 'Content-Type': 'application/json' }
  const body = JSON.stringify({ topic })
  await fetch(`${RunSettings.PUSH_URL}/topics`, { method: 'POST', credentials: 'include', headers, body })
}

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
