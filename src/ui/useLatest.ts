import { useCallback, useLayoutEffect, useRef } from 'react'

/**
 * The handler as it was last drawn. Touchables take over a new handler a moment after it is drawn; a press that falls
 * in between must not answer what was shown before.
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
