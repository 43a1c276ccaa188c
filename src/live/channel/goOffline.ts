import { NavigationService } from '#/app/core/navigation/NavigationService'
import { setSessionField, store } from '#/app/core/store/store'
import { clearQueue } from '#/live/location/queue'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { stopMQTTService } from './stopMQTTService'

/** Takes the driver offline, if the server agrees. */
export function goOffline(): void {
  const { dispatch, getState } = store
  DriverHomeApi.makeDriverOnlineOffline(
    { status: 0, driver_id: getState().session.user?.id },
    data => {
      ProgressDialog.hide()
      if (!data) return
      dispatch(setSessionField('isOnline', false))
      dispatch(setSessionField('HomeArray', []))
      clearQueue()
      NavigationService.reset('Home')
      stopMQTTService()
    },
    () => ProgressDialog.hide(),
  )
}
