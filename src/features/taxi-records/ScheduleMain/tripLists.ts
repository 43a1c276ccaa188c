import { EventBus } from '#/app/core/EventBus'
import { store } from '#/app/core/store/store'
import type { Id } from '#/base/ids'
import { STATUS_ACCEPTED, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { takeListedJob } from '#/features/jobs/JobLists/takeListedJob'
import { NotificationIds } from '#/live/notifications/NotificationIds'
import { clearNotification } from '#/live/notifications/PushNotificationHandler'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { tripApi } from '#/net/clients/tripApi'
import type { PagedRows, PageSource } from '#/ui/lists/usePagedList'
import { type ListedTrip, scheduleJobsApi } from './scheduleJobsApi'

const driverId = () => store.getState().session.user?.id

/** The vehicle types whose trips the driver may take: those that he offers, and in any case his own. */
async function offeredVehicleTypes(): Promise<Id | undefined> {
  const { active_vehicle_type_id: active, primary_vehicle_type_id: primary } =
    store
      .getState()
      .session.activeServices?.find(({ service_type_id }) => Number(service_type_id) === TRIP_TYPE_NORMAL) ??
    {}
  if (!active) return DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  return primary && !String(active).split(',').includes(String(primary)) ? `${primary},${active}` : active
}

export const newJobs: PageSource<ListedTrip> = {
  async ask({ start, limit }, ...answers) {
    const vehicle_type_id = await offeredVehicleTypes()
    const { latitude, longitude } = store.getState().session.current_location?.region ?? {}
    scheduleJobsApi.NewJobsAPI(
      { driver_id: driverId(), vehicle_type_id, start, limit, latitude, longitude },
      ...answers,
    )
  },
  idOf: ({ id }) => id,
}

export const myJobs: PageSource<ListedTrip> = {
  ask: ({ start, limit }, ...answers) =>
    scheduleJobsApi.getMyJobsAPI({ driver_id: driverId(), start, limit }, ...answers),
  idOf: ({ id }) => id,
}

export function acceptTripOnclicked(
  { id, user, is_scheduled }: ListedTrip,
  list: PagedRows<ListedTrip>,
): void {
  takeListedJob({
    id,
    type: TRIP_TYPE_NORMAL,
    isScheduled: !!Number(is_scheduled),
    async accept(onAccepted, onFailure) {
      const vehicle_id = await DriverProfileApi.getAssignedVehicleId()
      tripApi.updateTripStatus(
        {
          _path: id,
          trip_status: STATUS_ACCEPTED,
          driver_id: driverId(),
          is_schedule: 1,
          vehicle_id,
          user_id: user?.user_id,
        },
        onAccepted,
        onFailure,
        true,
      )
    },
    onScheduled() {
      list.changeRows(rows => rows.filter(row => row.id !== id))
      list.reload()
      clearNotification(NotificationIds.broadcast)
      EventBus.post('OnAcceptFromSchedule', {})
    },
    onFailure: list.reload,
  })
}
