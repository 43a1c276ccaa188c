/** Milliseconds between two looks at the clock. */
const LOOK = 1000
/** A page that could not look for so long was not merely busy. */
const SHORTEST_SLEEP = 10_000
/** What happened during a sleep is told to the page only in the moments after it. */
const AFTERMATH = 3000

/**
 * Follows the sleeps of the page: the browser says when it thaws one, and the clock shows that the whole phone slept.
 * `onWake` hears of the end of each.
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
