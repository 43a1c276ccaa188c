import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { DriverService } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { goOnlineForWork } from '#/live/channel/goOnlineForWork'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { workInHand } from '#/live/inHand/heldJobs'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** With work in hand nothing keeps the driver from going online, and his home leads him to it. */
function goToWork(services: DriverService[]): void {
  store.dispatch(setSessionField('HomeArray', services))
  goOnlineForWork()
  NavigationService.reset('MainHome')
}

/** Tells the server that the driver is online for these services, then opens the online home. */
function makeDriverOnlineOffline(services: DriverService[]) {
  const { dispatch, getState } = store
  DriverHomeApi.makeDriverOnlineOffline(
    {
      status: 1,
      driver_id: getState().session.user?.id,
      service_type_id: services.map(({ service_type_id }) => service_type_id).join(','),
    },
    () => {
      ProgressDialog.hide()
      dispatch(setSessionField('isOnline', true))
      dispatch(setSessionField('isToGoOffline', false))
      dispatch(setSessionField('hasLeftWork', false))
      dispatch(setSessionField('HomeArray', services))
      // From now on he is offered jobs, and nobody keeps them for a phone without a link. His home opens only later.
      startMQTTService()
      NavigationService.reset('MainHome', { selectedArray: services })
      dispatch(setSessionField('queue_id', 0))
    },
    () => ProgressDialog.hide(),
  )
}

/** Puts the driver online. For anything but food alone he needs a vehicle. */
export function goOnline(services: DriverService[]) {
  if (workInHand().length > 0) return goToWork(services)
  const isFoodAlone = services.length === 1 && services[0]?.service_type_id === TRIP_TYPE_FOOD_DELIVERY
  if (isFoodAlone) return makeDriverOnlineOffline(services)

  ProgressDialog.show()
  DriverProfileApi.getAssignedVehicle(
    store.getState().session.user?.id,
    vehicle => {
      if (vehicle?.vehicle_id) return makeDriverOnlineOffline(services)
      ProgressDialog.hide()
      showErrorToast(vehicle ? Strings.Error_5002 : Strings.something_went_wrong)
    },
    () => ProgressDialog.hide(),
  )
}
