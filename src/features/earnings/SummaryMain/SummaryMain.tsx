import { type ReactElement, useMemo, useState } from 'react'
import { View } from 'react-native'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { rowOf } from '#/config/codes/services'
import { datesOf, useEarningPeriod } from '#/features/earnings/EarningPeriod'
import { type ServiceProps, ServiceScreen, serviceTab } from '#/features/earnings/ServiceScreen'
import { TodaySummaryTopView, WeeklySummaryTopView } from '#/features/earnings/topViews'
import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { PagedList } from '#/ui/lists/PagedList'
import { SectionTitle } from '#/ui/SectionTitle'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { histories } from './histories'
import { SummaryTripRow } from './SummaryTripRow'
import { useSummary, useTodayOnlineTime } from './useSummary'

const titleOf = (service: number) => Strings[rowOf(histories, service)?.title ?? 'Triplabel']

type ListProps = ServiceProps & ReturnType<typeof useSummary> & { children: ReactElement }

function SummaryList({ serviceTypeId, list, top, children }: ListProps) {
  // If all has failed, the header has the only retry button.
  const hasAllFailed = top.totals.status === 'failed' && list.status === 'failed'
  return (
    <PagedList
      list={list}
      empty={{ message: Strings.Error_4001 }}
      refreshControl={undefined}
      {...(hasAllFailed && { ListEmptyComponent: null })}
      ListHeaderComponent={
        <View>
          {children}
          {!hasAllFailed && <SectionTitle title={titleOf(serviceTypeId)} />}
        </View>
      }
      renderItem={({ item }) => <SummaryTripRow {...item} trip_type={serviceTypeId} />}
    />
  )
}

function TodaySummary({ serviceTypeId }: ServiceProps) {
  // By the server's clock: if the phone's clock were slow, the latest jobs would lie in the future, and be left out.
  const [dates] = useState(() =>
    datesOf({ startDate: new Date(serverTime()).setHours(0, 0, 0, 0), endDate: serverTime() }),
  )
  const summary = useSummary('today', serviceTypeId, dates)
  const onlineHrs = useTodayOnlineTime()
  return (
    <SummaryList serviceTypeId={serviceTypeId} {...summary}>
      <TodaySummaryTopView
        {...summary.top}
        date={dates.end_date}
        onlineHrs={onlineHrs}
        tripLabel={titleOf(serviceTypeId)}
      />
    </SummaryList>
  )
}

function WeeklySummary({ serviceTypeId }: ServiceProps) {
  const control = useEarningPeriod('week')
  const summary = useSummary(
    'week',
    serviceTypeId,
    useMemo(() => datesOf(control.period), [control.period]),
  )
  const tripLabel = serviceTypeId === TRIP_TYPE_FOOD_DELIVERY ? Strings.Orderslabel : undefined
  return (
    <SummaryList serviceTypeId={serviceTypeId} {...summary}>
      <WeeklySummaryTopView {...summary.top} {...control} tripLabel={tripLabel} />
    </SummaryList>
  )
}

// "Today" ends at the moment when the service was chosen. So each choice draws the tab anew, with a new end.
const TodayTab = serviceTab(props => <TodaySummary key={props.serviceTypeId} {...props} />)
const WeeklyTab = serviceTab(WeeklySummary)

const SummaryMainUI = () => (
  <ServiceScreen
    title={Strings.SummaryHeaderTitle}
    tabs={[
      { name: Strings.Today, component: TodayTab },
      { name: Strings.Weekly, component: WeeklyTab },
    ]}
  />
)

/** The driver's jobs and hours, today and week by week. */
export const SummaryMain = WarpperComponent(SummaryMainUI)
