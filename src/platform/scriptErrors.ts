type Listener = (error: unknown, isFatal: boolean) => void

const listeners = new Set<Listener>()

/** For an error that was caught, so that work goes on, and that the operators are to hear of all the same. */
export function reportCaughtError(error: unknown): void {
  for (const listener of listeners) listener(error, false)
}

/**
 * Calls back for each error that no part of the script caught: one thrown is fatal, a promise that nobody waited for
 * is not. Returns the function that ends it.
 */
export function followScriptErrors(listener: Listener): () => void {
  const follow = new AbortController()
  const { signal } = follow
  // Without an error it is the browser's own notice, such as of a layout that took two rounds.
  window.addEventListener('error', ({ error }) => error && listener(error, true), { signal })
  window.addEventListener('unhandledrejection', ({ reason }) => listener(reason, false), { signal })
  listeners.add(listener)
  return () => {
    follow.abort()
    listeners.delete(listener)
  }
}
