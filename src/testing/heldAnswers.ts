import { expect } from 'vitest'
import { frames } from './waitFor'

/** For tests: a service that answers when the test says so, in any order. */
export function heldAnswers<Answer>() {
  const waiting: ((answer: Answer) => void)[] = []
  return {
    ask: () => new Promise<Answer>(resolve => waiting.push(resolve)),
    /** Waits for the question with this number, beginning at 0, and answers it. */
    async give(question: number, answer: Answer): Promise<void> {
      await expect.poll(() => waiting.length).toBeGreaterThan(question)
      waiting[question]?.(answer)
      await frames()
    },
  }
}
