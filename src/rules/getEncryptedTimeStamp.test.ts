import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { settleClock } from '#/core/store/jobClock'
import { clockDoubt } from '#/platform/phoneClock'
import { getEncryptedTimeStamp } from './getEncryptedTimeStamp'

const MINUTE = 60_000
const NOW = 1_785_000_123_456

beforeEach(() => {
  vi.useFakeTimers({ now: NOW })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const timeIn = (value: string) => Number(value.slice(25, 31) + value.slice(9, 16)) / 3

test('the value contains the time in two parts, the second one first, between random digits', () => {
  const values = [getEncryptedTimeStamp(), getEncryptedTimeStamp()]
  for (const value of values) expect(value).toMatch(/^[1-9]\d{8}\d{7}[1-9]\d{8}\d{6}[1-9]\d{8}$/)
  expect(values.map(timeIn)).toEqual([NOW, NOW])
  expect(values[0]).not.toBe(values[1])
})

test('once the phone has compared its clock with the server, the value is right even if the clock is wrong', async () => {
  const headers = { Date: new Date(NOW).toUTCString() }
  vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(null, { headers }))
  vi.setSystemTime(NOW + 20 * MINUTE)
  clockDoubt.since()
  await settleClock()
  expect(Math.abs(timeIn(getEncryptedTimeStamp()) - NOW)).toBeLessThan(1000)
  vi.setSystemTime(NOW - 30 * MINUTE)
  expect(Math.abs(timeIn(getEncryptedTimeStamp()) - NOW)).toBeLessThan(1000)
})
