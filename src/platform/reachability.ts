import { steadyTime } from './phoneClock'

export type Reachability = {
  isConnected: boolean
  /** Null while it is not known whether the internet can be reached. */
  isInternetReachable: boolean | null
  /** "wifi", "cellular", "none", "unknown" … */
  type: string
}

/** Milliseconds. */
const RETRY_DELAY = 5000
const LONGEST_CHECK = 10_000
/** Between two questions to a server that the phone reaches and that does not answer. */
const BETWEEN_QUESTIONS = 30_000
const FIRST_PAUSE = 3000
/** Of a call whose answer may never be told, as when the session ends meanwhile. */
const LONGEST_CALL = 60_000

const connection = (navigator as Navigator & { connection?: EventTarget & { type?: string } }).connection

const listeners = new Set<(state: Reachability) => void>()

/** What the last check found. The browser itself only knows whether there is a network, not where it leads. */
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

/** Any answer of the application's own server proves the way; its status does not matter. */
async function reach(signal: AbortSignal): Promise<boolean | null> {
  const limit = AbortSignal.timeout(LONGEST_CHECK)
  try {
    await fetch(location.origin, {
      method: 'HEAD',
      cache: 'no-store',
      signal: AbortSignal.any([signal, limit]),
    })
    return true
  } catch {
    return limit.aborted ? null : false
  }
}

/** Checks the way anew after each change of the network, and goes on while there is none. */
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

/** The state as it is known now: nothing is sent, so each server call can ask first. */
export async function fetchReachability(): Promise<Reachability> {
  return now()
}

/** Reports the state once it is known, and at each change. Returns the function that ends it. */
export function followReachability(listener: (state: Reachability) => void): () => void {
  listeners.add(listener)
  if (listeners.size === 1) startLooking()
  look()
  return () => {
    if (listeners.delete(listener) && listeners.size === 0) stopLooking()
  }
}

/**
 * For what could not be asked: acts once the server may answer, that is as soon as the way to it is back, or after a
 * pause where there was a way all the time. Returns the function that gives it up.
 */
export function whenReachable(act: () => void): () => void {
  let wasCutOff = now().isInternetReachable === false
  let pause: ReturnType<typeof setTimeout> | undefined
  function stop(): void {
    clearTimeout(pause)
    unfollow()
  }
  function goOn(): void {
    stop()
    act()
  }
  const unfollow = followReachability(({ isInternetReachable }) => {
    if (!isInternetReachable) {
      wasCutOff = true
      clearTimeout(pause)
    } else if (wasCutOff) goOn()
    else pause ??= setTimeout(goOn, BETWEEN_QUESTIONS)
  })
  return stop
}

/**
 * For a question that comes by itself: asks at once, and without a network when there is one again, for each try would only
 * tell the driver once more that there is none. Returns the function that gives it up.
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

/** The same after a pause, for a question that is repeated until it is answered. */
export function tryLater(ask: () => void, pause: number): () => void {
  let stop = () => clearTimeout(timer)
  const timer = setTimeout(() => {
    stop = onceOnline(ask)
  }, pause)
  return () => stop()
}

/**
 * Milliseconds before a question that has failed is repeated, by how often it has been already. What the server refuses
 * it may refuse for ever, so each pause is longer than the last, up to half a minute.
 */
export const pauseBefore = (repeats: number): number =>
  Math.min(FIRST_PAUSE * 2 ** repeats, BETWEEN_QUESTIONS)

/** For what every position of the phone would ask or tell anew: one call at a time, and a pause after each that failed. */
export function createTurn() {
  /** From when on the next call may go out. */
  let next = 0
  let repeats = 0

  function free(): void {
    next = 0
  }

  return {
    /** False while a call is on its way, or waits to be repeated. */
    take(): boolean {
      const time = steadyTime()
      if (time < next) return false
      next = time + LONGEST_CALL
      return true
    },
    succeed(): void {
      repeats = 0
      free()
    },
    /** Without a way to the server the next call waits until there is one. */
    fail(): void {
      const isCutOff = now().isInternetReachable === false
      next = isCutOff ? Number.POSITIVE_INFINITY : steadyTime() + pauseBefore(repeats++)
      if (isCutOff) whenReachable(free)
    },
  }
}

let lostCalls = 0

/** The platform was asked something, and its answer has not come. */
export function noteLostCall(): void {
  lostCalls++
}

/** Watches all questions to the platform. The function tells whether one has been without an answer since. */
export function watchCalls(): () => boolean {
  const before = lostCalls
  return () => lostCalls > before
}
