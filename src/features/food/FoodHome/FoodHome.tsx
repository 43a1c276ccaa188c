import { useEffect } from 'react'
import { store } from '#/core/store/store'
import { takeOffline } from '#/live/channel/goOffline'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { isBoundToArea } from '#/rules/foodAreas'
import { FoodCurrentOrder } from './FoodCurrentOrder'

function getServiceArea(): void {
  if (!isBoundToArea()) return
  DriverHomeApi.getServiceAreaList(
    store.getState().session.user?.id ?? '',
    reply => {
      if (!reply?.service_area?.length) takeOffline()
    },
    errorCode => {
      // A lost reply says nothing against him.
      if (errorCode !== undefined) takeOffline()
    },
  )
}

/** The dashboard as a screen of its own. It takes a courier offline who needs a service area and has none. */
export function FoodHome() {
  useEffect(getServiceArea, [])
  return <FoodCurrentOrder />
}
