import { useEffect, useMemo } from 'react'
import { useSelector } from 'react-redux'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { useTodaySection } from '#/jobs/JobLists/ServiceHome'
import { useEvents } from '#/jobs/useEvents'
import { sendUnsentRoads } from '#/live/location/sendRoads'
import { readCorners } from '#/net/clients/fields'
import { askOnceMore } from '#/net/needs'
import { shownArea } from '#/rules/foodAreas'

/** Today's figures, and the driver's service area. If he has several areas, the last one is shown. */
export function useFoodDashboard() {
  const today = useTodaySection(TRIP_TYPE_FOOD_DELIVERY)
  const area = useSelector(shownArea)
  const geofences = useMemo(() => readCorners(area?.area_geofence), [area])

  // The company may have given him another area meanwhile.
  useEffect(() => askOnceMore('foodAreas'), [])
  useEffect(sendUnsentRoads, [])
  useEvents(['MqttConnect'], sendUnsentRoads)

  return { serviceAreadID: area?.id ?? '', geofences, today }
}
