import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  getDifferenceTwoDatesInMins,
  getFormatedBetweenTwoDates,
  getNumberOfDays,
  secondsToHms,
  secondsToHmsString,
} from './durations'

const DAY = 86_400_000

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-04T12:00:00Z') })
})
afterEach(() => {
  vi.useRealTimers()
})

test.each([
  [75, '01:15'],
  [3725, '01:02:05'],
  [26 * 3600 + 184, '26:03:04'],
  ['59.9', '00:59'],
  [0, '00:00'],
])('%s seconds are written as %s', (seconds, text) => {
  expect(secondsToHms(seconds)).toBe(text)
})

test('a formatter gets all parts of a duration', () => {
  const parts = vi.fn(() => 'written')
  expect(secondsToHms(31 * 86_400 + 3725, parts)).toBe('written')
  expect(parts).toHaveBeenCalledWith({ month: 1, day: 31, h: 745, m: 2, s: 5 })
})

test.each([
  [3725, '1 Hr 2 mins 5 Seconds'],
  [61, ' 1 min 1 Second'],
  [7200, '2 Hr'],
  [0, ''],
])('%s seconds in words: "%s"', (seconds, text) => {
  expect(secondsToHmsString(seconds)).toBe(text)
})

test.each([
  [-10 * DAY - 3_600_000, '10 days'],
  [31 * DAY, '31 days'],
  [45 * DAY, '1 Months'],
  [360 * DAY, '12 Months'],
  [400 * DAY, '1 years'],
])('a date %s ms ago is %s old', (age, text) => {
  expect(getFormatedBetweenTwoDates(new Date(Date.now() - age))).toBe(text)
})

test('the time between two dates is positive, whichever comes first', () => {
  const now = Date.now() / 1000
  expect(getDifferenceTwoDatesInMins(now - 119)).toBe(1)
  expect(getDifferenceTwoDatesInMins(now + 120)).toBe(2)
  expect(getNumberOfDays(Date.now(), new Date(Date.now() + 1.6 * DAY))).toBe(2)
})
