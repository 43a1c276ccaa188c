import { useEffect, useMemo } from 'react'
import { useSelector } from 'react-redux'
import type { Coordinates } from '#/base/geo'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import type { DeliveryServiceArea } from '#/core/records/food'
import { type State, store } from '#/core/store/store'
import { sendUnsentRoads } from '#/features/food/orderInHand'
import { useEvents } from '#/jobs/useEvents'
import { DashboardApi, type DashboardFigures } from '#/net/clients/DashboardApi'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

const cornersOf = (area: DeliveryServiceArea | undefined): Partial<Coordinates>[] =>
  (area?.area_geofence?.split('|') ?? []).map(corner => {
    const [latitude, longitude] = corner.split(',').map(Number)
    return { latitude, longitude }
  })

const loadFigures: Load<DashboardFigures | undefined> = (onSuccess, onError) => {
  const driver_id = store.getState().session.user?.id ?? ''
  DashboardApi.getDashboardSectionAPI(
    { driver_id, service_type_id: TRIP_TYPE_FOOD_DELIVERY },
    onSuccess,
    onError,
  )
}

/** Today's figures, and the driver's service area. Of several areas the last is the one shown. */
export function useFoodDashboard() {
  const figures = useLoaded(loadFigures).data
  const area = useSelector(({ session }: State) => session.service_areas?.at(-1))
  const geofences = useMemo(() => cornersOf(area), [area])

  useEffect(sendUnsentRoads, [])
  useEvents(['MqttConnect'], sendUnsentRoads)

  return { serviceAreadID: area?.id ?? '', geofences, today: figures?.today_section }
}
