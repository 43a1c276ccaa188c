import { AppState } from 'react-native'
import type { Store } from 'redux'
import { isSameId } from '#/base/ids'
import { onLeave } from '#/platform/application'
import { reloadWhenFree, startOnceMore } from '#/platform/reload'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { untilLoaded } from '#/platform/untilLoaded'
import { type Action, RESTORE_SLICES } from './actions'
import { keptLines } from './chats'
import { nameNotes } from './jobNames'
import { placePayments } from './olderPayments'
import type { State } from './rootReducer'

const ENTRY = 'session'

/**
 * Milliseconds that a change waits for others. One position report makes several changes, and this saves them together.
 */
const GATHERING = 100
/** Milliseconds after which a save that has failed is repeated. */
const RETRY = 5000

type Saved = Partial<Pick<State, 'session' | 'trip'>>

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Whether a stored value can replace the initial one. Where the initial value is a list or a record, the stored one
 * must be one too, because the code relies on that.
 */
function canReplace(initial: unknown, stored: unknown): boolean {
  if (Array.isArray(initial)) return Array.isArray(stored)
  return !isRecord(initial) || isRecord(stored)
}

/**
 * Makes the restored slice: the initial values, then the stored ones in their place where they fit, and last all that
 * the application has changed while the storage was being read. This goes key by key, because an older version may have
 * stored the slice. Returns `undefined` if nothing is stored.
 */
function merge<Slice extends object>(stored: unknown, first: Slice, now: Slice): Slice | undefined {
  if (!isRecord(stored)) return undefined
  const kept = Object.entries(stored).filter(([key, value]) => canReplace(first[key as keyof Slice], value))
  const written = Object.entries(now).filter(([key, value]) => first[key as keyof Slice] !== value)
  return { ...first, ...Object.fromEntries([...kept, ...written]) }
}

/**
 * Restores the saved slices once, and from then on saves them after each change. It begins when `restored` is first
 * read.
 */
export function createPersistor(store: Store<State, Action>, read = readSealed, write = writeSealed) {
  let restored: Promise<void> | undefined
  /**
   * The slices as last saved, or as they are just being saved. Empty if nothing counts as saved, so that the next
   * `flush` saves everything. `undefined` until the stored slices have been restored.
   */
  let saved: Saved | undefined
  let saving = Promise.resolve()
  let isGathering = false
  let hasFailed = false
  let tellOfFailure = () => {}

  async function save(slices: Saved, asChange: boolean): Promise<void> {
    try {
      await write(ENTRY, slices, { asChange })
      hasFailed = false
    } catch (error) {
      saved = {}
      console.warn('The session could not be saved', error)
      // The phone may only have been about to sleep.
      if (hasFailed) tellOfFailure()
      else setTimeout(flush, RETRY)
      hasFailed = true
    }
  }

  /**
   * Saves all unsaved changes now. It does not wait for an earlier save to end, because the page may be about to close.
   */
  function flush(): Promise<void> {
    isGathering = false
    const { session, trip } = store.getState()
    if (!saved || (session === saved.session && trip === saved.trip)) return saving
    // If only the changes are written, the earlier values stay in the storage. That must not happen to an old token,
    // nor to the road of a finished job. So the whole record is written when one of these has gone.
    const hasForgotten =
      session.token !== saved.session?.token || trip.tripPath.length < (saved.trip?.tripPath.length ?? 0)
    saved = { session, trip }
    saving = save(saved, !hasForgotten)
    return saving
  }

  function gather() {
    if (isGathering) return
    isGathering = true
    // Do not use a timer in the background: the browser may delay it there by up to a minute.
    if (AppState.currentState === 'background') queueMicrotask(flush)
    else setTimeout(flush, GATHERING)
  }

  /** Puts the stored slices into the store, and from now on saves them after each change. */
  function takeOver(stored: unknown, first: State): void {
    const slices: { session?: unknown; trip?: unknown } = isRecord(stored) ? stored : {}
    const now = store.getState()
    // `placePayments` and `nameNotes` convert what older versions have stored.
    const trip = merge(isRecord(slices.trip) ? nameNotes(slices.trip) : undefined, first.trip, now.trip)
    store.dispatch({
      type: RESTORE_SLICES,
      payload: {
        session: merge(placePayments(slices.session), first.session, now.session),
        trip,
        chats: { chats: [...keptLines(trip), ...now.chats.chats] },
      },
    })
    saved = {}
    store.subscribe(gather)
    AppState.addEventListener('change', flush)
    onLeave(flush)
    gather()
  }

  /**
   * The page works without the phone's storage, which may hold a driver's session. Nothing is saved before that has been
   * read, so that the next start finds it. If nobody has signed in here by then, the page reloads to go on with it.
   */
  async function waitForStorage(first: State): Promise<void> {
    const stored = await untilLoaded(() => read(ENTRY))
    const { is_logged_in, user } = store.getState().session
    const { session } = Object(stored) as Saved
    if (!is_logged_in && session?.is_logged_in) await reloadWhenFree()
    else takeOver(is_logged_in && !isSameId(session?.user?.id, user?.id) ? undefined : stored, first)
  }

  async function restore() {
    const first = store.getState()
    try {
      takeOver(await read(ENTRY), first)
    } catch (error) {
      console.warn('The session could not be read', error)
      // If the driver has forbidden the browser to keep data, there is nothing to wait for.
      const isForbidden = Object(error).name === 'SecurityError'
      if (!isForbidden) await startOnceMore()
      tellOfFailure()
      if (!isForbidden) waitForStorage(first)
    }
  }

  return {
    /** The listener is called once if the phone keeps nothing, because the driver would lose data at a reload. */
    onFailure(listener: () => void): void {
      tellOfFailure = () => {
        tellOfFailure = () => {}
        listener()
      }
    },
    /** Resolves when the saved slices are restored, or if there are none. */
    get restored(): Promise<void> {
      restored ??= restore()
      return restored
    },
    flush,
  }
}
