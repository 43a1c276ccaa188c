import { isSameId } from '#/base/ids'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { QueueArea } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { leaveFromQueue } from '#/live/location/queue'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { readCorners } from '#/net/clients/fields'
import type { Load } from '#/ui/screen/useLoaded'

/**
 * Stores the queues. From them the location pipeline finds out in which one the driver is. If his queue is no longer
 * listed, he leaves it.
 */
function keepQueues(queues: QueueArea[]): void {
  store.dispatch(setSessionField('queueList', queues))
  const { is_in_queue, queue_id: own } = store.getState().session
  const isListed = queues.some(({ queue_id }) => isSameId(queue_id, own))
  if (is_in_queue && !isListed) leaveFromQueue()
}

/** For a company without queues. */
export const dropQueues: Load<void> = onSuccess => {
  keepQueues([])
  onSuccess()
}

/** Fetches the pickup queues for the driver's vehicle. */
export const getQueueList: Load<void> = async (onSuccess, onError) => {
  const { user, company } = store.getState().session
  const vehicle_type_id = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  if (!vehicle_type_id || !user?.id) return onError()
  const waiting = { driver_id: user.id, vehicle_type_id, company_id: company?.company_id }
  DashboardApi.getQueueListAPI(
    waiting,
    reply => {
      onSuccess()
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
    },
    onError,
  )
}
