import { useEffect, useMemo } from 'react'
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
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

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

type Dashboard = { figures?: DashboardFigures; areas?: DeliveryServiceArea[] }

/** The figures show before the areas have come. */
const loadDashboard: Load<Dashboard> = (onSuccess, onError) => {
  const driver_id = store.getState().session.user?.id ?? ''
  DashboardApi.getDashboardSectionAPI(
    { driver_id, service_type_id: TRIP_TYPE_FOOD_DELIVERY },
    figures => {
      onSuccess({ figures })
      if (figures && isBoundToArea())
        DriverHomeApi.getServiceAreaList(
          driver_id,
          found => onSuccess({ figures, areas: found?.service_area }),
          onError,
        )
    },
    onError,
  )
}

/** Today's figures, and the driver's service area with its news. Of several areas the last is the one shown. */
export function useFoodDashboard() {
  const { figures, areas } = useLoaded(loadDashboard).data ?? {}
  const areaIds = useMemo(() => areas?.flatMap(({ id }) => id || []) ?? [], [areas])
  const geofences = useMemo(() => cornersOf(areas?.at(-1)), [areas])
  const serviceAreadID = areaIds.at(-1)

  useEffect(() => {
    if (serviceAreadID) store.dispatch(setSessionField('serviceAreadID', serviceAreadID))
    const pending = setTimeout(() => areaIds.map(subscribe), BEFORE_SUBSCRIPTION)
    return () => clearTimeout(pending)
  }, [areaIds, serviceAreadID])

  useEffect(sendUnsentRoads, [])

  useEvents(['MqttConnect'], () => {
    sendUnsentRoads()
    areaIds.map(subscribe)
  })

  return { serviceAreadID: serviceAreadID ?? '', geofences, today: figures?.today_section }
}
