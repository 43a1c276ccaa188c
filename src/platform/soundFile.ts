const players = new Map<string, HTMLAudioElement>()

/**
 * Chromium lets a page play any sound once the driver has touched it. Safari wants more: each player must itself have
 * been loaded or started in a touch.
 */
const isEachLocked = !/Chrome\//.test(navigator.userAgent)

/**
 * Calls back once, at the next tap or key press. From then on the browser lets the page play sounds; scrolling is not
 * enough for that. Returns a function that unsubscribes.
 */
export function onNextTouch(listener: () => void): () => void {
  const listening = new AbortController()
  const hear = () => {
    // The end of a scroll is an event, too. Only the browser knows what it takes for an act of the driver.
    if (!navigator.userActivation.isActive) return
    listening.abort()
    listener()
  }
  // In these Safari lets a page play.
  for (const type of ['touchend', 'click', 'keydown'])
    window.addEventListener(type, hear, { capture: true, passive: true, signal: listening.signal })
  return () => listening.abort()
}

/**
 * The player for one of the application's sounds. Each player is made once and keeps the loaded sound. Call this ahead of
 * time, and the sound later starts at once even on a slow connection.
 */
export function soundFile(name: string): HTMLAudioElement {
  const kept = players.get(name)
  // The sound has failed to load. The player stays, because a new one would have to wait for a touch.
  if (kept?.error) kept.load()
  if (kept) return kept
  const player = new Audio(new URL(`sounds/${name}`, document.baseURI).href)
  player.preload = 'auto'
  players.set(name, player)
  if (isEachLocked) onNextTouch(() => player.paused && player.load())
  return player
}

/**
 * Call this at the start for each sound that may have to play without a touch. The driver may touch the screen only once
 * before he waits for a request.
 */
export function expectSound(name: string): void {
  if (isEachLocked) soundFile(name)
}
