import { AppState } from 'react-native'
import type { Store } from 'redux'
import { onLeave } from '#/platform/application'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { type Action, RESTORE_SLICES } from './actions'
import { nameNotes } from './jobNames'
import { placePayments } from './olderPayments'
import type { State } from './rootReducer'

const ENTRY = 'session'

/** Milliseconds that a change waits for others, so that one position report costs one save. */
const GATHERING = 100

type Saved = Partial<Pick<State, 'session' | 'trip'>>

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Readers count on a list or a record wherever the initial slice has one. */
function canReplace(initial: unknown, stored: unknown): boolean {
  if (Array.isArray(initial)) return Array.isArray(stored)
  return !isRecord(initial) || isRecord(stored)
}

/**
 * The initial slice, overlaid key by key with the stored one, which an older version may have written, and then with what
 * was written while it was being read. Nothing when none is stored.
 */
function merge<Slice extends object>(stored: unknown, first: Slice, now: Slice): Slice | undefined {
  if (!isRecord(stored)) return undefined
  const kept = Object.entries(stored).filter(([key, value]) => canReplace(first[key as keyof Slice], value))
  const written = Object.entries(now).filter(([key, value]) => first[key as keyof Slice] !== value)
  return { ...first, ...Object.fromEntries([...kept, ...written]) }
}

/**
 * Restores the saved slices once, and saves them after each change from then on.
 * Nothing is read or saved before somebody asks for `restored`.
 */
export function createPersistor(store: Store<State, Action>, read = readSealed, write = writeSealed) {
  let restored: Promise<void> | undefined
  /** What the storage holds or is about to; nothing before the restore has ended. */
  let saved: Saved | undefined
  let saving = Promise.resolve()
  let isGathering = false
  let tellOfFailure = () => {}

  async function save(slices: Saved, asChange: boolean): Promise<void> {
    try {
      await write(ENTRY, slices, { asChange })
    } catch (error) {
      saved = {}
      console.warn('The session could not be saved', error)
      tellOfFailure()
    }
  }

  /** Saves what is not saved yet, at once: a page that ends leaves no time to wait for an earlier save. */
  function flush(): Promise<void> {
    isGathering = false
    const { session, trip } = store.getState()
    if (!saved || (session === saved.session && trip === saved.trip)) return saving
    // Changes leave the past in the storage, where a driver's token and a finished job's road must not stay.
    const hasForgotten =
      session.token !== saved.session?.token || trip.tripPath.length < (saved.trip?.tripPath.length ?? 0)
    saved = { session, trip }
    saving = save(saved, !hasForgotten)
    return saving
  }

  function gather() {
    if (isGathering) return
    isGathering = true
    // The browser slows the clock of a hidden page down to as little as one tick a minute.
    if (AppState.currentState === 'background') queueMicrotask(flush)
    else setTimeout(flush, GATHERING)
  }

  async function restore() {
    const first = store.getState()
    const stored = await read(ENTRY).catch(() => undefined)
    const slices: { session?: unknown; trip?: unknown } = isRecord(stored) ? stored : {}
    const now = store.getState()
    store.dispatch({
      type: RESTORE_SLICES,
      payload: {
        session: merge(placePayments(slices.session), first.session, now.session),
        trip: merge(isRecord(slices.trip) ? nameNotes(slices.trip) : undefined, first.trip, now.trip),
      },
    })
    saved = {}
    store.subscribe(gather)
    AppState.addEventListener('change', flush)
    onLeave(flush)
    gather()
  }

  return {
    /** Calls back once, when the phone does not keep what the driver needs after a reload. */
    onFailure(listener: () => void): void {
      tellOfFailure = () => {
        tellOfFailure = () => {}
        listener()
      }
    },
    /** Settles once the saved slices are back, or known to be missing. */
    get restored(): Promise<void> {
      restored ??= restore()
      return restored
    },
    flush,
  }
}
