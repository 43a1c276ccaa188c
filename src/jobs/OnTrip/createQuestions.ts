import { watchCalls, whenReachable } from '#/platform/reachability'

/**
 * What a job's own record does not tell. Each thing is asked for once, and one that got no answer again until it has
 * come. What the server has refused may be asked anew at the next occasion.
 */
export function createQuestions() {
  /** By the question's name, the function that ends the waiting for its next turn. */
  const asked = new Map<string, () => void>()
  let isOver = false

  function ask(name: string, question: (onFailure: () => void) => void): void {
    if (isOver || asked.has(name)) return
    const hasLostCall = watchCalls()
    asked.set(name, () => {})
    question(() => {
      asked.delete(name)
      if (isOver || !hasLostCall()) return
      const stopWaiting = whenReachable(() => {
        asked.delete(name)
        ask(name, question)
      })
      asked.set(name, stopWaiting)
    })
  }

  return {
    ask,
    /** The job's screen closes, or the job is over. */
    stop(): void {
      isOver = true
      for (const stopWaiting of asked.values()) stopWaiting()
    },
  }
}

export type Questions = ReturnType<typeof createQuestions>
