import { expect } from 'vitest'

/** For tests: a service whose answers come when the test gives them, in any order. */
export function heldAnswers<Answer>() {
  const waiting: ((answer: Answer) => void)[] = []
  return {
    ask: () => new Promise<Answer>(resolve => waiting.push(resolve)),
    /** Waits for the question with this number, counted from 0, and answers it. */
    async give(question: number, answer: Answer): Promise<void> {
      await expect.poll(() => waiting.length).toBeGreaterThan(question)
      waiting[question]?.(answer)
      // What the answer would change is on the screen after two frames.
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    },
  }
}
