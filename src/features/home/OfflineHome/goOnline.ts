import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { DriverService } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { goOnlineForWork } from '#/live/channel/goOnlineForWork'
import { startMQTTService } from '#/live/channel/LiveChannelService'
import { workInHand } from '#/live/inHand/heldJobs'
import { forgetQueue } from '#/live/location/queue'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'

/** A driver with work in hand can always go online. His home then leads him to that work. */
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
      forgetQueue()
      // From now on the server offers the driver jobs, and does not keep them for a phone without a link. So the link
      // starts here, before the home has opened.
      startMQTTService()
      NavigationService.reset('MainHome', { selectedArray: services })
    },
    () => ProgressDialog.hide(),
  )
}

/** Puts the driver online. He needs a vehicle, unless he only delivers food. */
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
