import { startBackgroundTimer } from './backgroundTimer'
import { LONGEST_PAUSE, pauseBefore } from './pauses'
import { steadyTime } from './phoneClock'

export { pauseBefore }

export type Reachability = {
  isConnected: boolean
  /** Null while it is not known whether the internet can be reached. */
  isInternetReachable: boolean | null
  /** "wifi", "cellular", "none", "unknown" … */
  type: string
}

/** Milliseconds between two checks, and for one check at most. */
const RETRY_DELAY = 5000
const LONGEST_CHECK = 10_000
/**
 * Milliseconds after which a call counts as over, even if its result is never reported, as when the session ends
 * meanwhile.
 */
const LONGEST_CALL = 60_000

const connection = (navigator as Navigator & { connection?: EventTarget & { type?: string } }).connection

const listeners = new Set<(state: Reachability) => void>()

/**
 * The result of the last check. The browser itself only knows whether there is a network, but not whether the server can
 * be reached.
 */
let isReachable: boolean | null = null
let check: AbortController | undefined
let retry: ReturnType<typeof setTimeout> | undefined

function now(): Reachability {
  if (!navigator.onLine) return { isConnected: false, isInternetReachable: false, type: 'none' }
  return { isConnected: true, isInternetReachable: isReachable, type: connection?.type ?? 'unknown' }
}

function report(): void {
  const state = now()
  for (const listener of [...listeners]) listener(state)
}

/**
 * Checks whether the application's own server can be reached. Any reply proves that, whatever its status. `null` if there
 * was none in time.
 */
async function reach(signal: AbortSignal): Promise<boolean | null> {
  const limit = AbortSignal.timeout(LONGEST_CHECK)
  try {
    await fetch(window.origin, {
      method: 'HEAD',
      cache: 'no-store',
      signal: AbortSignal.any([signal, limit]),
    })
    return true
  } catch {
    return limit.aborted ? null : false
  }
}

/** Asks the application's own server now, whatever is known of it. */
export const canReachServer = async (): Promise<boolean> =>
  (await reach(new AbortController().signal)) === true

/** Checks whether the server can be reached, after each change of the network. Repeats the check until it can. */
async function look(): Promise<void> {
  clearTimeout(retry)
  check?.abort()
  if (!navigator.onLine) return report()
  check = new AbortController()
  const { signal } = check
  const found = await reach(signal)
  if (signal.aborted) return
  isReachable = found
  report()
  if (!found) retry = setTimeout(look, RETRY_DELAY)
}

function startLooking(): void {
  for (const type of ['online', 'offline']) window.addEventListener(type, look)
  connection?.addEventListener('change', look)
}

function stopLooking(): void {
  for (const type of ['online', 'offline']) window.removeEventListener(type, look)
  connection?.removeEventListener('change', look)
  clearTimeout(retry)
  check?.abort()
  isReachable = null
}

/** The state as it is known now. Nothing is sent, so this can be called before each server call. */
export async function fetchReachability(): Promise<Reachability> {
  return now()
}

/**
 * Calls back with the state once it is known, and after each check, even if nothing has changed. Returns a function
 * that unsubscribes.
 */
export function followReachability(listener: (state: Reachability) => void): () => void {
  listeners.add(listener)
  if (listeners.size === 1) startLooking()
  look()
  return () => {
    if (listeners.delete(listener) && listeners.size === 0) stopLooking()
  }
}

/** What waits in `whenReachable`. */
const waiting = new Set<() => void>()

/** Call this when the answer to a question has come after all. Whoever waits to ask again does so at once. */
export function noteLateAnswer(): void {
  for (const goOn of [...waiting]) goOn()
}

/**
 * Use this after a failed call. It calls `act` as soon as the server can be reached again, or after a pause if it could
 * be reached all the time. Returns a function that cancels this.
 */
export function whenReachable(act: () => void): () => void {
  let wasCutOff = now().isInternetReachable === false
  let pause: ReturnType<typeof setTimeout> | undefined
  function stop(): void {
    clearTimeout(pause)
    waiting.delete(goOn)
    unfollow()
  }
  function goOn(): void {
    stop()
    act()
  }
  waiting.add(goOn)
  const unfollow = followReachability(({ isInternetReachable }) => {
    if (!isInternetReachable) {
      wasCutOff = true
      clearTimeout(pause)
    } else if (wasCutOff) goOn()
    else pause ??= setTimeout(goOn, LONGEST_PAUSE)
  })
  return stop
}

/**
 * For a call that the application makes by itself. It is made at once, or as soon as there is a network: without one,
 * each try would only tell the driver again that he is offline. Returns a function that cancels this.
 */
export function onceOnline(ask: () => void): () => void {
  const stop = () => window.removeEventListener('online', goOn)
  function goOn(): void {
    stop()
    ask()
  }
  if (navigator.onLine) ask()
  else window.addEventListener('online', goOn)
  return stop
}

/** Like `onceOnline`, but after a pause. For a call that is repeated until it gets an answer. */
export function tryLater(ask: () => void, pause: number): () => void {
  let stop = () => clearTimeout(timer)
  const timer = setTimeout(() => {
    stop = onceOnline(ask)
  }, pause)
  return () => stop()
}

/** Resolves after these milliseconds, also in the background, and not before there is a network. */
export const pause = (milliseconds: number): Promise<void> =>
  new Promise(resolve => {
    const stop = startBackgroundTimer(milliseconds, () => {
      stop()
      onceOnline(resolve)
    })
  })

/**
 * Limits a call that would otherwise be made with each new position of the phone. Only one runs at a time, and after a
 * failure there is a pause.
 */
export function createTurn() {
  /** The `steadyTime` from which the next call may be made. */
  let next = 0
  let began = 0
  let repeats = 0

  function free(): void {
    next = 0
  }

  return {
    /** Call this before the call. It returns false if one is running, or if it is too early to repeat a failed one. */
    take(): boolean {
      const time = steadyTime()
      if (time < next) return false
      began = time
      next = time + LONGEST_CALL
      return true
    },
    succeed(): void {
      repeats = 0
      free()
    },
    /**
     * If the server cannot be reached, the next call waits until it can. By default the pause counts from the beginning of
     * the failed call: if that call has hung for long, the next one may follow at once.
     */
    fail(since = began): void {
      const isCutOff = now().isInternetReachable === false
      next = isCutOff ? Number.POSITIVE_INFINITY : since + pauseBefore(repeats++)
      if (isCutOff) whenReachable(free)
    },
  }
}

let lostCalls = 0

/** Records that a call to the platform got no answer. */
export function noteLostCall(): void {
  lostCalls++
}

/** Watches all calls to the platform. The returned function tells whether any has got no answer since. */
export function watchCalls(): () => boolean {
  const before = lostCalls
  return () => lostCalls > before
}
