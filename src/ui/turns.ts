import { useEffect, useState } from 'react'
import { rememberAsker } from '#/core/navigation/asker'
import { watchCalls, whenReachable } from '#/platform/reachability'

export type Turns = ReturnType<typeof createTurns>

/**
 * Keeps track of the calls that a screen or list makes to the server. Only the latest one counts. If it got no answer, it
 * is repeated once the server can be reached. If the server has refused it, it is not repeated until the driver asks for
 * that.
 */
export function createTurns() {
  let latest = 0
  let isOpen = false
  let stopWaiting = () => {}

  return {
    /**
     * Call this when the screen opens. Returns a function to be called when it closes; later replies are then ignored.
     */
    open() {
      isOpen = true
      return () => {
        isOpen = false
        latest++
        stopWaiting()
      }
    },

    next(askAgain: () => void) {
      stopWaiting()
      const turn = ++latest
      const hasLostCall = watchCalls()
      const forAsker = rememberAsker()
      const isLatest = () => turn === latest
      return {
        isLatest,
        /** Call this when the call has failed. Returns whether it was the latest one, so that the failure matters. */
        hasFailed(): boolean {
          if (!isLatest()) return false
          stopWaiting()
          if (isOpen && hasLostCall()) stopWaiting = whenReachable(() => forAsker(askAgain, true))
          return true
        },
      }
    },
  }
}

/** Keeps track of the calls of a screen while it is open. */
export function useTurns(): Turns {
  const [turns] = useState(createTurns)
  useEffect(() => turns.open(), [turns])
  return turns
}
