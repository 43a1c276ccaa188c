/*
 * Fills or empties the kept list of pickup queues. Both loads follow the same callback contract,
 * so useTaxiHome can pick one of them by the company's settings.
 */
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { store } from '#/core/store/store'
import { keepQueues } from '#/live/location/queue'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { readCorners } from '#/net/clients/fields'
import type { Load } from '#/ui/screen/useLoaded'

/** For a company without queues. */
export const dropQueues: Load<void> = onSuccess => {
  // Storing an empty list also clears queues kept from an earlier load.
  keepQueues([])
  onSuccess()
}

/** Fetches the pickup queues for the driver's vehicle. */
export const getQueueList: Load<void> = async (onSuccess, onError) => {
  const { user, company } = store.getState().session
  const vehicle_type_id = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  // Without a vehicle type or a driver id nothing is requested and the load counts as failed; the
  // queues kept so far remain.
  if (!vehicle_type_id || !user?.id) return onError()
  const waiting = { driver_id: user.id, vehicle_type_id, company_id: company?.company_id }
  DashboardApi.getQueueListAPI(
    waiting,
    reply => {
      onSuccess()
      const listed = reply?.queue_list ?? []
      // Replaces the whole list. Queues without a geofence are left out: of three queues, one
      // lacking it, two are kept. A reply without a list stores an empty one.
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
