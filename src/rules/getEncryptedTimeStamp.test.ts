import { expect, test, vi } from 'vitest'
import { getEncryptedTimeStamp } from './getEncryptedTimeStamp'

test('the value carries the time in two parts, the later one first, between random digits', () => {
  vi.useFakeTimers({ now: 1_785_000_123_456 })
  const values = [getEncryptedTimeStamp(), getEncryptedTimeStamp()]
  vi.useRealTimers()

  const times = values.map(value => {
    expect(value).toMatch(/^[1-9]\d{8}\d{7}[1-9]\d{8}\d{6}[1-9]\d{8}$/)
    return value.slice(25, 31) + value.slice(9, 16)
  })
  expect(times).toEqual(Array(2).fill(String(1_785_000_123_456 * 3)))
  expect(values[0]).not.toBe(values[1])
})
