/*
 * Keeps an idle driver's place in the pickup queues in step with his position.
 * `checkQueueGeofence` compares a fix with the areas in the session, leaves the queue whose area
 * he is outside of, and then has `enter` ask for the next. The session shows the new queue only
 * once the server has answered.
 */
import type { LocationFix, QueueArea } from '#/app/store/SessionRecord'
import { setSessionField, store } from '#/app/store/store'
import { TRIP_TYPE_NORMAL } from '#/config/Constants'
import { isOnTrip } from '#/config/isOnTrip'
import { isSameId } from '#/config/isSameId'
import { DashboardApi } from '#/net/DashboardApi'
import { DriverProfileApi } from '#/net/DriverProfileApi'
import { isInPolygon } from './isInPolygon'
import { leaveFromQueue } from './leaveFromQueue'

/** A queue that takes every vehicle type has this one. */
const ANY_VEHICLE = -1

async function enter({ queue_id, title, vehicle_type_id }: QueueArea): Promise<void> {
  const vehicleType = isSameId(vehicle_type_id, ANY_VEHICLE)
    ? ANY_VEHICLE
    : await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  // Read after the wait for the vehicle type, so that the request uses the session as it is now.
  const { user, company } = store.getState().session
  const place = { queue_id, driver_id: user?.id, company_id: company?.company_id }
  DashboardApi.enterInQueueAPI({ ...place, vehicle_type_id: vehicleType }, data => {
    // Going offline has left all queues.
    if (!data || !store.getState().session.isOnline) return
    store.dispatch(setSessionField('is_in_queue', true))
    store.dispatch(setSessionField('queue_id', queue_id))
    store.dispatch(setSessionField('queue_no', data.sequance_number))
    store.dispatch(setSessionField('queue_vehicle_type', vehicleType))
    store.dispatch(setSessionField('queue_title', title))
  })
}

/** Puts an idle driver into the pickup queue whose area he enters, and takes him out of the one that he leaves. */
export function checkQueueGeofence(fix: LocationFix): void {
  const { queueList, is_in_queue, queue_id = 0 } = store.getState().session
  if (isOnTrip() || !queueList) return
  const areas = queueList.filter(({ geofence }) => geofence?.length > 0)
  const contains = ({ geofence }: QueueArea) => isInPolygon(fix, geofence)
  const own = is_in_queue ? areas.filter(area => isSameId(area.queue_id, queue_id)) : []
  // While he is inside his own area he keeps his place, even if another area overlaps it.
  if (own.some(contains)) return
  if (own.length > 0) leaveFromQueue()
  // Where areas overlap, the first in the list wins.
  const entered = areas.find(contains)
  if (entered) enter(entered)
}
