import { useEffect, useRef, useState } from 'react'
import { useSelector } from 'react-redux'
import { registerBusinessNumberToEngage } from '#/actions/callMasking'
import type { Coordinates } from '#/base/geo'
import { joinWords } from '#/base/joinWords'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { MapLayerOption } from '#/config/edition/defaultEdition'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { type State, store } from '#/core/store/store'
import { DashboardApi, type DashboardFigures } from '#/net/clients/DashboardApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import type { MapRef } from '#/ui/MyMap/createMapRef'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { useOnReturn } from '#/ui/screen/useOnReturn'
import { getCurrentSetDestination } from './destination'
import { getMapLayers } from './mapLayers'
import { dropQueues, getQueueList } from './queues'
import { getZones, hasZones, toCorners } from './zones'

/** At this zoom a town's areas fit on the screen. */
const AREA_ZOOM = 11

const noFigures: DashboardFigures = {
  today_section: { total_trip: 0, total_revenue: 0, hours_online: 0 },
  profile_section: { acceptance_ratio: 0, average_rating: 0, cancellation_ratio: 0 },
}

const getDashoardapi: Load<DashboardFigures | undefined> = (onSuccess, onError) =>
  DashboardApi.getDashboardSectionAPI(
    { driver_id: store.getState().session.user?.id, service_type_id: TRIP_TYPE_NORMAL },
    onSuccess,
    onError,
  )

/** Loads what the company has switched on. Its settings may come after the home has opened. */
function useCompanyModules(hasFigures: boolean): void {
  const config = useSelector(({ session }: State) => session.company_config)
  const { queue_servivce_enabled, set_destination_enabled } = config?.module_config ?? {}
  const loadQueues = queue_servivce_enabled === 'Y' ? getQueueList : dropQueues
  useLoaded(config && hasFigures ? loadQueues : undefined)
  useLoaded(hasZones(config) ? getZones : undefined)
  useLoaded(set_destination_enabled === 'Y' ? getCurrentSetDestination : undefined)
}

/** Where fares are higher at the moment. */
const getSurgeLocations: Load<Coordinates[][]> = async (onSuccess, onError) => {
  const vehicle_type = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  const { company_id } = store.getState().session.company ?? {}
  DashboardApi.getSurgeLocation(
    { company_id, vehicle_type },
    reply => onSuccess((reply?.SurgeLocation ?? []).map(({ geofence }) => toCorners(geofence))),
    () => onError(),
  )
}

/** So that riders can call the driver without seeing his number. */
function registerForMaskedCalls(): void {
  const { user, is_engage_registered } = store.getState().session
  if (!EditionConfig.engageServiceEnable || is_engage_registered || !user) return
  const { dial_code, phone_number, first_name, last_name } = user
  registerBusinessNumberToEngage(`${dial_code}${phone_number}`, joinWords(first_name, last_name))
}

export function useTaxiHome() {
  const { data: figures, reload: reloadFigures } = useLoaded(getDashoardapi)
  const { data: surgeAreas = [], reload: reloadSurgeAreas } = useLoaded(getSurgeLocations)
  useOnReturn(() => {
    // A request that he has refused counts in them.
    reloadFigures()
    reloadSurgeAreas()
  })
  useCompanyModules(!!figures)
  const [activeLayers, setActiveLayers] = useState<readonly MapLayerOption['type'][]>([])
  const [showLayers, setShowLayers] = useState(false)
  const map = useRef<MapRef>(undefined)

  useEffect(registerForMaskedCalls, [])

  return {
    figures: figures ?? noFigures,
    surgeAreas,
    showLayers,
    layers: getMapLayers().map(({ type, title }) => ({ type, title, active: activeLayers.includes(type) })),
    /** While areas are shown the map stays this far away. */
    zoom: activeLayers.length > 0 ? AREA_ZOOM : undefined,

    onMapRef(ref: MapRef): void {
      map.current = ref
    },

    toggleLayers(): void {
      setShowLayers(!showLayers)
    },

    toggleLayer(type: MapLayerOption['type']): void {
      const isOn = activeLayers.includes(type)
      if (!isOn) map.current?.animateCamera({ zoom: AREA_ZOOM })
      setActiveLayers(isOn ? activeLayers.filter(active => active !== type) : [...activeLayers, type])
    },
  }
}
