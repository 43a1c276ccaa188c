import { NavigationService } from '#/app/core/navigation/NavigationService'
import { setSessionField, store } from '#/app/core/store/store'
import type { Coordinates } from '#/base/geo'
import { isOnTrip } from '#/config/utils/isOnTrip'
import { liveState } from '#/live/channel/liveState'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { isServedAt } from './isServedAt'
import { clearQueue } from './queue'

/** Milliseconds that a driver may stay outside. */
const PATIENCE = 120_000

function forceOffline(): void {
  showErrorToast(Strings.out_of_geofence_msg)
  RemoteLogger.i('Driver Is Offline Now Due to outside Geofence', { event_name: 'OutSideGeoFenceRun' })
  stopMQTTService()
  NavigationService.reset('Home')
  store.dispatch(setSessionField('isOnline', false))
  store.dispatch(setSessionField('HomeArray', []))
  const change = { status: 0, driver_id: store.getState().session.user?.id } as const
  DriverHomeApi.makeDriverOnlineOffline(
    change,
    () => {
      clearQueue()
      ProgressDialog.hide()
    },
    () => ProgressDialog.hide(),
  )
}

/** Takes an idle driver offline who stays outside the company's operation area. */
export function watchOperationArea(point: Coordinates): void {
  const { isOnline, HomeArray } = store.getState().session
  if (!isOnline || isOnTrip()) return
  const services = HomeArray.map(({ service_type_id }) => Number(service_type_id))
  if (isServedAt(point, services)) {
    if (liveState.OperationAreaTimer > 0)
      RemoteLogger.i('Driver is now inside Geofence', { event_name: 'InSideGeoFence' })
    liveState.OperationAreaTimer = 0
    return
  }
  RemoteLogger.i('Driver is now outside Geofence', { event_name: 'OutSideGeoFence' })
  if (liveState.OperationAreaTimer === 0) liveState.OperationAreaTimer = Date.now()
  else if (Date.now() - liveState.OperationAreaTimer >= PATIENCE) forceOffline()
}
