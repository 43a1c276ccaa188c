/*
 * Builds three tabs, for week, month and year, from one component that differs only in its `kind`.
 * Each tab takes its period, totals and chart from `usePeriodEarnings`, and shows the totals above
 * the chart. The two loads can fail separately.
 */
import { ScrollView, useWindowDimensions } from 'react-native'
import type { PeriodKind } from '#/features/earnings/EarningPeriod'
import { type ServiceProps, ServiceScreen, serviceTab } from '#/features/earnings/ServiceScreen'
import { WeeklySummaryTopView } from '#/features/earnings/topViews'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { LineChart } from './LineChart'
import { usePeriodEarnings } from './usePeriodEarnings'

/** In layout units. Keeps the chart readable on a phone held sideways. */
const LOWEST_CHART = 180

function PeriodEarnings({ kind, serviceTypeId }: ServiceProps & { kind: PeriodKind }) {
  const { control, totals, chart } = usePeriodEarnings(kind, serviceTypeId)
  // The chart takes 45% of the window's height, but not less than `LOWEST_CHART`: a height of 800
  // gives 360, while 360 would give 162 and is raised to 180.
  const { width, height } = useWindowDimensions()
  // If the totals have failed, their retry button also stands for the chart.
  const hasChart = totals.status !== 'failed'
  // A chart without points is left out altogether, which `LineChart` relies on when it measures
  // its labels.
  return (
    <ScrollView>
      <WeeklySummaryTopView {...control} totals={totals} />
      {hasChart && chart.status === 'failed' && <LoadFailed onRetry={chart.reload} />}
      {hasChart && !!chart.data?.length && (
        <LineChart
          name={Strings.EarningsTitle}
          points={chart.data}
          write={formatAmount}
          width={width}
          height={Math.max(0.45 * height, LOWEST_CHART)}
          isSlanted={kind !== 'month'}
        />
      )}
    </ScrollView>
  )
}

/**
 * The tabs are made once, outside any component. Made during a render, they would be new component
 * types each time, and React would discard their state, such as the chosen period.
 */
const WeeklyEarnings = serviceTab(props => <PeriodEarnings kind="week" {...props} />)
const MonthlyEarnings = serviceTab(props => <PeriodEarnings kind="month" {...props} />)
const YearlyEarnings = serviceTab(props => <PeriodEarnings kind="year" {...props} />)

const EarningsMainUI = () => (
  <ServiceScreen
    title={Strings.EarningsTitle}
    tabs={[
      { name: Strings.Weekly, component: WeeklyEarnings },
      { name: Strings.Monthly, component: MonthlyEarnings },
      { name: Strings.Yearly, component: YearlyEarnings },
    ]}
  />
)

/** What the driver has earned by week, month and year. */
export const EarningsMain = WarpperComponent(EarningsMainUI)
