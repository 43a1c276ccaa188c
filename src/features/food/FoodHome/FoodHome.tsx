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
      // If no answer came, nothing is known against the driver.
      if (errorCode !== undefined) takeOffline()
    },
  )
}

/**
 * The courier's home as a screen of its own. If the company demands a service area and the driver has none, he is taken
 * offline. Nothing here opens this screen. Others may know its route, so keep it.
 */
export function FoodHome() {
  useEffect(getServiceArea, [])
  return <FoodCurrentOrder />
}
