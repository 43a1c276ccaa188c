import { expect, test, vi } from 'vitest'
import { keepScreenOn } from './wakeLock'

test('the screen is kept on, also after a return to the page and after a refusal, until it is released', async () => {
  const locks: { released: boolean }[] = []
  const request = vi.spyOn(navigator.wakeLock, 'request').mockImplementation(async () => {
    const lock = { released: false, release: () => Object.assign(lock, { released: true }) }
    locks.push(lock)
    return lock as unknown as WakeLockSentinel
  })
  const heldAfter = async (type: string) => {
    document.dispatchEvent(new Event(type))
    await new Promise(resolve => setTimeout(resolve))
    return locks.filter(({ released }) => !released).length
  }

  request.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  const end = keepScreenOn()
  expect(await heldAfter('nothing')).toBe(0)
  expect(await heldAfter('pointerup')).toBe(1)
  expect(await heldAfter('pointerup')).toBe(1)
  for (const lock of locks) lock.released = true
  expect(await heldAfter('visibilitychange')).toBe(1)
  end()
  expect(await heldAfter('visibilitychange')).toBe(0)
})
