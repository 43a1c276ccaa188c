/*
 * Checks where weeks, months and years of earnings begin and end in several time zones. Each test
 * sets a fake clock, and a zone where it matters, then steps through the periods and compares
 * their bounds with local dates. The latest period ends with yesterday, so on the first day of a
 * week, month or year it is the whole one before.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  datesOf,
  type EarningPeriod,
  latestPeriod,
  nextPeriod,
  type PeriodKind,
  previousPeriod,
} from '../src/features/earnings/EarningPeriod'

// These tests run beside the journeys, since they need a process whose time zone they can change.

// No server runs here with whose clock the phone's could be compared.
vi.mock('#/platform/phoneClock', () => ({ serverTime: () => Date.now() }))

// The clock and the zone belong to the whole process and would otherwise reach into the next test.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

const boundsOf = (period?: EarningPeriod) => period && [period.startDate, period.endDate]

/**
 * The texts name no zone and are read as local time, so call this only after `TZ` is set.
 * '2024-06-10 2024-06-11' gives the first midnight and the last millisecond of the second day.
 */
function daysOf(text: string) {
  const [first, last] = text.split(' ')
  return [Date.parse(`${first}T00:00`), Date.parse(`${last}T23:59:59.999`)]
}

const cases: [string, PeriodKind, today: string, latest: string, before: string][] = [
  ['a Wednesday', 'week', '2024-06-12', '2024-06-10 2024-06-11', '2024-06-03 2024-06-09'],
  ['a Monday', 'week', '2024-06-10', '2024-06-03 2024-06-09', '2024-05-27 2024-06-02'],
  ['a Tuesday', 'week', '2024-06-11', '2024-06-10 2024-06-10', '2024-06-03 2024-06-09'],
  ['the first of a month', 'month', '2024-03-01', '2024-02-01 2024-02-29', '2024-01-01 2024-01-31'],
  ['the last of a month', 'month', '2023-03-31', '2023-03-01 2023-03-30', '2023-02-01 2023-02-28'],
  ['the first of a year', 'year', '2025-01-01', '2024-01-01 2024-12-31', '2023-01-01 2023-12-31'],
  ['the first of a year', 'month', '2025-01-01', '2024-12-01 2024-12-31', '2024-11-01 2024-11-30'],
  ['the first of a year', 'week', '2025-01-01', '2024-12-30 2024-12-31', '2024-12-23 2024-12-29'],
  ['after spring forward in Europe', 'week', '2024-04-01', '2024-03-25 2024-03-31', '2024-03-18 2024-03-24'],
  ['after falling back in America', 'week', '2024-11-06', '2024-11-04 2024-11-05', '2024-10-28 2024-11-03'],
  [
    'after a day without midnight in Chile',
    'week',
    '2024-09-09',
    '2024-09-02 2024-09-08',
    '2024-08-26 2024-09-01',
  ],
]

const zones = [
  'UTC',
  'Europe/Berlin',
  'Pacific/Auckland',
  'Asia/Kathmandu',
  'America/Los_Angeles',
  'America/Santiago',
]

test.each(cases)('%s, by %s, east and west of Greenwich', (_, kind, today, latest, before) => {
  for (const zone of zones)
    for (const time of ['00:00:00', '23:59:59']) {
      // The zone comes first, because the next line reads the day in local time. The first and the
      // last second of a day must give the same periods.
      vi.stubEnv('TZ', zone)
      vi.setSystemTime(Date.parse(`${today}T${time}`))
      const period = latestPeriod(kind)
      const previous = previousPeriod(period)
      expect([period, previous].map(boundsOf), zone).toEqual([latest, before].map(daysOf))
      expect(previous && nextPeriod(previous), zone).toEqual(period)
    }
})

test('the week in which the clocks go forward is sent an hour short', () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  vi.setSystemTime('2024-04-01T12:00Z')
  // Midnight in Berlin is 23:00Z before the change and 22:00Z after it, so this week has 167
  // hours, not 168. The dates are whole seconds, without the last 999 milliseconds.
  expect(datesOf(latestPeriod('week'))).toEqual({
    start_date: Date.parse('2024-03-24T23:00Z') / 1000,
    end_date: Date.parse('2024-03-31T21:59:59Z') / 1000,
  })
})

test('there are eleven periods, and the latest ends with the day before the step to it', () => {
  vi.setSystemTime('2024-06-12T12:00')
  const periods = []
  for (let each: EarningPeriod | undefined = latestPeriod('week'); each; each = previousPeriod(each))
    periods.push(each)
  expect(periods).toHaveLength(11)
  vi.setSystemTime('2024-06-13T00:01')
  // The first period was the latest when it was made, and still has no next one. The week before
  // it leads to a latest period made anew, which now includes 12 June.
  expect(periods.slice(0, 2).map(nextPeriod).map(boundsOf)).toEqual([
    undefined,
    daysOf('2024-06-10 2024-06-12'),
  ])
})
