import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { Text } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { loadUrgentScreens, onDemand } from './onDemand'

afterEach(() => vi.useRealTimers())

test('a screen opened without a connection shows as soon as there is one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const load = vi.fn(async () => ({ name }: { name: string }) => <Text>{`Hello ${name}`}</Text>)
  load
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const Screen = onDemand(load)

  await render(<Screen name="Ada" />)
  expect(page.getByRole('progressbar').query()).not.toBeNull()
  await vi.advanceTimersByTimeAsync(4000)
  vi.useRealTimers()
  await expect.element(page.getByText('Hello Ada')).toBeVisible()
  expect(load).toHaveBeenCalledTimes(3)
})

test('an urgent screen that was loaded ahead opens at once', async () => {
  const load = vi.fn(async () => () => <Text>Your answer?</Text>)
  const Screen = onDemand(load, { isUrgent: true })
  loadUrgentScreens()
  await expect.poll(() => load.mock.settledResults.length).toBe(1)

  const place = document.createElement('div')
  flushSync(() => createRoot(place).render(<Screen />))
  expect(place.textContent).toBe('Your answer?')
  expect(load).toHaveBeenCalledOnce()
})

test('urgent screens inside an urgent screen are loaded ahead as well', async () => {
  loadUrgentScreens()
  const load = vi.fn(async () => () => <Text>Your home</Text>)
  onDemand(load, { isUrgent: true })
  await expect.poll(() => load.mock.calls.length).toBe(1)
})

test('the screens of a service are loaded ahead only if the driver has chosen it', () => {
  const loadOf = (...urgentFor: number[]) => {
    const load = vi.fn(async () => () => null)
    onDemand(load, { urgentFor })
    return load
  }
  const loads = [loadOf(1), loadOf(6), loadOf(6, 8)]
  const loaded = () => loads.map(load => load.mock.calls.length > 0)

  loadUrgentScreens([])
  expect(loaded()).toEqual([false, false, false])
  loadUrgentScreens([1, 8])
  expect(loaded()).toEqual([true, false, true])
})
