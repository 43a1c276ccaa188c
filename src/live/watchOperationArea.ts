/*
 * Takes an idle, online driver offline when his positions have been outside the served area for
 * two minutes. No timer runs here: the time is only checked when a caller passes a new point to
 * `watchOperationArea`. The moment he was first seen outside is kept in the shared
 * `liveState.OperationAreaTimer`, where 0 means that he is not known to be outside.
 */
import { NavigationService } from '#/app/NavigationService'
import type { Coordinates } from '#/app/store/SessionRecord'
import { setSessionField, store } from '#/app/store/store'
import { isOnTrip } from '#/config/isOnTrip'
import { DriverHomeApi } from '#/net/DriverHomeApi'
import { RemoteLogger } from '#/net/RemoteLogger'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/ProgressDialog'
import { showErrorToast } from '#/ui/toasts'
import { clearQueue } from './clearQueue'
import { isServedAt } from './isServedAt'
import { liveState } from './liveState'
import { stopMQTTService } from './stopMQTTService'

/** Milliseconds that a driver may stay outside. */
const PATIENCE = 120_000

function forceOffline(): void {
  showErrorToast(Strings.out_of_geofence_msg)
  RemoteLogger.i('Driver Is Offline Now Due to outside Geofence', { event_name: 'OutSideGeoFenceRun' })
  stopMQTTService()
  NavigationService.reset('Home')
  store.dispatch(setSessionField('isOnline', false))
  store.dispatch(setSessionField('HomeArray', []))
  // The session already says offline when the server is asked, and a failure does not turn that
  // back. The queue is cleared only on success.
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
  // The first point outside only notes the time. If that was at 10:00:00, a point at 10:01:59
  // changes nothing, and one at 10:02:00 takes him offline.
  if (liveState.OperationAreaTimer === 0) liveState.OperationAreaTimer = Date.now()
  else if (Date.now() - liveState.OperationAreaTimer >= PATIENCE) forceOffline()
}
