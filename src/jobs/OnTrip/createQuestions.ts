import { watchCalls, whenReachable } from '#/platform/reachability'

/**
 * Asks for what a job's own record does not tell. Each question is sent once. If no answer came, it is repeated until
 * there is one. If the server has refused it, it may be asked again at the next occasion.
 */
export function createQuestions() {
  /** For each question by its name, the function that ends the wait for its next try. */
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
