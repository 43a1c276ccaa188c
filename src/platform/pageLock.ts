import { onExit } from './application'
import { keepNote } from './siteNotes'
import { readTabNote, writeTabNote } from './tabNotes'
import { WHO_WORKS } from './workerWords'

/**
 * A browser can open several pages of the application, but only one may work. That page holds this lock. Other pages do
 * not queue for the lock, or one of them would get it while the working page reloads.
 */
const LOCK = 'application'

/** The note with the id of the page that got the lock last. Unlike the lock itself, it can be read without waiting. */
const HOLDER = 'working page'
/**
 * The note with the id of the page that this tab showed before. It is written only when that page ends, so that a
 * duplicated tab does not get it.
 */
const PREDECESSOR = 'previous page'

/** Milliseconds that the page with the lock has to answer. If it does not, it is frozen. */
const PATIENCE = 3000

type Word = 'who works' | 'I work' | 'hand over'

const self = String(Math.random())

let channel: BroadcastChannel | undefined
let release: (() => void) | undefined
let hasHeldLock = false
let hasStopped = false
let onVisit = () => {}

const say = (word: Word) => channel?.postMessage(word)

/** Whether another page has got the lock since. A page that was frozen learns it here before the browser tells it. */
export const isSuperseded = (): boolean => hasHeldLock && (localStorage.getItem(HOLDER) ?? self) !== self

/** Whether this page must write and send nothing. Once it has stopped, only a reload lets it work again. */
export const isSidelined = (): boolean => hasStopped || isSuperseded()

/** Calls back each time that another page has opened and finds that this one works. */
export function followVisits(listener: () => void): void {
  onVisit = listener
}

/** Resolves with whether this page got the lock. `onStolen` is called if another page takes the lock by force. */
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

/**
 * The locks of all pages. `undefined` if the browser has no locks: on plain http, or where it stores no data for sites.
 */
export const readLocks = async (): Promise<LockManagerSnapshot | undefined> =>
  navigator.locks?.query().catch(() => undefined)

/**
 * Holds a lock of this name, which shows other pages that this one is still open. Returns a function that releases it.
 */
export function holdLock(name: string): () => void {
  let letGo = () => {}
  const end = new Promise<void>(resolve => {
    letGo = resolve
  })
  // If the browser has no locks, other pages cannot look for this one either.
  navigator.locks?.request(name, () => end).catch(() => {})
  return letGo
}

type Work = {
  /** Saves all that is unsaved. */
  save(): Promise<void>
  /** Called at most once: another page works already, or has taken over. */
  onSidelined(): void
}

/** Tries to make this page the one that works, and resolves with whether it is. */
export async function claimWork({ save, onSidelined }: Work): Promise<boolean> {
  // A page that the browser has kept for going back to it has lost its lock, and all that it knows may be out of date.
  window.addEventListener('pageshow', ({ persisted }) => persisted && location.reload())

  // Where the browser has no locks, the driver's data is not stored either, so two pages cannot get in each other's
  // way.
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
    if (data === 'who works' && isWorking) {
      say('I work')
      onVisit()
    }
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
    // Do not answer before it is known whether this page gets the lock.
    const isDecided = hasHeldLock || hasStopped
    if (data === WHO_WORKS && isDecided) ports[0]?.postMessage(isWorking && !isSidelined())
  })

  // After a reload, the lock may still belong to the page that this tab showed before. Then this page takes it by force.
  const predecessor = readTabNote(PREDECESSOR)
  const isOwnLock = predecessor !== null && predecessor === localStorage.getItem(HOLDER)
  writeTabNote(PREDECESSOR, null)
  window.addEventListener('pagehide', () => {
    writeTabNote(PREDECESSOR, hasHeldLock ? self : (predecessor ?? ''))
  })

  /**
   * Waits for the lock for a moment, because the page that holds it may just have been closed. If that page is still
   * open, it answers, and that ends the wait.
   */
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

/**
 * Tells the working page to save and stop, and takes its lock. The caller must then reload, because the data in this page
 * is out of date.
 */
export async function takeOverWork(): Promise<void> {
  const claim = requestLock({ signal: AbortSignal.timeout(PATIENCE) })
  say('hand over')
  if (!(await claim)) await requestLock({ steal: true })
}
