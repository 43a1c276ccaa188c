import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { clearQueue } from '#/live/location/queue'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { stopMQTTService } from './stopMQTTService'

/** The server has taken the driver offline: the phone follows. */
export function showOffline(): void {
  store.dispatch(setSessionField('isOnline', false))
  store.dispatch(setSessionField('HomeArray', []))
  NavigationService.reset('Home')
  stopMQTTService()
}

/** Takes the driver offline, if the server agrees. */
export function goOffline(): void {
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 0, driver_id: store.getState().session.user?.id },
    () => {
      ProgressDialog.hide()
      clearQueue()
      showOffline()
    },
    () => ProgressDialog.hide(),
  )
}
