type Listener = (error: unknown, isFatal: boolean) => void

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
  return () => follow.abort()
}
