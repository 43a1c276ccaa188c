/*
 * Takes the driver out of the queue on the server, and resets the session's queue fields once the
 * server has confirmed it.
 */
import { setSessionField, store } from '#/app/store/store'
import { DashboardApi } from '#/net/DashboardApi'
import { Utils } from '#/resources/Utils'

/**
 * True while a request is under way, so that a second call sends nothing.
 */
let isLeaving = false

/** A driver with a rider no longer waits in line. */
export function leaveQueue(): void {
  const { is_in_queue, queue_id, queue_vehicle_type, user, company } = store.getState().session
  if (!is_in_queue || isLeaving) return
  isLeaving = true
  DashboardApi.leaveInQueueAPI(
    {
      queue_id,
      driver_id: user?.id,
      company_id: company?.company_id,
      vehicle_type_id: queue_vehicle_type,
    },
    reply => {
      isLeaving = false
      // An empty reply leaves the session as it was, so a later call asks again.
      if (Utils.isEmpty(reply)) return
      store.dispatch(setSessionField('queue_id', 0))
      store.dispatch(setSessionField('queue_no', 0))
      store.dispatch(setSessionField('is_in_queue', false))
      store.dispatch(setSessionField('queue_title', ''))
    },
    () => {
      isLeaving = false
    },
  )
}
