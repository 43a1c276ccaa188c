/*
 * Checks that `onDemand` repeats a failed load: the loader rejects twice, then delivers a
 * component, and a spinner shows meanwhile.
 */
import { Text } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { onDemand } from './onDemand'

afterEach(() => vi.useRealTimers())

test('a screen opened without a connection shows as soon as there is one', async () => {
  // Fakes `setTimeout` alone, so the pauses between attempts pass without real waiting.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const load = vi.fn(async () => ({ name }: { name: string }) => <Text>{`Hello ${name}`}</Text>)
  load
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const Screen = onDemand(load)

  await render(<Screen name="Ada" />)
  expect(page.getByRole('progressbar').query()).not.toBeNull()
  // These 4000 ms must cover both pauses, since the third attempt is the first to succeed.
  await vi.advanceTimersByTimeAsync(4000)
  vi.useRealTimers()
  await expect.element(page.getByText('Hello Ada')).toBeVisible()
  expect(load).toHaveBeenCalledTimes(3)
})
