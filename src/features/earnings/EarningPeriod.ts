import { useState } from 'react'
import { serverTime } from '#/platform/phoneClock'

export type PeriodKind = 'week' | 'month' | 'year'

/**
 * Whole days in the driver's time zone: `startDate` is the first millisecond, `endDate` the last. `count` is 1 for the
 * latest period, 2 for the one before it.
 */
export type EarningPeriod = { kind: PeriodKind; startDate: number; endDate: number; count: number }

/** How many periods the driver can go back from the latest. */
const MAX_STEPS = 10

/**
 * The first moment of the period that contains `time`, or of the one that is `later` periods after it. Weeks begin on
 * Monday.
 */
function startOf(kind: PeriodKind, time: number, later = 0): number {
  const date = new Date(time)
  const [year, month] = [date.getFullYear(), date.getMonth()]
  if (kind === 'year') return new Date(year + later, 0, 1).getTime()
  if (kind === 'month') return new Date(year, month + later, 1).getTime()
  const sinceMonday = (date.getDay() + 6) % 7
  return new Date(year, month, date.getDate() - sinceMonday + 7 * later).getTime()
}

const endOfYesterday = () => new Date(serverTime()).setHours(0, 0, 0, 0) - 1

const periodAt = (kind: PeriodKind, time: number, count: number): EarningPeriod => ({
  kind,
  startDate: startOf(kind, time),
  endDate: Math.min(startOf(kind, time, 1) - 1, endOfYesterday()),
  count,
})

/** The period that contains yesterday, and ends with it. Today has a summary of its own. */
export const latestPeriod = (kind: PeriodKind): EarningPeriod => periodAt(kind, endOfYesterday(), 1)

export const previousPeriod = ({ kind, startDate, count }: EarningPeriod): EarningPeriod | undefined =>
  count <= MAX_STEPS ? periodAt(kind, startDate - 1, count + 1) : undefined

export const nextPeriod = ({ kind, startDate, count }: EarningPeriod): EarningPeriod | undefined =>
  count > 1 ? periodAt(kind, startOf(kind, startDate, 1), count - 1) : undefined

/** The start and the end in Unix seconds, as the server takes them. */
export const datesOf = ({ startDate, endDate }: Pick<EarningPeriod, 'startDate' | 'endDate'>) => ({
  start_date: Math.trunc(startDate / 1000),
  end_date: Math.trunc(endDate / 1000),
})

export type Dates = ReturnType<typeof datesOf>

export type PeriodControl = ReturnType<typeof useEarningPeriod>

/** The period that a tab shows. `showPrevious` or `showNext` is missing if the driver cannot go that way. */
export function useEarningPeriod(kind: PeriodKind) {
  const [period, setPeriod] = useState(() => latestPeriod(kind))
  const stepBy = (step: typeof nextPeriod) => step(period) && (() => setPeriod(now => step(now) ?? now))
  return { period, showPrevious: stepBy(previousPeriod), showNext: stepBy(nextPeriod) }
}
