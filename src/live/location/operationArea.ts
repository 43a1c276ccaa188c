import { type Coordinates, isInPolygon } from '#/base/geo'
import { store } from '#/core/store/store'
import { showOffline } from '#/live/channel/goOffline'
import { liveState } from '#/live/channel/liveState'
import { workInHand } from '#/live/inHand/heldJobs'
import { placeInQueue } from '#/net/clients/DashboardApi'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { isAnswered, untilAnswered } from '#/net/needs'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { steadyTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'

const hasRegions = () => !!store.getState().session.opearation_region

/** Waits for the regions in which the company works. Resolves with whether they are known. */
export const untilRegionsKnown = async () => hasRegions() || untilAnswered('regions')

/** Whether the driver's company offers at least one of these services at one of these places. */
export function isServedAt(places: readonly Coordinates[], services: readonly number[]): boolean {
  const { company, opearation_region } = store.getState().session
  const isOneOfThem = (service: string) => services.includes(Number(service))
  return !!opearation_region?.geofences?.some(
    ({ company: owner, service_type_ids, geoData }) =>
      owner.company_uuid === company?.company_uuid &&
      // A region without services is valid for all of them.
      (!service_type_ids || service_type_ids.split(',').some(isOneOfThem)) &&
      places.some(place => isInPolygon(place, geoData)),
  )
}

/** Milliseconds for which a driver may be outside before he is taken offline. */
const PATIENCE = 120_000

function forceOffline(): void {
  showErrorToast(Strings.out_of_geofence_msg)
  RemoteLogger.i('Driver Is Offline Now Due to outside Geofence', { event_name: 'OutSideGeoFenceRun' })
  // The phone forgets his queue as it shows him offline, which it does before the server has answered.
  const place = placeInQueue()
  showOffline()
  const endWaiting = () => ProgressDialog.hide()
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 0, driver_id: store.getState().session.user?.id },
    endWaiting,
    endWaiting,
    place,
  )
}

/**
 * Takes the driver offline if he stays outside the company's operation area. While he has work in hand, this does not
 * happen, and the time outside is counted anew afterwards.
 */
export function watchOperationArea(places: readonly Coordinates[]): void {
  const { isOnline, HomeArray } = store.getState().session
  if (!isOnline) return
  if (workInHand().length > 0) {
    liveState.OperationAreaTimer = 0
    return
  }
  if (!(hasRegions() || isAnswered('regions'))) return
  const services = HomeArray.map(({ service_type_id }) => Number(service_type_id))
  if (isServedAt(places, services)) {
    if (liveState.OperationAreaTimer > 0)
      RemoteLogger.i('Driver is now inside Geofence', { event_name: 'InSideGeoFence' })
    liveState.OperationAreaTimer = 0
    return
  }
  RemoteLogger.i('Driver is now outside Geofence', { event_name: 'OutSideGeoFence' })
  if (liveState.OperationAreaTimer === 0) liveState.OperationAreaTimer = steadyTime()
  else if (steadyTime() - liveState.OperationAreaTimer >= PATIENCE) forceOffline()
}
