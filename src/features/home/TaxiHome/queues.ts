import type { QueueArea } from '#/app/store/SessionRecord'
import { setSessionField, store } from '#/app/store/store'
import { TRIP_TYPE_NORMAL } from '#/config/Constants'
import { clearQueue } from '#/live/clearQueue'
import { DashboardApi } from '#/net/DashboardApi'
import { DriverProfileApi } from '#/net/DriverProfileApi'
import { readCorners } from '#/net/readCorners'

const isQueue = (queueId: unknown) => String(store.getState().session.queue_id) === String(queueId)

function leaveFromQueue(): void {
  const { queue_id, queue_vehicle_type, user, company } = store.getState().session
  const place = { queue_id, driver_id: user?.id, company_id: company?.company_id }
  DashboardApi.leaveInQueueAPI({ ...place, vehicle_type_id: queue_vehicle_type }, () => {
    // He may have entered the next queue meanwhile.
    if (isQueue(queue_id)) clearQueue()
  })
}

/** From these the location pipeline finds out where the driver waits. A queue that is gone is left. */
function keepQueues(queues: QueueArea[]): void {
  store.dispatch(setSessionField('queueList', queues))
  const isGone = !queues.some(({ queue_id }) => isQueue(queue_id))
  if (store.getState().session.is_in_queue && isGone) leaveFromQueue()
}

/** Fetches the pickup queues for the driver's vehicle. */
export async function getQueueList(): Promise<void> {
  const { user, company, company_config } = store.getState().session
  if (company_config?.module_config.queue_servivce_enabled !== 'Y') return keepQueues([])
  const vehicle_type_id = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  if (!vehicle_type_id || !user?.id) return
  const waiting = { driver_id: user.id, vehicle_type_id, company_id: company?.company_id }
  DashboardApi.getQueueListAPI(waiting, reply => {
    const listed = reply?.queue_list ?? []
    keepQueues(
      listed
        .filter(({ geofence }) => geofence)
        .map(({ queue_id, title, vehicle_type_id, geofence }) => ({
          queue_id,
          title,
          vehicle_type_id,
          geofence: readCorners(geofence),
        })),
    )
  })
}
