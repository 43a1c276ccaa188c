import { useEffect } from 'react'
import { store } from '#/core/store/store'
import { goOffline } from '#/live/channel/goOffline'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { isBoundToArea } from '#/rules/isBoundToArea'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { FoodCurrentOrder } from './FoodCurrentOrder'

function offlineAPI(): void {
  ProgressDialog.show()
  goOffline()
}

function getServiceArea(): void {
  if (!isBoundToArea()) return
  DriverHomeApi.getServiceAreaList(
    store.getState().session.user?.id ?? '',
    reply => {
      if (!reply?.service_area?.length) offlineAPI()
    },
    errorCode => {
      // A lost reply says nothing against him.
      if (errorCode !== undefined) offlineAPI()
    },
  )
}

/** The dashboard as a screen of its own. It takes a courier offline who needs a service area and has none. */
export function FoodHome() {
  useEffect(getServiceArea, [])
  return <FoodCurrentOrder />
}
