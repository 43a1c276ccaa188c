/*
 * Gathers the data and the switches of the taxi home for its view. Figures and surge areas are
 * loaded here and again when the driver returns, while queues, zones and the destination go to the
 * store through their own loads. The first figures must arrive before the queues are loaded. Which
 * layers are active lives in this hook and decides both the marks in the list and the zoom of the
 * map.
 */
import { useEffect, useRef, useState } from 'react'
import { useSelector } from 'react-redux'
import { registerBusinessNumberToEngage } from '#/actions/callMasking'
import type { Coordinates } from '#/base/geo'
import { fullName } from '#/base/joinWords'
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

/** At this zoom the areas of a town fit on the screen. */
const AREA_ZOOM = 11

/**
 * Shown until the first figures arrive. The hook passes on the loaded value, not this one, when it
 * tells whether there are figures.
 */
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

/**
 * Loads queues, zones and the destination, if the company has switched them on. Its settings may arrive after the home
 * has opened.
 */
function useCompanyModules(hasFigures: boolean): void {
  // Undefined until the settings arrive; the selector then renders the hook again and the loads
  // below are chosen anew.
  const config = useSelector(({ session }: State) => session.company_config)
  const { queue_servivce_enabled, set_destination_enabled } = config?.module_config ?? {}
  const loadQueues = queue_servivce_enabled === 'Y' ? getQueueList : dropQueues
  // While settings or figures are missing no load is given at all. Falling back to dropQueues that
  // early would empty the list before it is known whether the company has queues.
  useLoaded(config && hasFigures ? loadQueues : undefined)
  // The condition sits in the argument because hooks must run in the same order on every render.
  useLoaded(hasZones(config) ? getZones : undefined)
  useLoaded(set_destination_enabled === 'Y' ? getCurrentSetDestination : undefined)
}

/** Loads the areas in which fares are higher at present. */
const getSurgeLocations: Load<Coordinates[][]> = async (onSuccess, onError) => {
  // The request needs the vehicle type, so it waits for this answer first.
  const vehicle_type = await DriverProfileApi.getAssignedVehicleTypeId(TRIP_TYPE_NORMAL)
  const { company_id } = store.getState().session.company ?? {}
  DashboardApi.getSurgeLocation(
    { company_id, vehicle_type },
    reply => onSuccess((reply?.SurgeLocation ?? []).map(({ geofence }) => toCorners(geofence))),
    () => onError(),
  )
}

/** Registers the driver's number, so that riders can call him without seeing it. */
function registerForMaskedCalls(): void {
  const { user, is_engage_registered } = store.getState().session
  // Nothing is sent if the edition lacks the service, the session is already marked as registered,
  // or there is no user.
  if (!EditionConfig.engageServiceEnable || is_engage_registered || !user) return
  const { dial_code, phone_number } = user
  registerBusinessNumberToEngage(`${dial_code}${phone_number}`, fullName(user))
}

export function useTaxiHome() {
  const { data: figures, reload: reloadFigures } = useLoaded(getDashoardapi)
  const { data: surgeAreas = [], reload: reloadSurgeAreas } = useLoaded(getSurgeLocations)
  useOnReturn(() => {
    // The figures also count a request that the driver has refused meanwhile.
    reloadFigures()
    // Fares can change while the driver is on another screen.
    reloadSurgeAreas()
  })
  useCompanyModules(!!figures)
  const [activeLayers, setActiveLayers] = useState<readonly MapLayerOption['type'][]>([])
  const [showLayers, setShowLayers] = useState(false)
  // A ref, because storing the map must not cause another render.
  const map = useRef<MapRef>(undefined)

  // The empty list makes this run when the home mounts, not on each render; it reads the session
  // as it is then.
  useEffect(registerForMaskedCalls, [])

  return {
    figures: figures ?? noFigures,
    surgeAreas,
    showLayers,
    layers: getMapLayers().map(({ type, title }) => ({ type, title, active: activeLayers.includes(type) })),
    /** While areas are shown, the map stays at this zoom. */
    zoom: activeLayers.length > 0 ? AREA_ZOOM : undefined,

    onMapRef(ref: MapRef): void {
      map.current = ref
    },

    toggleLayers(): void {
      setShowLayers(!showLayers)
    },

    toggleLayer(type: MapLayerOption['type']): void {
      const isOn = activeLayers.includes(type)
      // Only switching a layer on moves the camera. Before the map has handed over its ref the
      // move is skipped, but the layer still becomes active.
      if (!isOn) map.current?.animateCamera({ zoom: AREA_ZOOM })
      // Builds a new array, since React ignores a state that is the same object. With layers 1 and
      // 3 active, toggling 1 leaves [3], and toggling 2 gives [1, 3, 2].
      setActiveLayers(isOn ? activeLayers.filter(active => active !== type) : [...activeLayers, type])
    },
  }
}
