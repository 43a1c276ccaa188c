import { useEffect, useMemo, useState } from 'react'
import { useSelector } from 'react-redux'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { rowOf } from '#/config/codes/services'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import type { State } from '#/core/store/store'
import type { Dates } from '#/features/earnings/EarningPeriod'
import { loadTodayTotals, loadTotals } from '#/features/earnings/earningApis'
import { type PageSource, usePagedList } from '#/ui/lists/usePagedList'
import { useLoaded } from '#/ui/screen/useLoaded'
import { histories, type Span, type SummaryTrip } from './histories'

const noJobs: PageSource<SummaryTrip> = { ask: (_, onSuccess) => onSuccess({ rows: [], isLast: true }) }

/**
 * The totals and the jobs of one service between two dates. Pass the same `dates` object each time, or everything loads
 * again.
 */
export function useSummary(span: Span, service: number, dates: Dates) {
  const totals = useLoaded(
    useMemo(() => (span === 'today' ? loadTodayTotals : loadTotals)(service, dates), [span, service, dates]),
  )
  const list = usePagedList(
    useMemo(() => rowOf(histories, service)?.sourceOf(span, dates) ?? noJobs, [span, service, dates]),
  )
  const subscriptionEnabled = useSelector(({ session }: State) =>
    service === TRIP_TYPE_FOOD_DELIVERY
      ? session.company_config?.delivery_config.partner_subscription_enable
      : undefined,
  )

  function reload(): void {
    totals.reload()
    list.reload()
  }
  return { list, top: { totals: { ...totals, reload }, subscriptionEnabled } }
}

const REFRESH = 30_000

/** Today's online time in seconds, as the phone has counted it: the server learns of it only later. */
export function useTodayOnlineTime(): number {
  const isOnline = useSelector(({ session }: State) => session.isOnline)
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    const read = () => OnlineHoursStore.getTodayOnlineHours().then(setSeconds)
    read()
    const timer = isOnline ? setInterval(read, REFRESH) : undefined
    return () => clearInterval(timer)
  }, [isOnline])
  return seconds
}
