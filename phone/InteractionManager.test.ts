/*
 * Moves fake timers forward to check when `InteractionManager` lets a task run.
 */
import { InteractionManager } from 'react-native'
import { expect, test, vi } from 'vitest'

test('a task waits until all transitions have ended, and can be cancelled', async () => {
  vi.useFakeTimers()
  const work = vi.fn()
  const unwanted = vi.fn()
  InteractionManager.runAfterInteractions(work)
  InteractionManager.runAfterInteractions(unwanted).cancel()
  // The transitions begin after the tasks were handed in, yet still hold them back, because a task
  // does not run at once.
  const [first, second] = [
    InteractionManager.createInteractionHandle(),
    InteractionManager.createInteractionHandle(),
  ]
  await vi.runAllTimersAsync()
  InteractionManager.clearInteractionHandle(first)
  await vi.runAllTimersAsync()
  // One of two transitions is still running here.
  expect(work).not.toHaveBeenCalled()
  InteractionManager.clearInteractionHandle(second)
  await vi.runAllTimersAsync()
  expect(work).toHaveBeenCalledTimes(1)
  expect(unwanted).not.toHaveBeenCalled()
  vi.useRealTimers()
})
