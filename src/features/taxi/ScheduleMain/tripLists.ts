import type { Id } from '#/base/ids'
import { A_MOMENT, within } from '#/base/within'
import { STATUS_ACCEPTED, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isOn } from '#/config/codes/isOn'
import { EventBus } from '#/core/EventBus'
import { keepAsker } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { jobSource, signedInDriver, waitingOf, withJobs } from '#/jobs/JobLists/jobSource'
import { takeOpenJob } from '#/jobs/JobLists/takeOpenJob'
import { readPassenger } from '#/jobs/Ride/contact'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import type { PagedRows } from '#/ui/lists/usePagedList'
import { type ListedTrip, type ListedTrips, scheduleJobsApi } from './scheduleJobsApi'

/**
 * The vehicle types whose trips the driver can accept: the types that he offers, and always the one of his own vehicle.
 */
async function offeredVehicleTypes(): Promise<Id | undefined> {
  const { active_vehicle_type_id: active, primary_vehicle_type_id: primary } =
    store
      .getState()
      .session.activeServices?.find(({ service_type_id }) => Number(service_type_id) === TRIP_TYPE_NORMAL) ??
    {}
  if (!active) return DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  return primary && !String(active).split(',').includes(String(primary)) ? `${primary},${active}` : active
}

const tripsOf = ({ trips }: ListedTrips) => trips?.map(trip => readPassenger(trip))

export const newJobs = jobSource(
  (page, ...answers) => {
    const { latitude, longitude } = store.getState().session.current_location?.region ?? {}
    scheduleJobsApi.NewJobsAPI({ ...page, latitude, longitude }, ...answers)
  },
  tripsOf,
  { findType: offeredVehicleTypes },
)

export const myJobs = withJobs(
  jobSource(scheduleJobsApi.getMyJobsAPI, tripsOf),
  waitingOf(TRIP_TYPE_NORMAL),
  ({ id, status }, record) => readPassenger({ ...record, trip_status: status, id }),
)

export function acceptTripOnclicked(
  { id, user, is_scheduled, trip_number: number }: ListedTrip,
  list: PagedRows<ListedTrip>,
): void {
  takeOpenJob({
    id,
    type: TRIP_TYPE_NORMAL,
    number,
    isScheduled: isOn(is_scheduled),
    list,
    async accept(onAccepted, onFailure) {
      const vehicle_id = await keepAsker(within(A_MOMENT, DriverProfileApi.getAssignedVehicleId()))
      tripApi.updateTripStatus(
        {
          _path: id,
          trip_status: STATUS_ACCEPTED,
          driver_id: signedInDriver(),
          is_schedule: 1,
          vehicle_id,
          user_id: user?.user_id,
        },
        onAccepted,
        onFailure,
        true,
      )
    },
    onScheduled: () => EventBus.post('OnAcceptFromSchedule', {}),
  })
}
