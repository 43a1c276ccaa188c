import { NavigationService } from '#/app/NavigationService'
import { setSessionField, store } from '#/app/store/store'
import { DriverHomeApi } from '#/net/DriverHomeApi'
import { ProgressDialog } from '#/ui/ProgressDialog'
import { clearQueue } from './clearQueue'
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
