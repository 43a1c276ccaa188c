import { RunSettings } from '#/base/BuildSettings'
import { isSidelined } from './pageLock'
import { findWorker } from './serviceWorker'
import { onReturn } from './sleep'
import { onNextTouch } from './soundFile'

type Listener = (news: { token: string }) => void

/** Milliseconds until a failed step is tried again. */
const PAUSE = 30_000

const listeners = new Set<Listener>()
const topics = new Set<string>()
/** The topics for which the platform already has this token. */
const told = new Set<string>()
let token: string | undefined
let isWanted = false
let retry: ReturnType<typeof setTimeout> | undefined
let lastTurn = Promise.resolve()
let stopFollowingTouches = () => {}

const isAllowed = () => globalThis.Notification?.permission === 'granted'

async function subscribe(pushManager: PushManager): Promise<PushSubscription> {
  const options = { userVisibleOnly: true, applicationServerKey: RunSettings.PUSH_PUBLIC_KEY }
  try {
    return await pushManager.subscribe(options)
  } catch (error) {
    // The browser fails in this way if it still has a subscription with another key.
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

/** Subscribes or unsubscribes as `isWanted` says, and tells the platform the topics that it does not know yet. */
async function settle(): Promise<void> {
  clearTimeout(retry)
  stopFollowingTouches()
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
    // Some browsers subscribe only while the driver touches the page.
    if (Object(error).name === 'NotAllowedError') stopFollowingTouches = onNextTouch(settleInTurn)
  })
}

// A subscription may vanish without a word.
onReturn(() => {
  if (isWanted) settleInTurn()
})

/**
 * Push messages by the browser's own service, which also arrive while the application is closed. The subscription, as
 * JSON, is the token.
 */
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

  /** Call this when the driver has just allowed notifications: not every browser tells of it. */
  noteAllowed: settleInTurn,

  /** Ends the subscription until `listen` is called again. */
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
