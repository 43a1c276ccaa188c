import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { findWorker } from './serviceWorker'

type Listener = (news: { token: string }) => void

/** Milliseconds until what failed is tried again. */
const PAUSE = 30_000

const listeners = new Set<Listener>()
const topics = new Set<string>()
/** Those that the platform knows of this token. */
const told = new Set<string>()
let token: string | undefined
let isWanted = false
let retry: ReturnType<typeof setTimeout> | undefined
let lastTurn = Promise.resolve()

const isAllowed = () => globalThis.Notification?.permission === 'granted'

async function subscribe(pushManager: PushManager): Promise<PushSubscription> {
  const options = { userVisibleOnly: true, applicationServerKey: RunSettings.PUSH_PUBLIC_KEY }
  try {
    return await pushManager.subscribe(options)
  } catch (error) {
    // This is how the browser says that it has a subscription under another key.
    if (Object(error).name !== 'InvalidStateError') throw error
    await (await pushManager.getSubscription())?.unsubscribe()
    return pushManager.subscribe(options)
  }
}

async function tell(topic: string): Promise<void> {
  if (!RunSettings.PUSH_URL || told.has(topic)) return
  const reply = await fetch(RunSettings.PUSH_URL, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ token, topic }),
    signal: AbortSignal.timeout(PAUSE),
  })
  if (!reply.ok) throw new Error(`The topic was answered with ${reply.status}`)
  told.add(topic)
}

/** Brings the subscription, and what the platform knows of it, into line with what is wanted. */
async function settle(): Promise<void> {
  clearTimeout(retry)
  if (isSidelined() || !isAllowed()) return
  const pushManager = (await findWorker())?.pushManager
  if (!pushManager) throw new Error('There is no service worker')
  if (!isWanted) return void (await (await pushManager.getSubscription())?.unsubscribe())
  const current = JSON.stringify(await subscribe(pushManager))
  if (current !== token) {
    token = current
    told.clear()
    for (const listener of listeners) listener({ token })
  }
  for (const topic of topics) await tell(topic)
}

function settleInTurn(): void {
  lastTurn = lastTurn.then(settle).catch(error => {
    console.log('Push', String(error))
    retry = setTimeout(settleInTurn, PAUSE)
  })
}

/** The browser's own push service, which also reaches a closed application. The subscription, as JSON, is the token. */
export const webPush = {
  isAllowed,

  /** Calls back with the token once the driver allows notifications, and with each new one. */
  listen(listener: Listener): void {
    listeners.add(listener)
    if (token) listener({ token })
    if (isWanted) return
    isWanted = true
    settleInTurn()
    navigator.permissions
      ?.query({ name: 'notifications' })
      .then(permission => permission.addEventListener('change', settleInTurn))
      .catch(() => {})
  },

  /** Ends the subscription until somebody listens anew. */
  leave(): void {
    isWanted = false
    token = undefined
    settleInTurn()
  },

  subscribe(topic: string): void {
    topics.add(topic)
    if (isWanted) settleInTurn()
  },
}
