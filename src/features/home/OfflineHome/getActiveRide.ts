import { isSameId } from '#/base/ids'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { setSessionField, store } from '#/core/store/store'
import { openJob } from '#/live/inHand/returnToWork'
import { clearQueue } from '#/live/location/queue'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import type { Turns } from '#/ui/turns'

/** Tells the server that the driver is online for the service of a running trip, then goes on to the trip. */
function makeOnlineOfflineForActiveRide(service: number, goOn: () => void): void {
  const { dispatch, getState } = store
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 1, driver_id: getState().session.user?.id, service_type_id: String(service) },
    () => {
      ProgressDialog.hide()
      goOn()
      clearQueue()
      dispatch(setSessionField('isOnline', true))
      dispatch(setSessionField('HomeArray', [{ service_type_id: service }]))
    },
    () => ProgressDialog.hide(),
  )
}

/** Brings a driver back to the trip that the server still has him on. The turns are those of his home. */
export function getActiveRide(turns: Turns): void {
  const driver = store.getState().session.user?.id
  if (!driver) return
  const turn = turns.next(() => getActiveRide(turns))
  DashboardApi.getActiveRideAPI(
    { driver_id: driver },
    ride => {
      const service = Number(ride?.type)
      const routes = routesOfJob(service)
      const id = ride?.id
      if (!id || !routes || routes.isOpenedFromList) return
      // Meanwhile he may have signed out.
      if (!isSameId(store.getState().session.user?.id, driver)) return
      makeOnlineOfflineForActiveRide(service, () => openJob(service, { id }))
    },
    turn.hasFailed,
  )
}
