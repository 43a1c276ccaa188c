import { NavigationService } from '#/app/core/navigation/NavigationService'
import { setSessionField, store } from '#/app/core/store/store'
import { TRIP_TYPE_NORMAL, TRIP_TYPE_PARCEL_DELIVERY, TRIP_TYPE_RENTAL } from '#/config/codes/Constants'
import { clearQueue } from '#/live/location/queue'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

const TRIP_SCREENS: ReadonlyMap<number, 'OnTrip' | 'RentalOnTrip' | 'ParcelOnTrip'> = new Map([
  [TRIP_TYPE_NORMAL, 'OnTrip'],
  [TRIP_TYPE_RENTAL, 'RentalOnTrip'],
  [TRIP_TYPE_PARCEL_DELIVERY, 'ParcelOnTrip'],
])

/** Tells the server that the driver is online for the service of a running trip, then goes on to the trip. */
function makeOnlineOfflineForActiveRide(service: number, goOn: () => void): void {
  const { dispatch, getState } = store
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 1, driver_id: getState().session.user?.id, service_type_id: String(service) },
    reply => {
      ProgressDialog.hide()
      if (!reply) return
      goOn()
      clearQueue()
      dispatch(setSessionField('isOnline', true))
      dispatch(setSessionField('HomeArray', [{ service_type_id: service }]))
    },
    () => ProgressDialog.hide(),
  )
}

/** Brings a driver back to the trip that the server still has him on. */
export function getActiveRide(): void {
  const driver = store.getState().session.user?.id
  if (!driver) return
  DashboardApi.getActiveRideAPI({ driver_id: driver }, ride => {
    const service = Number(ride?.type)
    const screen = TRIP_SCREENS.get(service)
    if (!ride?.id || !screen) return
    // Meanwhile he may have signed out.
    if (String(store.getState().session.user?.id) !== String(driver)) return
    makeOnlineOfflineForActiveRide(service, () => NavigationService.reset(screen, { trip: { id: ride.id } }))
  })
}
