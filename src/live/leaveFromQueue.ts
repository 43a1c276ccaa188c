import { store } from '#/app/store/store'
import { DashboardApi } from '#/net/DashboardApi'
import { clearQueue } from './clearQueue'

/** Takes the driver out of the pickup queue in which he stands. */
export function leaveFromQueue(): void {
  const { queue_id, queue_vehicle_type, user, company } = store.getState().session
  const place = { queue_id, driver_id: user?.id, company_id: company?.company_id }
  DashboardApi.leaveInQueueAPI({ ...place, vehicle_type_id: queue_vehicle_type }, () => {
    // He may have entered the next queue meanwhile.
    if (String(store.getState().session.queue_id) === String(queue_id)) clearQueue()
  })
}
