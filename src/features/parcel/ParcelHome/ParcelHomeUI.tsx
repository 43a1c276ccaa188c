/*
 * Builds the parcel home from two paged lists: open jobs to accept and the driver's own jobs.
 * Accepting sends a status update through the shared `takeOpenJob`, and events then reload the
 * lists or change the tab. The panel owns the current tab and passes it down with its setter, so
 * that events and the driver's own taps change the same state.
 */
import { STATUS_ACCEPTED, TRIP_TYPE_PARCEL_DELIVERY } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { ParcelRecord } from '#/core/records/parcel'
import { NumberCard } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { jobSource, signedInDriver, typeFor, waitingOf, withJobs } from '#/jobs/JobLists/jobSource'
import { ServiceHome, type TodaySection, useTodaySection } from '#/jobs/JobLists/ServiceHome'
import { takeOpenJob } from '#/jobs/JobLists/takeOpenJob'
import { useJobsTab } from '#/jobs/JobLists/useJobsTab'
import { useEvents } from '#/jobs/useEvents'
import { useVehicleTypeNames } from '#/jobs/vehicleTypeNames'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { Strings } from '#/strings/Strings'
import { type PagedRows, usePagedList } from '#/ui/lists/usePagedList'
import { ParcelJobCard } from './ParcelJobCard'

/** Each of these events means that the driver has got a new job. */
const NEWS_OF_OWN_JOBS = ['AcceptedParcelOrder', 'DLonMultiAssign'] as const

/**
 * The own-jobs list also reloads on cancellations. They are kept out of NEWS_OF_OWN_JOBS because
 * those events bring the own tab to the front, which a cancellation should not do.
 */
const NEWS_OF_LIST = [...NEWS_OF_OWN_JOBS, 'DLonUserCancel', 'DLonAdminCancel'] as const

const parcelsOf = ({ parcels }: { parcels?: ParcelRecord[]; is_last?: 'Y' | 'N' }) => parcels
/**
 * Both sources are made once at module level, so the lists get the same object on each render.
 */
const newJobs = jobSource(ParcelTripApi.getParcelUpcomingJobsAPI, parcelsOf, {
  findType: typeFor(TRIP_TYPE_PARCEL_DELIVERY),
})
/**
 * The id and status of the waiting job are written after the record's fields and win over them, so
 * a record with an older status still shows the one from the waiting job.
 */
const myJobs = withJobs(
  jobSource(ParcelTripApi.getParcelMyJobsAPI, parcelsOf),
  waitingOf(TRIP_TYPE_PARCEL_DELIVERY),
  ({ id, status }, record): ParcelRecord => ({ ...record, parcel_status: status, id }),
)

function onAccept(job: ParcelRecord, list: PagedRows<ParcelRecord>): void {
  const { id = '', user_id, is_scheduled, parcel_number: number } = job
  // The flag may come as 1 or "1"; both count as scheduled, while a missing one becomes NaN and
  // does not.
  const isScheduled = Number(is_scheduled) === 1
  // These fields are common to both kinds of acceptance; the branches below add only what differs.
  const step = { _path: id, parcel_status: STATUS_ACCEPTED, driver_id: signedInDriver(), user_id }
  takeOpenJob({
    id,
    type: TRIP_TYPE_PARCEL_DELIVERY,
    number,
    isScheduled,
    list,
    // The callbacks from `takeOpenJob` are handed on unchanged after the request body. A scheduled
    // job sends is_schedule as the number 1 and no broadcast_accept; another job sends
    // broadcast_accept 'Y' and its is_scheduled value as it came.
    accept: (...answers) =>
      ParcelTripApi.updateTripStatus(
        isScheduled
          ? { ...step, is_schedule: 1 }
          : { ...step, broadcast_accept: 'Y', is_schedule: is_scheduled },
        ...answers,
      ),
    // Uses an event name that is in both lists above, the one for switching to the own tab and the
    // one for reloading the own jobs.
    onScheduled: () => EventBus.post('AcceptedParcelOrder', {}),
  })
}

function ParcelNewJobs() {
  const list = usePagedList(newJobs)
  // The hook is called once for the whole list, so cards that share a vehicle type share one
  // request. Until the name is known the card gets an empty one.
  const nameOf = useVehicleTypeNames(list.rows.map(job => job.vehicle_type_id))
  return (
    <JobList list={list} empty={Strings.noUpcomingDeliveriesTitle} reloadOn={['DLonBroadcastRequest']}>
      {job => (
        <ParcelJobCard
          item={job}
          vehicleType={nameOf(job.vehicle_type_id)}
          onAccept={() => onAccept(job, list)}
        />
      )}
    </JobList>
  )
}

function ParcelMyJobs() {
  const list = usePagedList(myJobs)
  const nameOf = useVehicleTypeNames(list.rows.map(job => job.vehicle_type_id))
  return (
    <JobList
      list={list}
      empty={Strings.noScheduleDeliveriesTitle}
      reloadOn={NEWS_OF_LIST}
      ownJobsOf={TRIP_TYPE_PARCEL_DELIVERY}
    >
      {({ isUnread, ...job }) => {
        // `isUnread` has been taken out of the job, so the next screen receives the plain record
        // without this list-only mark.
        const open = () => NavigationService.push('UpcomingParcelOnTrip', { trip: job })
        const { id, parcel_status: status } = job
        // An unread record is shown by its id and status alone, yet it opens the same screen as a
        // full card.
        if (isUnread)
          return <NumberCard type={TRIP_TYPE_PARCEL_DELIVERY} id={id} status={status} onPress={open} />
        return <ParcelJobCard item={job} vehicleType={nameOf(job.vehicle_type_id)} onOpen={open} />
      }}
    </JobList>
  )
}

type Props = { today_section?: TodaySection; page?: number; onChangeTab?: (page: number) => void }

/** Today's figures for parcels, the jobs that the driver can accept, and those that he has taken for later. */
export const ParcelHomeUI = ({ today_section, page, onChangeTab }: Props) => (
  <ServiceHome
    today_section={today_section}
    countLabel={Strings.TotalDeliveryTitle}
    unknownCount="0"
    page={page}
    onChangeTab={onChangeTab}
    tabs={[
      { name: Strings.myNewOrder, component: <ParcelNewJobs /> },
      { name: Strings.myOrder, component: <ParcelMyJobs /> },
    ]}
  />
)

/** The panel for parcels in the online home. `isOpen` brings the tab of the driver's own jobs to the front. */
export function ParcelHomePanel({ isOpen }: { isOpen: boolean }) {
  const [page, setPage] = useJobsTab(TRIP_TYPE_PARCEL_DELIVERY, { isCalled: isOpen })
  // Falls back to the first tab when the parcel type has no routes entry.
  const ownTab = routesOfJob(TRIP_TYPE_PARCEL_DELIVERY)?.ownTab ?? 0
  useEvents(NEWS_OF_OWN_JOBS, () => setPage(ownTab))
  // `1 - ownTab` is the other tab, which works only while there are exactly two. With ownTab 1, a
  // broadcast of an own job selects 1 and any other selects 0. The order of `tabs` in ParcelHomeUI
  // must match this.
  useEvents(['OnParcelBroadcast'], ({ isOwn }) => setPage(isOwn ? ownTab : 1 - ownTab))
  const today = useTodaySection(TRIP_TYPE_PARCEL_DELIVERY)
  return <ParcelHomeUI today_section={today} page={page} onChangeTab={setPage} />
}
