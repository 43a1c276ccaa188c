const files = new Map<string, HTMLAudioElement>()

/**
 * The player of one of the application's sounds. It is made once and keeps what it has loaded: asked for ahead, a sound
 * starts at once however slow the line is by then.
 */
export function soundFile(name: string): HTMLAudioElement {
  const kept = files.get(name)
  // After a failure the next player loads it anew.
  if (kept && !kept.error) return kept
  const player = new Audio(new URL(`sounds/${name}`, document.baseURI).href)
  player.preload = 'auto'
  files.set(name, player)
  return player
}

/** Calls back once, at the first touch that lets the page make sounds; scrolling does not. Returns the release. */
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
