import type { ComponentType } from 'react'
import { expect } from 'vitest'
import { Blank, mountInStack } from './stackBench'

// For the tests of what opens from the taxi's map: some screens in a stack, under the real dialogs.

/** The stack begins at a blank "Home", and has blank screens for a request, a trip and a fare. */
export async function mountStack(screens: Record<string, ComponentType<never>>): Promise<void> {
  const all = { Home: Blank, NewRequestScreen: Blank, OnTrip: Blank, FareBreakdownView: Blank, ...screens }
  await mountInStack(all)
}

/** A service whose answers come when the test gives them, in any order. */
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
