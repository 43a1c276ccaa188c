import { useEffect, useState } from 'react'
import { watchCalls, whenReachable } from '#/platform/reachability'
import { rememberAsker } from './dialogs/createLayer'

export type Turns = ReturnType<typeof createTurns>

/**
 * Orders the questions of one screen or list to the server: only the latest counts, and one that got no answer is asked
 * again once the server can be reached. What the server has refused stays refused until the driver asks again.
 */
export function createTurns() {
  let latest = 0
  let isOpen = false
  let stopWaiting = () => {}

  return {
    /** To be called as the screen opens. Returns the function for its end: no answer counts any more. */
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
        /** To be called when the question has failed. Tells whether it still counts. */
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

/** Those of a screen, for as long as it is open. */
export function useTurns(): Turns {
  const [turns] = useState(createTurns)
  useEffect(() => turns.open(), [turns])
  return turns
}
