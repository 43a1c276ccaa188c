import { onExit } from './application'

const onlookers = new Set<() => void>()
let announcement: ReturnType<typeof setTimeout> | undefined

// Not every browser tells that a page thaws, and where it does, the page mostly becomes visible in the same moment.
function announceReturn(): void {
  clearTimeout(announcement)
  announcement = setTimeout(() => {
    for (const listener of [...onlookers]) listener()
  })
}
document.addEventListener('resume', announceReturn)
document.addEventListener('visibilitychange', () => document.hidden || announceReturn())

/**
 * Calls back once each time that the driver comes back to the page, after a glance at another application as well as after
 * a night. Whatever may have broken unnoticed meanwhile is looked after here.
 */
export function onReturn(listener: () => void): void {
  onlookers.add(listener)
}

onExit(() => onlookers.clear())

/** Milliseconds between two checks of the clock. */
const LOOK = 1000
/**
 * If the page could not check for this long, it was asleep and not just busy. A hidden page counts as asleep, too, when
 * the browser delays its timers.
 */
const SHORTEST_SLEEP = 10_000
/** Milliseconds after a sleep in which the page may still get the events that happened during it. */
const AFTERMATH = 3000

/**
 * Calls `onWake` each time that the page wakes up: when the browser says that the page is no longer frozen, or when a gap
 * in the clock shows that the whole phone was asleep.
 */
export function followSleep(onWake: () => void) {
  let lookedAt = Date.now()
  let wokeAt = 0

  function wake(): void {
    wokeAt = lookedAt = Date.now()
    onWake()
  }

  function look(): void {
    if (Date.now() - lookedAt > SHORTEST_SLEEP) wake()
    else lookedAt = Date.now()
  }

  const timer = setInterval(look, LOOK)
  const listening = new AbortController()
  const { signal } = listening
  document.addEventListener('resume', wake, { signal })
  document.addEventListener('visibilitychange', look, { signal })

  return {
    hasJustWoken: (): boolean => Date.now() - wokeAt < AFTERMATH,
    stop(): void {
      clearInterval(timer)
      listening.abort()
    },
  }
}
