import { useFocusEffect } from '@react-navigation/native'
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback } from 'react'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { NumberCard } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { ServiceTabs } from '#/jobs/JobLists/ServiceTabs'
import { useJobsTab } from '#/jobs/JobLists/useJobsTab'
import { useEvents } from '#/jobs/useEvents'
import { goBackOrToWork } from '#/live/inHand/workScreens'
import { Strings } from '#/strings/Strings'
import { usePagedList } from '#/ui/lists/usePagedList'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { TripCard } from './TripCard'
import { acceptTripOnclicked, myJobs, newJobs } from './tripLists'

const goBack = () => goBackOrToWork(TRIP_TYPE_NORMAL)

function NewJobsTab() {
  const list = usePagedList(newJobs)
  return (
    <JobList list={list} empty={Strings.noUpcomingTripsTitle} reloadOn={['onBroadcastRequest']}>
      {trip => <TripCard trip={trip} onAccept={() => acceptTripOnclicked(trip, list)} />}
    </JobList>
  )
}

function MyJobsTab() {
  return (
    <JobList
      list={usePagedList(myJobs)}
      ownJobsOf={TRIP_TYPE_NORMAL}
      empty={Strings.noUpcomingTripsTitle}
      reloadOn={['OnAcceptFromSchedule', 'onUserCancel', 'onAdminCancel']}
    >
      {({ isUnread, ...trip }) => {
        const open = () => NavigationService.navigate('UpcomingNormalOnTrip', { trip })
        if (isUnread)
          return <NumberCard type={TRIP_TYPE_NORMAL} id={trip.id} status={trip.trip_status} onPress={open} />
        return <TripCard trip={trip} onOpen={open} />
      }}
    </JobList>
  )
}

/** The taxi trips that the driver can accept, and those that he has taken for later. */
export function ScheduleMain({ route }: StackScreenProps<RouteParams, 'ScheduleMain'>) {
  const [page, setPage] = useJobsTab(TRIP_TYPE_NORMAL, { page: route.params?.page })
  useEvents(['OnAcceptFromSchedule'], () => setPage(routesOfJob(TRIP_TYPE_NORMAL)?.ownTab ?? 0))
  useFocusEffect(useCallback(() => handleAndroidBackButton(goBack), []))

  if (EditionConfig.disableNewJobs)
    return (
      <MainContainer isWide header={backHeader(Strings.MyJobs, goBack)}>
        <MyJobsTab />
      </MainContainer>
    )
  return (
    <MainContainer isWide header={backHeader(Strings.ScheduleMainHeaderTitle, goBack)}>
      <ServiceTabs
        page={page}
        onChangeTab={setPage}
        tabs={[
          { name: Strings.NewJobs, component: <NewJobsTab /> },
          { name: Strings.MyJobs, component: <MyJobsTab /> },
        ]}
      />
    </MainContainer>
  )
}
