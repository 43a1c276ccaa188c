import type { Store } from 'redux'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { type Action, RESTORE_SLICES } from './actions'
import type { State } from './rootReducer'

const ENTRY = 'session'

/** Milliseconds that a change waits for others, so that one position report costs one save. */
const GATHERING = 100

type Saved = Partial<Pick<State, 'session' | 'trip'>>

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The stored slice, overlaid with what was written while it was being read; nothing when none is stored. */
function merge<Slice extends object>(stored: unknown, first: Slice, now: Slice): Slice | undefined {
  if (!isRecord(stored)) return undefined
  const written = Object.entries(now).filter(([key, value]) => first[key as keyof Slice] !== value)
  return { ...stored, ...Object.fromEntries(written) } as Slice
}

/**
 * Restores the saved slices once, and saves them after each change from then on.
 * Nothing is read or saved before somebody asks for `restored`.
 */
export function createPersistor(store: Store<State, Action>, read = readSealed, write = writeSealed) {
  let restored: Promise<void> | undefined
  let saved: Saved = {}
  let saving = Promise.resolve()
  let timer: ReturnType<typeof setTimeout> | undefined

  async function save() {
    const { session, trip } = store.getState()
    if (session === saved.session && trip === saved.trip) return
    const before = saved
    saved = { session, trip }
    try {
      await write(ENTRY, saved)
    } catch (error) {
      saved = before
      console.error('The session could not be saved', error)
    }
  }

  /** Saves what is not saved yet. One save follows another, so that an older state never replaces a newer one. */
  function flush(): Promise<void> {
    clearTimeout(timer)
    timer = undefined
    if (restored) saving = saving.then(save)
    return saving
  }

  function gather() {
    // The browser slows the clock of a hidden page down to as little as one tick a minute.
    if (document.hidden) flush()
    else timer ??= setTimeout(flush, GATHERING)
  }

  async function restore() {
    const first = store.getState()
    const stored = await read(ENTRY).catch(() => undefined)
    const slices: { session?: unknown; trip?: unknown } = isRecord(stored) ? stored : {}
    const now = store.getState()
    store.dispatch({
      type: RESTORE_SLICES,
      payload: {
        session: merge(slices.session, first.session, now.session),
        trip: merge(slices.trip, first.trip, now.trip),
      },
    })
    store.subscribe(gather)
    document.addEventListener('visibilitychange', flush)
    window.addEventListener('pagehide', flush)
    gather()
  }

  return {
    /** Settles once the saved slices are back, or known to be missing. */
    get restored(): Promise<void> {
      restored ??= saving = restore()
      return restored
    },
    flush,
  }
}
