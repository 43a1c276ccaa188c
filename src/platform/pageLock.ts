import { onExit } from './application'
import { keepNote } from './siteNotes'
import { readTabNote, writeTabNote } from './tabNotes'
import { WHO_WORKS } from './workerWords'

/**
 * A phone runs an application once; a browser opens as many pages of it as it is asked to. So one page holds a lock and
 * works. No page waits in line for that lock, or it would slip in while the working one reloads.
 */
const LOCK = 'application'

/** Names the page that got the lock last. Unlike the lock itself, it can be read without waiting. */
const HOLDER = 'working page'
/** Names the page that this tab showed before. Noted only as that page ends, so that a copied tab does not inherit it. */
const PREDECESSOR = 'previous page'

/** Milliseconds that the holder has to answer. One that does not is frozen. */
const PATIENCE = 3000

type Word = 'who works' | 'I work' | 'hand over'

const self = String(Math.random())

let channel: BroadcastChannel | undefined
let release: (() => void) | undefined
let hasHeldLock = false
let hasStopped = false

const say = (word: Word) => channel?.postMessage(word)

/** Whether another page has got the lock since. A page that thaws knows it here before the browser tells it. */
export const isSuperseded = (): boolean => hasHeldLock && (localStorage.getItem(HOLDER) ?? self) !== self

/** Whether this page must write and send nothing. Once it has stopped, only a reload lets it work again. */
export const isSidelined = (): boolean => hasStopped || isSuperseded()

/** Tells whether the lock was granted. `onStolen` hears when another page takes it by force. */
function requestLock(options: LockOptions, onStolen?: () => void): Promise<boolean> {
  return new Promise(resolve => {
    let isGranted = false
    const hold = (lock: Lock | null) =>
      new Promise<void>(letGo => {
        if (!lock) {
          resolve(false)
          return letGo()
        }
        isGranted = hasHeldLock = true
        release = letGo
        keepNote(HOLDER, self)
        resolve(true)
      })
    navigator.locks.request(LOCK, options, hold).catch(() => (isGranted ? onStolen?.() : resolve(false)))
  })
}

/** The locks of all pages. Browsers have none on pages from plain http, and give none where they keep no data of sites. */
export const readLocks = async (): Promise<LockManagerSnapshot | undefined> =>
  navigator.locks?.query().catch(() => undefined)

/** Holds a lock of this name, by which other pages see that this one lives. Returns the release. */
export function holdLock(name: string): () => void {
  let letGo = () => {}
  const end = new Promise<void>(resolve => {
    letGo = resolve
  })
  // Where the browser gives no locks, no other page asks for this one.
  navigator.locks?.request(name, () => end).catch(() => {})
  return letGo
}

type Work = {
  /** Begins to save what is unsaved, and settles when that is done. */
  save(): Promise<void>
  /** Another page works, from the start or from now on. Called at most once. */
  onSidelined(): void
}

/** Tells whether this page is the one that works. */
export async function claimWork({ save, onSidelined }: Work): Promise<boolean> {
  // Nothing is stored there that two pages could share.
  if (!(await readLocks())) return true

  function stop(): void {
    if (hasStopped) return
    hasStopped = true
    onSidelined()
  }

  const saveAndRelease = () => save().finally(() => release?.())

  let isWorking = true
  const refusal = new AbortController()
  channel = new BroadcastChannel(LOCK)
  channel.onmessage = ({ data }: MessageEvent<Word>) => {
    if (data === 'I work') refusal.abort()
    if (!hasHeldLock || isSidelined()) return
    if (data === 'who works' && isWorking) say('I work')
    if (data === 'hand over') {
      saveAndRelease()
      stop()
    }
  }
  onExit(() => {
    isWorking = false
    if (!hasStopped) saveAndRelease()
  })

  navigator.serviceWorker?.addEventListener('message', ({ data, ports }) => {
    // Before it has got the lock or been refused, nobody knows.
    const isDecided = hasHeldLock || hasStopped
    if (data === WHO_WORKS && isDecided) ports[0]?.postMessage(isWorking && !isSidelined())
  })

  // The browser may take a moment to free the lock of the page that a reload has ended.
  const predecessor = readTabNote(PREDECESSOR)
  const isOwnLock = predecessor !== null && predecessor === localStorage.getItem(HOLDER)
  writeTabNote(PREDECESSOR, null)
  window.addEventListener('pagehide', () => {
    writeTabNote(PREDECESSOR, hasHeldLock ? self : (predecessor ?? ''))
  })

  /** The holder may be a page that has just been closed: one that lives says so. */
  function outwaitHolder(): Promise<boolean> {
    const signal = AbortSignal.any([refusal.signal, AbortSignal.timeout(PATIENCE)])
    const claim = requestLock({ signal }, stop)
    say('who works')
    return claim
  }

  // The first try has no time limit, so that a busy phone never mistakes its own slowness for another page.
  const isGranted =
    (await requestLock(isOwnLock ? { steal: true } : { ifAvailable: true }, stop)) || (await outwaitHolder())
  if (!isGranted) stop()
  return isGranted
}

/** Has the working page save and stop, and takes its lock. Reload then: what this page has read is out of date. */
export async function takeOverWork(): Promise<void> {
  const claim = requestLock({ signal: AbortSignal.timeout(PATIENCE) })
  say('hand over')
  if (!(await claim)) await requestLock({ steal: true })
}
