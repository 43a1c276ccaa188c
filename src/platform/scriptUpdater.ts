import { RunSettings } from '#/base/BuildSettings'
import { onExit } from './application'
import { isSidelined } from './pageLock'
import { pauseBeforeFetch } from './pauses'
import { tryLater } from './reachability'
import { untilFree } from './reload'
import { restartApp } from './restartApp'
import { chooseBuild, renewWorker, runningScript } from './serviceWorker'
import { dropNote, keepNote, readNote } from './siteNotes'

/**
 * The server's notice of the newest build. `script` is the address of its first script, by which builds are told apart.
 */
type Notice = { script: string; mandatory?: boolean; files: { path: string; size: number }[] }

type Kept = {
  script: string
  mandatory: boolean
  /** How often the application was restarted to start this update, and when it last was. */
  tries: number
  triedAt: number
  state: 'waiting' | 'started' | 'good'
}

export type LatestUpdate = { pending: boolean; failed: boolean; mandatory: boolean }
export type RollbackRetry = { maxAttempts: number; delayInHours: number }
export type SyncStatus = 'checking' | 'up to date' | 'downloading' | 'installed' | 'failed'
export type SyncOptions = {
  deploymentKey: string
  rollbackRetry: RollbackRetry
  onStatus: (status: SyncStatus) => void
  onProgress?: (progress: { received: number; total: number }) => void
}

const ENTRY = 'script-update'
const HOUR = 3_600_000
/** Milliseconds after which a request is given up. A line may fall silent without an error. */
const LONGEST_ANSWER = 60_000
/** Bytes that a slow line loads in a millisecond. A file gets the time that it needs there in addition. */
const SLOWEST_LINE = 8

let stopWaiting = () => {}
onExit(() => stopWaiting())

const isRunning = ({ script }: { script: string }) => new URL(script, document.baseURI).href === runningScript

function read(): Kept | undefined {
  try {
    return JSON.parse(readNote(ENTRY) ?? '') ?? undefined
  } catch {
    return undefined
  }
}

const keep = (update: Kept) => keepNote(ENTRY, JSON.stringify(update))

/**
 * Records that a build has started, and returns whether the latest update has failed. An update has failed if another
 * build started in its place, or if it started before and never confirmed a good start.
 */
function noteStart(): boolean {
  const update = read()
  if (!update || update.state === 'good') return false
  if (!isRunning(update)) return update.tries > 0
  keep({ ...update, state: 'started' })
  return update.state === 'started'
}

let hasFailed = noteStart()

const isPending = (update: Kept) => update.state === 'waiting' && !hasFailed && !isRunning(update)

/**
 * Whether to restart for this update. Each restart for an update that fails costs the driver time, so there are only a
 * few, with hours between them.
 */
const mayTry = ({ tries, triedAt }: Kept, { maxAttempts, delayInHours }: RollbackRetry) =>
  !hasFailed || (tries <= maxAttempts && Date.now() - triedAt >= delayInHours * HOUR)

const toBytes = (base64: string) => Uint8Array.from(atob(base64), character => character.charCodeAt(0))

/**
 * Asks the server for the notice of the newest build. The notice is read only after its signature has proved to be right.
 */
async function fetchNotice(deploymentKey: string): Promise<Notice> {
  const address = new URL(RunSettings.UPDATE_URL ?? '', document.baseURI)
  address.searchParams.set('deployment_key', deploymentKey)
  const reply = await fetch(address, { cache: 'no-store', signal: AbortSignal.timeout(LONGEST_ANSWER) })
  const { notice, signature }: { notice: string; signature: string } = await reply.json()

  const curve = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const key = await crypto.subtle.importKey(
    'spki',
    toBytes(RunSettings.UPDATE_PUBLIC_KEY ?? ''),
    curve,
    false,
    ['verify'],
  )
  const text = new TextEncoder().encode(notice)
  if (!(await crypto.subtle.verify(curve, key, toBytes(signature), text)))
    throw new Error('The update is not signed')
  return JSON.parse(notice)
}

/** Loads the new build's files, so that the service worker later finds them in the browser's cache. */
async function download({ files }: Notice, onProgress: SyncOptions['onProgress']): Promise<void> {
  const total = files.reduce((sum, { size }) => sum + size, 0)
  let received = 0
  for (const { path, size } of files) {
    const signal = AbortSignal.timeout(LONGEST_ANSWER + size / SLOWEST_LINE)
    const reply = await fetch(new URL(path, document.baseURI), { signal })
    if (!reply.ok) throw new Error(`The update lacks ${path}`)
    await reply.arrayBuffer()
    received += size
    onProgress?.({ received, total })
  }
}

async function findUpdate({
  deploymentKey,
  rollbackRetry,
  onStatus,
  onProgress,
}: SyncOptions): Promise<SyncStatus> {
  const notice = await fetchNotice(deploymentKey)
  const kept = read()
  if (isRunning(notice)) {
    // The server no longer offers the update that was waiting.
    if (kept?.script !== notice.script) dropNote(ENTRY)
    return 'up to date'
  }
  if (kept?.script === notice.script) {
    if (!mayTry(kept, rollbackRetry)) return 'up to date'
    // The server may have offered another build in the meantime, so this one is chosen again.
    await chooseBuild(notice.script)
    return 'installed'
  }
  onStatus('downloading')
  await renewWorker()
  await download(notice, onProgress)
  await chooseBuild(notice.script)
  hasFailed = false
  keep({
    script: notice.script,
    mandatory: notice.mandatory === true,
    tries: 0,
    triedAt: 0,
    state: 'waiting',
  })
  return 'installed'
}

/** The search of which the driver hears. If he signs out while an update loads, another one begins. */
let heard: SyncOptions | undefined

/**
 * Looks for a newer build. If that fails, it tries again later, but without a word: the driver may be on a trip by then, and
 * the next start runs the new build anyway.
 */
async function search(options: SyncOptions, repeats = 0): Promise<void> {
  const { onStatus, onProgress } = options
  const tell = (status: SyncStatus) => heard === options && onStatus(status)
  tell('checking')
  const status = await findUpdate({
    ...options,
    onStatus: tell,
    onProgress: progress => heard === options && onProgress?.(progress),
  }).catch((error): SyncStatus => {
    console.log('Script update', error)
    return 'failed'
  })
  tell(status)
  if (heard === options) heard = undefined
  stopWaiting()
  if (status !== 'failed' || isSidelined()) return
  stopWaiting = tryLater(() => search(options, repeats + 1), pauseBeforeFetch(repeats))
}

function restartFor(update: Kept): void {
  keep({ ...update, tries: update.tries + 1, triedAt: Date.now(), state: 'waiting' })
  restartApp()
}

/**
 * Updates the application's script between releases. The service worker starts the same build until a signed notice names
 * another one. That build is then loaded, the driver is told, and a restart starts it.
 */
export const scriptUpdater = {
  /** The latest update on this phone, whether it runs or waits for a restart. `undefined` if there never was one. */
  async getLatestUpdate(): Promise<LatestUpdate | undefined> {
    const update = read()
    if (!update) return undefined
    return { pending: isPending(update), failed: hasFailed, mandatory: update.mandatory }
  },

  /** Restarts to start the latest update, unless it has failed too often or only a short time ago. */
  async installNow(rollbackRetry: RollbackRetry): Promise<void> {
    const update = read()
    if (!update || !mayTry(update, rollbackRetry)) return
    await untilFree()
    restartFor(update)
  },

  /** Call this when the application has started well. Without it, the update counts as failed at the next start. */
  async confirmStart(): Promise<void> {
    const update = read()
    if (update && isRunning(update)) keep({ ...update, state: 'good' })
  },

  /** Looks for a newer build and loads it. The last status is 'up to date', 'installed' or 'failed'. */
  sync(options: SyncOptions): Promise<void> {
    heard = options
    return search(options)
  },

  /** Restarts the application's script: always, or only when an update waits for it. */
  async restart(onlyIfPending = false): Promise<void> {
    const update = read()
    if (update && isPending(update)) restartFor(update)
    else if (!onlyIfPending) restartApp()
  },
}
