/*
 * Holds the chosen period and loads the totals and the chart for it, each with its own state.
 * Moving to another period yields a new `period` object, and with it new load functions for both.
 */
import { useCallback, useMemo } from 'react'
import { datesOf, type PeriodKind, useEarningPeriod } from '#/features/earnings/EarningPeriod'
import { earningApis, earningRequest, loadTotals, telling } from '#/features/earnings/earningApis'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

const charts = {
  week: { data_type: 2, field: 'weekly_earning' },
  month: { data_type: 3, field: 'monthly_earning' },
  year: { data_type: 4, field: 'yearly_earning' },
} as const

/** The totals and the chart of one service for the period that the driver looks at. */
export function usePeriodEarnings(kind: PeriodKind, service: number) {
  const control = useEarningPeriod(kind)
  const { period } = control
  // The memo keeps the load function the same between renders until the service or the period
  // changes.
  const totals = useLoaded(useMemo(() => loadTotals(service, datesOf(period)), [service, period]))
  const chart = useLoaded(
    useCallback<Load<[label: string, amount: number][]>>(
      (onSuccess, onError) => {
        // An amount that is not a number counts as 0, since a single `NaN` would spoil the whole
        // scale of the chart.
        const { data_type, field } = charts[period.kind]
        earningApis.getChartData(
          { ...earningRequest(service, datesOf(period)), data_type },
          reply =>
            onSuccess(
              Object.entries(reply?.[field] ?? {}).map(([label, amount]) => [label, Number(amount) || 0]),
            ),
          telling(onError),
        )
      },
      [service, period],
    ),
  )

  // The retry of the totals loads the chart too, because the screen hides the chart while the
  // totals have failed.
  function reload(): void {
    totals.reload()
    chart.reload()
  }
  return { control, totals: { ...totals, reload }, chart }
}
