const files = new Map<string, HTMLAudioElement>()

/**
 * The player for one of the application's sounds. Each player is made once and keeps the loaded sound. Call this ahead of
 * time, and the sound later starts at once even on a slow connection.
 */
export function soundFile(name: string): HTMLAudioElement {
  const kept = files.get(name)
  // A player that failed to load is replaced, so that the sound is loaded again.
  if (kept && !kept.error) return kept
  const player = new Audio(new URL(`sounds/${name}`, document.baseURI).href)
  player.preload = 'auto'
  files.set(name, player)
  return player
}

/**
 * Calls back once, at the next tap or key press. From then on the browser lets the page play sounds; scrolling is not
 * enough for that. Returns a function that unsubscribes.
 */
export function onNextTouch(listener: () => void): () => void {
  const listening = new AbortController()
  const hear = () => {
    listening.abort()
    listener()
  }
  for (const type of ['pointerup', 'keydown'])
    window.addEventListener(type, hear, { capture: true, signal: listening.signal })
  return () => listening.abort()
}
