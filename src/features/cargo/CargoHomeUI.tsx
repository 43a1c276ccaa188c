import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { useSelector } from 'react-redux'
import {
  STATUS_ACCEPTED,
  STATUS_IN_PROGRESS,
  STATUS_PROCESSING,
  TRIP_TYPE_CARGO,
} from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import type { CargoRecord } from '#/core/records/cargo'
import { DeliveryAddresses, DeliveryFigures } from '#/jobs/Delivery/DeliveryCard'
import { isBeforePickup } from '#/jobs/Delivery/DeliveryPieces'
import { Badges, Fact, JobCard } from '#/jobs/JobLists/JobCard'
import { JobList } from '#/jobs/JobLists/JobList'
import { jobSource, signedInDriver, typeFor, withJobs } from '#/jobs/JobLists/jobSource'
import { ServiceHome, type TodaySection, useTodaySection } from '#/jobs/JobLists/ServiceHome'
import { takeOpenJob, useAcceptButtons } from '#/jobs/JobLists/takeOpenJob'
import { useJobsTab } from '#/jobs/JobLists/useJobsTab'
import { countdownText, useSecondsUntil } from '#/jobs/Upcoming/countdown'
import { useVehicleTypeNames } from '#/jobs/vehicleTypeNames'
import { changeJob, holdJob, mayChoose, storedJob, takeUp } from '#/live/inHand/heldJobs'
import { openJob, refuseChoice } from '#/live/inHand/workScreens'
import { numberOf } from '#/live/notifications/notices'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { formatDate } from '#/rules/dates'
import { isForLater } from '#/rules/isForLater'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { type PagedRows, usePagedList } from '#/ui/lists/usePagedList'
import { loadsInHand, startOf } from './cargoList'

const cargosOf = ({ cargos }: { cargos?: CargoRecord[]; is_last?: 'Y' | 'N' }) => cargos
const bookings = jobSource(CargoTripApi.getCargoMyJobsAPI, reply =>
  // The server may leave out the status of a booking.
  cargosOf(reply)?.map((job): CargoRecord => ({ ...job, cargo_status: job.cargo_status ?? STATUS_ACCEPTED })),
)
const myOrders = withJobs(bookings, loadsInHand, ({ id, status }, record) => ({
  cargo_number: numberOf({ id, type: TRIP_TYPE_CARGO }),
  ...storedJob<CargoRecord>(TRIP_TYPE_CARGO, id),
  ...record,
  cargo_status: status,
  id,
}))
const newOrders = jobSource(CargoTripApi.getCargoUpcomingJobsAPI, cargosOf, {
  findType: typeFor(TRIP_TYPE_CARGO),
})

function onAccept(job: CargoRecord, list: PagedRows<CargoRecord>): void {
  const { id = '', user_id } = job
  const isScheduled = isForLater(job)
  const step = { _path: id, cargo_status: STATUS_ACCEPTED, driver_id: signedInDriver(), user_id }
  takeOpenJob({
    id,
    type: TRIP_TYPE_CARGO,
    number: job.cargo_number,
    isScheduled,
    list,
    accept: (...answers) =>
      CargoTripApi.updateTripStatus(
        isScheduled ? { ...step, is_schedule: 1 } : { ...step, broadcast_accept: 'Y' },
        ...answers,
      ),
    onScheduled: () => EventBus.post('AcceptedCargoOrder', {}),
  })
}

/** Starts a scheduled job, or goes on with one that has begun. */
function onOpen(job: CargoRecord): void {
  const { id = '', cargo_status } = job
  const load = { id, status: Number(cargo_status), type: TRIP_TYPE_CARGO }
  if (mayChoose()) {
    takeUp(load)
    // With this record the job's screen shows it at once, and lets the driver go on even if the record cannot be loaded.
    changeJob(job)
    openJob(TRIP_TYPE_CARGO, { id })
  } else {
    holdJob(load)
    refuseChoice()
  }
}

/** The button for a booked job counts down until its time has come. */
function OpenButton({ job }: { job: CargoRecord }) {
  const isToStart = Number(job.cargo_status) === STATUS_ACCEPTED
  const seconds = useSecondsUntil(isToStart ? startOf(job) || 0 : 0)
  const start = seconds > 0 ? `${Strings.start} ${countdownText(seconds, Strings)}` : Strings.start
  return (
    <Button
      title={isToStart ? start : Strings.btnContinueDelivery}
      disabled={seconds > 0}
      onPress={() => onOpen(job)}
    />
  )
}

type RowProps = { item: CargoRecord; vehicleType?: string; children: ReactNode }

const CargoOrderRow = ({ item, vehicleType, children }: RowProps) => (
  <JobCard label={jobNumber(item.cargo_number)}>
    <Badges badges={[jobNumber(item.cargo_number), vehicleType]} status={item.cargo_status} />
    {/* As long as the load's record has not come, its details are left out, because they might be wrong. */}
    {item.location_info && (
      <>
        <DeliveryAddresses job={item} />
        <DeliveryFigures job={item} />
        {!!item.request_time && (
          <Fact label={Strings.request_time} value={formatDate(item.request_time, '', false)} />
        )}
      </>
    )}
    {children}
  </JobCard>
)

function CargoMyOrders() {
  const list = usePagedList(myOrders)
  const loads = useSelector(() =>
    loadsInHand()
      .map(({ id }) => id)
      .join(),
  )
  const reload = useEffectEvent(list.reload)
  const known = useRef(loads)
  // Loaded again when the driver's loads change: he may get another while he looks at the list, or one may be over.
  useEffect(() => {
    if (known.current !== loads) reload()
    known.current = loads
  }, [loads])
  const nameOf = useVehicleTypeNames(list.rows.map(job => job.vehicle_type_id))
  return (
    <JobList
      list={list}
      ownJobsOf={TRIP_TYPE_CARGO}
      empty={Strings.noScheduleTripsTitle}
      reloadOn={['AcceptedCargoOrder', 'CRonUserCancel', 'CRonAdminCancel']}
    >
      {job => {
        const status = Number(job.cargo_status)
        return (
          <CargoOrderRow item={job} vehicleType={nameOf(job.vehicle_type_id)}>
            {(isBeforePickup(status) || status === STATUS_IN_PROGRESS) && <OpenButton job={job} />}
          </CargoOrderRow>
        )
      }}
    </JobList>
  )
}

function CargoNewOrders() {
  const list = usePagedList(newOrders)
  const acceptButton = useAcceptButtons(TRIP_TYPE_CARGO)
  return (
    <JobList list={list} empty={Strings.noUpcomingTripsTitle}>
      {job => (
        <CargoOrderRow item={job}>
          {Number(job.cargo_status) === STATUS_PROCESSING && (
            <Button
              bordered
              {...acceptButton(job.id)}
              title={Strings.btnAcceptRequest}
              onPress={() => onAccept(job, list)}
            />
          )}
        </CargoOrderRow>
      )}
    </JobList>
  )
}

type Props = { today_section?: TodaySection; page?: number; onChangeTab?: (page: number) => void }

/** Today's figures for cargo, the driver's own jobs, and those that he can accept. */
export const CargoHomeUI = ({ today_section, page, onChangeTab }: Props) => (
  <ServiceHome
    today_section={today_section}
    page={page}
    onChangeTab={onChangeTab}
    countLabel={Strings.TotalDeliveryTitle}
    tabs={[
      { name: Strings.myOrder, component: <CargoMyOrders /> },
      { name: Strings.myNewOrder, component: <CargoNewOrders /> },
    ]}
  />
)

/** The panel for cargo in the online home. `isOpen` brings the tab of the driver's own jobs to the front. */
export function CargoHomePanel({ isOpen }: { isOpen: boolean }) {
  const [page, setPage] = useJobsTab(TRIP_TYPE_CARGO, { isCalled: isOpen })
  const today = useTodaySection(TRIP_TYPE_CARGO)
  return <CargoHomeUI today_section={today} page={page} onChangeTab={setPage} />
}
