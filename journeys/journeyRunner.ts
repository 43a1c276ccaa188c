import { type RunnerTestCase, TestRunner } from 'vitest'

declare module 'vitest' {
  interface TestContext {
    /** Ends a test that would not end by itself. */
    giveUp(reason: Error): void
  }
}

export default class JourneyRunner extends TestRunner {
  runTask(test: RunnerTestCase): Promise<void> {
    return new Promise((resolve, reject) => {
      test.context.giveUp = reject
      Promise.resolve(TestRunner.getTestFn(test)()).then(resolve, reject)
    })
  }
}
