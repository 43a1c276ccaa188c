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
