import { useEffect, useState } from 'react'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { DeliveryServiceArea } from '#/core/records/food'
import { setSessionField, store } from '#/core/store/store'
import { sendUnsentRoads } from '#/features/food/orderInHand'
import { useEvents } from '#/jobs/useEvents'
import { subscribedMQTTTopic } from '#/live/channel/LiveChannelService'
import { DashboardApi, type DashboardFigures } from '#/net/clients/DashboardApi'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'

/** Milliseconds. The live link opens together with the home. */
const BEFORE_SUBSCRIPTION = 5000

/** Whether the company lets its couriers work only in the areas that it has given them. */
export function isBoundToArea(): boolean {
  const config = store.getState().session.company_config?.delivery_config
  return config?.service_area_enable === 'Y' && config.restrict_service_area === 'Y'
}

/** Where the platform tells of orders that any courier of an area may take. */
const ServiceAreaTopic = (areaId: Id) =>
  `servicearea/${store.getState().session.company?.company_id}/${areaId}`

const subscribe = (areaId: Id) => subscribedMQTTTopic(ServiceAreaTopic(areaId), 1)

const cornersOf = (area: DeliveryServiceArea | undefined): Partial<Coordinates>[] =>
  (area?.area_geofence?.split('|') ?? []).map(corner => {
    const [latitude, longitude] = corner.split(',').map(Number)
    return { latitude, longitude }
  })

/** Today's figures, and the driver's service area with its news. Of several areas the last is the one shown. */
export function useFoodDashboard() {
  const [figures, setFigures] = useState<DashboardFigures>()
  const [{ areaIds, geofences }, setAreas] = useState({
    areaIds: [] as Id[],
    geofences: cornersOf(undefined),
  })

  useEffect(() => {
    const driver_id = store.getState().session.user?.id ?? ''
    let isOpen = true
    let pending: ReturnType<typeof setTimeout> | undefined

    function onAreas(areas: DeliveryServiceArea[] = []): void {
      if (!isOpen) return
      const areaIds = areas.flatMap(({ id }) => id || [])
      const serviceAreadID = areaIds.at(-1)
      if (serviceAreadID) store.dispatch(setSessionField('serviceAreadID', serviceAreadID))
      pending = setTimeout(() => areaIds.map(subscribe), BEFORE_SUBSCRIPTION)
      setAreas({ areaIds, geofences: cornersOf(areas.at(-1)) })
    }

    DashboardApi.getDashboardSectionAPI({ driver_id, service_type_id: TRIP_TYPE_FOOD_DELIVERY }, reply => {
      if (!reply || !isOpen) return
      setFigures(reply)
      if (isBoundToArea()) DriverHomeApi.getServiceAreaList(driver_id, found => onAreas(found?.service_area))
    })
    return () => {
      isOpen = false
      clearTimeout(pending)
    }
  }, [])

  useEffect(sendUnsentRoads, [])

  useEvents(['MqttConnect'], () => {
    sendUnsentRoads()
    areaIds.map(subscribe)
  })

  return { serviceAreadID: areaIds.at(-1) ?? '', geofences, today: figures?.today_section }
}
