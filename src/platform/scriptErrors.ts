type Listener = (error: unknown, isFatal: boolean) => void

const listeners = new Set<Listener>()

/** Reports an error that was caught, so that the work goes on but the operators still learn of it. */
export function reportCaughtError(error: unknown): void {
  for (const listener of listeners) listener(error, false)
}

/**
 * Calls back for each error that no code has caught, and for those passed to `reportCaughtError`. Only an error that
 * was thrown and not caught is fatal; a rejected promise is not. Returns a function that stops it.
 */
export function followScriptErrors(listener: Listener): () => void {
  const follow = new AbortController()
  const { signal } = follow
  // An event without an error is a notice of the browser itself, for example that a layout took two rounds.
  window.addEventListener('error', ({ error }) => error && listener(error, true), { signal })
  window.addEventListener('unhandledrejection', ({ reason }) => listener(reason, false), { signal })
  listeners.add(listener)
  return () => {
    follow.abort()
    listeners.delete(listener)
  }
}
