import { useCallback, useLayoutEffect, useRef } from 'react'

/**
 * Returns a function that never changes and always calls the latest handler. Touchables only take over a new handler a
 * moment after it has been rendered. A press in between must not call the old one, which belongs to what was shown
 * before.
 */
export function useLatest<Args extends unknown[]>(
  handler: ((...args: Args) => void) | undefined,
): (...args: Args) => void {
  const latest = useRef(handler)
  useLayoutEffect(() => {
    latest.current = handler
  })
  return useCallback((...args: Args) => latest.current?.(...args), [])
}
